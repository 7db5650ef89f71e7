/**
 * Runs beside the app. With `window.app`, tests change its settings, open dialogs and simulate a fingerprint sensor.
 */
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { disk } from '#/platform/disk';
import { BiometricModule } from '#/platform/modules/biometric';
import { CoreRepository } from '#/storage/repositories';

export const app = { BiometricModule, CoreRepository, Navigator, Prompt, disk };

Object.assign(window, { app });
