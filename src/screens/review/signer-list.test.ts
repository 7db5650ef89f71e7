/**
 * Tests how one of several signers is selected. The ledger only counts those on the account's signer list.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { connectApp } from '#/ledger/network/testing';
import { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { checkSigner } from './network-checks';
import { ReviewSession } from './review-session';

const shared = 'rrrrrrrrrrrrrrrrrrrrBZbvji';
/**
 * The first one becomes the default account but isn't on the signer list. The other two are on it.
 */
const [usual, listed, alsoListed] = [
  'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh',
  'rf4VZ6LYKnPY1uaEiZF8qzD8vrW91vvjbb',
  'rPT1Sjq2YGrBMTttX4GZHjKu9dyfzbpAYe',
];
let mine: Account[];

beforeEach(async () => {
  const SignerEntries = [listed, alsoListed].map((Account) => ({ SignerEntry: { Account, SignerWeight: 1 } }));
  await connectApp({
    // Only `shared` has a signer list. Any other account gets an empty answer, on which the last
    // test relies.
    account_objects: ({ account, type }) => ({
      account_objects: account === shared && type === 'signer_list' ? [{ SignerEntries }] : [],
    }),
  });
  mine = [];
  for (const address of [usual, listed, alsoListed]) {
    // Accounts on cards have no key in the vault.
    const card = { accessLevel: 'Full', encryptionLevel: 'Physical', type: 'Tangem' } as const;
    mine.push(await AccountRepository.add({ address, label: address, ...card }));
  }
  if (mine[0]) CoreRepository.setDefaultAccount(mine[0]);
});

/**
 * `multisign` makes the session look for a listed signer once the draft exists. Fields in `more`
 * replace those of the payment.
 */
function openReview(Account = shared, more = {}) {
  const payment = { TransactionType: 'Payment', Account, Destination: usual, Amount: '5', Fee: '20', Sequence: 1 };
  const request_json = { ...payment, ...more };
  const meta = { uuid: '1', submit: true, multisign: true };
  return new ReviewSession(Payload.fromList({ payload: { tx_type: 'Payment', request_json }, meta }));
}

/**
 * Collects the texts that `checkSigner` would show to people. The check is awaited only after the
 * timers have moved on, because the ledger's answer may depend on them.
 */
async function warningsOf({ draft, payload }: ReviewSession): Promise<string[]> {
  const warnings: string[] = [];
  // A missing draft must not look like a review without warnings.
  if (!draft) return ['no draft'];
  const checked = checkSigner({ ...draft, payload }, async ({ text }) => void warnings.push(text));
  await vi.advanceTimersByTimeAsync(100);
  await checked;
  return warnings;
}

test('selects a signer from the list, and warns of any other', async () => {
  const session = openReview();
  // The constructor makes the draft at once, with the default account. The list is only known
  // after the timers have run.
  expect(session.draft?.source.address).toBe(usual);
  await vi.advanceTimersByTimeAsync(100);
  expect(session.draft).toMatchObject({ source: { address: listed }, transaction: { Account: shared } });
  expect(await warningsOf(session)).toEqual([]);
  if (mine[0]) session.setSource(mine[0]);
  expect(await warningsOf(session)).toEqual([expect.stringContaining('signer list')]);
});

test('selects the next signer if the first one has signed already', async () => {
  // `usual` isn't on the list and `listed` is among the `Signers`, so the search goes on to
  // `alsoListed`.
  const Signer = { Account: listed, SigningPubKey: `ED${'AB'.repeat(32)}`, TxnSignature: 'AB' };
  const session = openReview(shared, { Signers: [{ Signer }] });
  await vi.advanceTimersByTimeAsync(100);
  expect(session.draft?.source.address).toBe(alsoListed);
});

// `setSource` replaces the draft object, by which `preferListed` notices that its answer comes too
// late. The two cases are a signer who isn't on the list, and one who is but wouldn't be found
// first.
test.each([usual, alsoListed])('keeps %s if the user selects it before the list arrives', async (address) => {
  const session = openReview();
  const chosen = mine.find((account) => account.address === address);
  if (chosen) session.setSource(chosen);
  await vi.advanceTimersByTimeAsync(100);
  expect(session.draft?.source.address).toBe(address);
});

test('keeps the default account, with a warning, if there is no list', async () => {
  // This account exists in the app but has no signer list, so no signer matches and the source
  // stays.
  const session = openReview(alsoListed);
  await vi.advanceTimersByTimeAsync(100);
  expect(session.draft?.source.address).toBe(usual);
  expect(await warningsOf(session)).toHaveLength(1);
});
