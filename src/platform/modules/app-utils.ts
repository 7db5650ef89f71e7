/**
 * The running app itself: which build it is, its window, its end.
 */
import { DeviceEventEmitter } from 'react-native';
import { exitApp } from '#/platform/frame/exit';

const packages = import.meta.glob<string>('/package.json', { import: 'version', eager: true });

export const AppUtilsModule = {
  appVersion: packages['/package.json'] ?? '',
  /** Counts the builds of one version. */
  buildNumber: 1,
  isDebug: import.meta.env.DEV,

  /** A page can't keep anyone from taking screenshots, so the flag stays off. */
  canBeFlagSecure: false,
  isFlagSecure: async () => false,
  setFlagSecure(_on: boolean): void {},

  /** Emits the event "Utils.timeout" with the name later, also in the background. Can't be called back. */
  timeoutEvent(name: string, milliseconds: number): void {
    setTimeout(() => DeviceEventEmitter.emit('Utils.timeout', name), milliseconds);
  },

  exitApp,
};
