/**
 * Facts about the phone. Where a system doesn't have a value, the result is fixed.
 */
import { PixelRatio, Platform } from 'react-native';
import { type DeviceLocaleSettings, DeviceUtilsModule } from '#/platform/modules/device-utils';
import { UniqueIdProviderModule } from '#/platform/modules/unique-id-provider';

export type { DeviceLocaleSettings };

/** Stays the same until the app is removed. The stored passcode depends on it. */
export function GetDeviceUniqueId(): string {
  return UniqueIdProviderModule.getDeviceUniqueId();
}

export async function IsDeviceRooted(): Promise<boolean> {
  return Platform.OS === 'android' && DeviceUtilsModule.isRooted();
}

export async function IsDeviceJailBroken(): Promise<boolean> {
  return Platform.OS === 'ios' && DeviceUtilsModule.isJailBroken();
}

/** Returns a name from the IANA time zone database. */
export function GetDeviceTimeZone(): Promise<string> {
  return DeviceUtilsModule.getTimeZone();
}

export async function GetDeviceLocaleSettings(): Promise<DeviceLocaleSettings> {
  try {
    return await DeviceUtilsModule.getLocalSetting();
  } catch {
    return { delimiter: ',', languageCode: 'en', locale: 'en_US', separator: '.' };
  }
}

export function GetDeviceBrand(): string {
  return `${DeviceUtilsModule.brand} ${DeviceUtilsModule.model}`;
}

export function GetDeviceOSVersion(): string {
  return DeviceUtilsModule.osVersion;
}

/** Seconds on a clock that nobody can set. If the value is lower than before, the device was restarted. */
export async function GetElapsedRealtime(): Promise<number> {
  try {
    return Number(await DeviceUtilsModule.getElapsedRealtime());
  } catch (cause) {
    throw new Error('Unable to fetch elapsed real time!', { cause });
  }
}

/** The heights that the system covers at the top and bottom of the screen, in layout points. */
export function GetLayoutInsets(): { top: number; bottom: number } {
  return DeviceUtilsModule.layoutInsets;
}

export function HasBottomNotch(): boolean {
  return Platform.OS === 'ios' && GetLayoutInsets().bottom > 0;
}

export function HasTopNotch(): boolean {
  return Platform.OS === 'ios' && GetLayoutInsets().top > 20;
}

/** The scale for icons in the tab bar. */
export function GetBottomTabScale(factor?: number): number {
  if (Platform.OS !== 'ios') return 0;
  const ratio = PixelRatio.get();
  const scale = ratio === 2 ? 4.5 : ratio * 2;
  return factor ? scale * factor : scale;
}
