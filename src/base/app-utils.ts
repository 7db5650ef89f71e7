/**
 * The running app itself: its version, its protection against screenshots, its restart and its exit.
 */
import { Platform } from 'react-native';
import { AppUtilsModule } from '#/platform/modules/app-utils';

export function GetAppVersionCode(): string {
  return AppUtilsModule.appVersion;
}

export function GetAppBuildNumber(): number {
  return AppUtilsModule.buildNumber;
}

/** Returns the version with the build number, such as "1.0.0.1". */
export function GetAppReadableVersion(): string {
  return `${GetAppVersionCode()}.${GetAppBuildNumber()}`;
}

export function IsDebugBuild(): boolean {
  return AppUtilsModule.isDebug;
}

export const CanBeFlagSecure = (): boolean => Platform.OS === 'android' && AppUtilsModule.canBeFlagSecure;

/** Tells whether screenshots and the preview in the task switcher are blocked. */
export async function IsFlagSecure(): Promise<boolean> {
  return Platform.OS === 'android' && AppUtilsModule.isFlagSecure();
}

export function SetFlagSecure(on: boolean): void {
  if (Platform.OS === 'android') AppUtilsModule.setFlagSecure(on);
}

export function ExitApp(): void {
  void AppUtilsModule.exitApp();
}

export function RestartApp(): void {
  AppUtilsModule.restartApp();
}
