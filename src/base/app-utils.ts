/**
 * The running app itself: which build it is, its window, its end.
 */
import { Platform } from 'react-native';
import { AppUtilsModule } from '#/platform/modules/app-utils';

export function GetAppVersionCode(): string {
  return AppUtilsModule.appVersion;
}

export function GetAppBuildNumber(): number {
  return AppUtilsModule.buildNumber;
}

/** Version and build number, as in "1.0.0.1". */
export function GetAppReadableVersion(): string {
  return `${GetAppVersionCode()}.${GetAppBuildNumber()}`;
}

export function IsDebugBuild(): boolean {
  return AppUtilsModule.isDebug;
}

export const CanBeFlagSecure = (): boolean => Platform.OS === 'android' && AppUtilsModule.canBeFlagSecure;

/** Whether screenshots and the preview of the task switcher are blocked. */
export async function IsFlagSecure(): Promise<boolean> {
  return Platform.OS === 'android' && AppUtilsModule.isFlagSecure();
}

export function SetFlagSecure(on: boolean): void {
  if (Platform.OS === 'android') AppUtilsModule.setFlagSecure(on);
}

export function ExitApp(): void {
  void AppUtilsModule.exitApp();
}
