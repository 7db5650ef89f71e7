/**
 * Adds accounts of the sandbox to the wallet, without the screens of the import.
 */
import type { Page } from 'playwright-core';
import { AccountLib } from '#/ledger/account';
import { TangemHelpers } from '#/services/cards/tangem-helpers';
import type { Account } from '#/storage/models/account';
import type { Fields } from '#/storage/models/fields';
import { accounts, type KnownAccount } from '../../sandbox/fixtures/accounts';
import type { LedgerServer } from '../../sandbox/ledger';
import { keyOf } from '../../sandbox/ledger/signer';
import { passcode } from './new-user';

/**
 * Adds an account with full access, protected by the passcode. `changes` and `passphrase` make it a different one. The
 * app must be served by `serveInside`.
 */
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
      const { AccountRepository, CoreRepository, disk } = window.inside;
      const account = await AccountRepository.add(
        record,
        privateKey,
        passphrase ?? (await CoreRepository.hashPasscode(passcode)),
      );
      if (!CoreRepository.getDefaultAccount()) CoreRepository.setDefaultAccount(account);
      // The test may leave the page next, and the account would be lost.
      await disk.settled();
    },
    { record, privateKey, passphrase, passcode },
  );
}

/** Runs in the page. The next change of an account isn't stored, as on a full disk. */
export function failNextUpdate(): void {
  const { AccountRepository } = window.inside;
  const { update } = AccountRepository;
  AccountRepository.update = async () => {
    AccountRepository.update = update;
    throw new Error('The disk is full.');
  };
}

/** Holds a simulated card to the phone. */
export const holdCard = (page: Page, name: string): Promise<void> =>
  page.getByRole('dialog', { name: 'Card reader' }).getByRole('button', { name }).click();

/** Adds an account with money, whose key is on a simulated card. */
export async function addCard(page: Page, { node }: LedgerServer): Promise<{ address: string; publicKey: string }> {
  const scanned = page.evaluate(async () => {
    await window.inside.TangemSdk.startSession();
    return window.inside.TangemSdk.scanCard();
  });
  await holdCard(page, 'Older card');
  const card = await scanned;
  const publicKey = TangemHelpers.GetWalletDerivedPublicKey(card);
  const address = AccountLib.rawSigning.accountAddress(publicKey);
  node.fund(address);
  const additionalInfoString = JSON.stringify(card);
  const access = { type: 'Tangem', encryptionLevel: 'Physical', publicKey, additionalInfoString } as const;
  await addAccount(page, { address, seed: accounts.alice.seed, name: 'Card' }, access);
  return { address, publicKey };
}
