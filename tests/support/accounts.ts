/**
 * Accounts of the sandbox in the wallet, without the long way through the import.
 */
import type { Page } from 'playwright-core';
import type { Account } from '#/storage/models/account';
import type { Fields } from '#/storage/models/fields';
import type { KnownAccount } from '../../sandbox/fixtures/accounts';
import { keyOf } from '../../sandbox/ledger/signer';
import { passcode } from './new-user';

/** With full access by the passcode, unless told otherwise. The page is one of `serveInside`. */
export async function addAccount(
  page: Pick<Page, 'evaluate'>,
  known: KnownAccount,
  changes: Fields<Account> = {},
  passphrase?: string,
): Promise<void> {
  const { address, seed = '', name } = known;
  const { publicKey, privateKey } = keyOf(seed).keypair;
  const access = { accessLevel: 'Full', encryptionLevel: 'Passcode', type: 'Regular' } as const;
  const record: Fields<Account> = { address, publicKey, label: name, ...access, ...changes };
  await page.evaluate(
    async ({ record, privateKey, passphrase, passcode }) => {
      const { AccountRepository, CoreRepository } = window.inside;
      const account = await AccountRepository.add(
        record,
        privateKey,
        passphrase ?? (await CoreRepository.hashPasscode(passcode)),
      );
      if (!CoreRepository.getDefaultAccount()) CoreRepository.setDefaultAccount(account);
    },
    { record, privateKey, passphrase, passcode },
  );
}
