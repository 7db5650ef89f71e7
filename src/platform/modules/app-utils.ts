/**
 * The running app itself: its version, its protection against screenshots, its restart and its exit.
 */
import { DeviceEventEmitter } from 'react-native';
import { exitApp, restartApp } from '#/platform/frame/exit';

const packages = import.meta.glob<string>('/package.json', { import: 'version', eager: true });

export const AppUtilsModule = {
  appVersion: packages['/package.json'] ?? '',
  /** Counts the builds of the same version. */
  buildNumber: 1,
  isDebug: import.meta.env.DEV,

  /** A page can't prevent screenshots. */
  canBeFlagSecure: false,
  isFlagSecure: async () => false,
  setFlagSecure(_on: boolean): void {},

  /** Emits the event "Utils.timeout" with `name` later, even in the background. It can't be cancelled. */
  timeoutEvent(name: string, milliseconds: number): void {
    setTimeout(() => DeviceEventEmitter.emit('Utils.timeout', name), milliseconds);
  },

  exitApp,
  restartApp,
};
