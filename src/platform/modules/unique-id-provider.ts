import { disk } from '#/platform/disk';
import { CryptoModule } from './crypto';

/** 16 random hex digits, made at the first call and kept under the name for the life of the installation. */
export function installationId(name: string): string {
  const kept = disk.get('keys', name);
  if (typeof kept === 'string') return kept;
  const id = CryptoModule.randomKeySync(8);
  disk.put('keys', name, id);
  return id;
}

export const UniqueIdProviderModule = {
  /** In the form that Android phones have. */
  getDeviceUniqueId: (): string => installationId('device-id'),
};
