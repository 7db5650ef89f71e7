import { disk } from '#/platform/disk';
import { CryptoModule } from './crypto';

/** Returns 16 random hexadecimal digits. They are made by the first call and stay the same until the app is removed. */
export function installationId(name: string): string {
  const kept = disk.get('keys', name);
  if (typeof kept === 'string') return kept;
  const id = CryptoModule.randomKeySync(8);
  disk.put('keys', name, id);
  return id;
}

export const UniqueIdProviderModule = {
  /** Has the same form as on Android phones. */
  getDeviceUniqueId: (): string => installationId('device-id'),
};
