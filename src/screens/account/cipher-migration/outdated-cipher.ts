import { hasVault } from '#/base/enums';
import type { Account } from '#/storage/models/account';
import { Vault } from '#/storage/vault';

/** Returns `true` when the account's vault was encrypted with an older cipher than the newest one. */
export const hasOutdatedCipher = (account: Account): boolean =>
  hasVault(account) && Number(account.encryptionVersion) < Vault.getLatestCipherVersion();
