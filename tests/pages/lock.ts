/**
 * Beside the whole app: `window.app` changes its settings, opens what comes up by itself, and can pretend a sensor.
 */
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { disk } from '#/platform/disk';
import { BiometricModule } from '#/platform/modules/biometric';
import { CoreRepository } from '#/storage/repositories';

export const app = { BiometricModule, CoreRepository, Navigator, Prompt, disk };

Object.assign(window, { app });
