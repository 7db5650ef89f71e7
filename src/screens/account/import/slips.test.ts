/**
 * What people have written down opens their account on a new phone. A single slip in it is refused or asked about, or
 * people read that nobody has used the account.
 */
import { expect, test, vi } from 'vitest';
import type { XRPL_Account } from '#/ledger/account';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { networkOf } from '#/ledger/network/testing';
import { GenerateWizard } from '#/screens/account/generate/generate-wizard';
import { openTestStorage } from '#/storage/testing';
import { ImportWizard } from './import-wizard';
import { accountOfRows, accountOfSeed, accountsOfWords, doubtsAbout, isSecretRow } from './secret-forms';

// These lines and the constants below run while the module loads, before the first test, so
// storage and network are set up ahead of the wizards.
await openTestStorage();
NetworkService.network = networkOf('MAINNET');
NetworkService.status = 'Connected';

/**
 * Takes the numbers from the wizard that creates accounts, so that the cases also show that
 * importing accepts what it hands out.
 */
const generated = () => {
  const wizard = new GenerateWizard({});
  wizard.generate();
  const { account, secretNumbers = [] } = wizard.steps;
  return { address: account.address, rows: secretNumbers };
};
/** Changes the fifth digit by one. In row E, the check digit stays the same. */
const slipIn = (row: number) => (rows: string[]) => rows.with(row, withSlip(rows[row] ?? '', 4));
/**
 * Lowers the digit at `place` by one, or turns 0 into 1: `399150` becomes `399140` at place 4. A
 * row up to 65535 stays within that limit, so only its check digit can give the slip away.
 */
const withSlip = (text: string, place: number) =>
  text.slice(0, place) + (text[place] === '0' ? '1' : Number(text[place]) - 1) + text.slice(place + 1);

/**
 * Checks each row before deriving, and throws for a refused one, which the test counts as
 * `refused`.
 */
function ofRows(rows: string[], isOffline = false): XRPL_Account {
  if (!rows.every((row, position) => isSecretRow(position, row, isOffline))) throw new Error('A row is refused.');
  return accountOfRows(rows, isOffline);
}
/**
 * Any doubt counts as `refused` here, since people would be asked before an account opens.
 */
function ofWords(words: string[], options?: object): XRPL_Account {
  if (doubtsAbout(words).length > 0) throw new Error('People are asked.');
  return accountsOfWords(words, options)[0] as XRPL_Account;
}

const { address, rows } = generated();
const byHand = rows.map((row) => `${row.slice(0, 5)}0`);
const seed = 'snoPBrXtMeMyMHUVTgbuqAfg1SUTb';
const key = '001ACAAEDECE405B2A958212629E16F2EB46B153EEE94CDD350FDEFF52795525B7';
const twelve = [...Array(11).fill('abandon'), 'about'];
const sixteen = Array(16).fill('zoo');
const extra = { passphrase: 'more words', accountPath: '1' };

// `own` is the address of the right account. `opened` means that this one is reached, `refused`
// that `typed` throws, and `told` that another account opens and the wizard says it is unused.
// `zone` is a mnemonic word and sixteen words have no checksum, so that slip can only be told.
test.each<[string, own: string | undefined, typed: () => XRPL_Account, outcome: string]>([
  ['secret numbers', address, () => ofRows(rows), 'opened'],
  ['secret numbers with a slip', address, () => ofRows(slipIn(0)(rows)), 'refused'],
  ['secret numbers with a slip that fits', address, () => ofRows(slipIn(4)(rows)), 'told'],
  ['numbers made by hand', address, () => ofRows(byHand, true), 'opened'],
  ['numbers made by hand, with a slip', address, () => ofRows(slipIn(0)(byHand), true), 'told'],
  ['a seed', accountOfSeed(seed).address, () => accountOfSeed(seed), 'opened'],
  ['a seed with a slip', accountOfSeed(seed).address, () => accountOfSeed(seed.replace('P', 'Q')), 'refused'],
  ['a seed with the other curve', accountOfSeed(seed).address, () => accountOfSeed(seed, 'ed25519'), 'told'],
  ['a key with a slip', accountOfSeed(key).address, () => accountOfSeed(withSlip(key, 2)), 'told'],
  ['twelve words', ofWords(twelve).address, () => ofWords(twelve), 'opened'],
  ['twelve words with a slip', ofWords(twelve).address, () => ofWords(twelve.with(4, 'zoo')), 'refused'],
  ['sixteen words with a slip', ofWords(sixteen).address, () => ofWords(sixteen.with(4, 'zone')), 'told'],
  ['extra words', ofWords(twelve, extra).address, () => ofWords(twelve, extra), 'opened'],
  [
    'extra words with a slip',
    ofWords(twelve, extra).address,
    () => ofWords(twelve, { ...extra, passphrase: 'more wrods' }),
    'told',
  ],
  ['a path with a slip', ofWords(twelve, extra).address, () => ofWords(twelve, { ...extra, accountPath: '2' }), 'told'],
])('%s', async (_, own, typed, outcome) => {
  // Only the right account exists on this ledger. Any other address gets `actNotFound`, as an
  // account that nobody has used would.
  vi.spyOn(LedgerService, 'getAccountInfo').mockImplementation(async (asked) => ({
    id: 1,
    __networkId: 0,
    ...(asked !== own && { error: 'actNotFound' }),
  }));
  let account: XRPL_Account;
  try {
    account = typed();
  } catch {
    // Fails if a case that should open an account throws. There is nothing to import after a
    // refusal, so the test ends.
    expect('refused').toBe(outcome);
    return;
  }
  const wizard = new ImportWizard({});
  // The account must be set before the steps that follow, because they are about it.
  wizard.steps.setImportedAccount(account);
  wizard.steps.goNext('ConfirmPublicKey');
  wizard.steps.goNext('SecurityStep');
  // The answer about the account comes later, and the step is compared only once loading has
  // ended.
  await expect.poll(() => wizard.steps.isLoading).toBe(false);
  expect([wizard.currentStep, wizard.steps.unusedOn]).toEqual(
    outcome === 'told' ? ['ExplainActivation', 'XRP Ledger'] : ['SecurityStep', undefined],
  );
});
