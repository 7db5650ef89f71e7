import { EncryptionLevels } from '#/base/enums';
import type { Account } from '#/storage/models/account';
import { Vault } from '#/storage/vault';

const LEVELS_WITH_VAULT: string[] = [EncryptionLevels.Passcode, EncryptionLevels.Passphrase];

export const hasVault = ({ encryptionLevel }: Account): boolean => LEVELS_WITH_VAULT.includes(encryptionLevel);

/** Whether the account's vault was written before the newest cipher came. */
export const hasOutdatedCipher = (account: Account): boolean =>
  hasVault(account) && Number(account.encryptionVersion) < Vault.getLatestCipherVersion();
