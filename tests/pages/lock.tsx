/**
 * The whole app. `window.app` changes its settings, opens things that come up by themselves, and can pretend a sensor.
 */
import '#/main';
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { disk } from '#/platform/disk';
import { BiometricModule } from '#/platform/modules/biometric';
import { CoreRepository } from '#/storage/repositories';

export const app = { BiometricModule, CoreRepository, Navigator, Prompt, disk };

Object.assign(window, { app });
