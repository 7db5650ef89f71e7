/**
 * The whole app. `window.app` lets a test change the stored settings, for which a person needs many taps.
 */
import '#/main';
import { disk } from '#/platform/disk';
import { CoreRepository } from '#/storage/repositories';

export const app = { CoreRepository, disk };

Object.assign(window, { app });
