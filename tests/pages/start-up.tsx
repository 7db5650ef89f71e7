/**
 * The whole app. With `window.app`, tests change stored settings that take many taps to change.
 */
import '#/main';
import { disk } from '#/platform/disk';
import { CoreRepository } from '#/storage/repositories';

export const app = { CoreRepository, disk };

Object.assign(window, { app });
