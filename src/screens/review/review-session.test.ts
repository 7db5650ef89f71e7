/*
 * Tests two decisions of a review session: which account it selects when a signer is preferred
 * later, and how it ends when it has refused a request. Real sessions are built from payloads,
 * with three accounts that can sign in the repository. The second test also stores a signed
 * request before it builds the session, because the refusal is decided from what is known at that
 * moment.
 */
import { Keyboard } from 'react-native';
import { beforeEach, expect, test, vi } from 'vitest';
import { NetworkService } from '#/ledger/network/network-service';
import { connectApp, networkOf } from '#/ledger/network/testing';
import { Payload } from '#/services/payload/payload';
import { SignedRequests } from '#/services/payload/signed-requests';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { ReviewSession } from './review-session';

const [usual, payee, other] = [
  'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh',
  'rf4VZ6LYKnPY1uaEiZF8qzD8vrW91vvjbb',
  'rPT1Sjq2YGrBMTttX4GZHjKu9dyfzbpAYe',
];

beforeEach(async () => {
  await connectApp();
  for (const address of [usual, payee, other]) {
    // Accounts on cards have no key in the vault.
    const card = { accessLevel: 'Full', encryptionLevel: 'Physical', type: 'Tangem' } as const;
    const account = await AccountRepository.add({ address, label: address, ...card });
    // A request that names nobody falls back to this default account, so the first test starts
    // from it.
    if (address === usual) CoreRepository.setDefaultAccount(account);
  }
});

test.each([
  ['the payee', undefined, undefined, payee],
  ['the account that the request names', other, undefined, other],
  ['the account that people have selected meanwhile', undefined, other, other],
])('selects %s if the ledger accepts only the payee as the signer', async (_, Account, chosen, expected) => {
  const request_json = { TransactionType: 'CheckCash', CheckID: 'AB'.repeat(32), Account };
  const payload = Payload.fromList({ payload: { tx_type: 'CheckCash', request_json }, meta: { uuid: '1' } });
  const session = new ReviewSession(payload);
  expect(session.draft?.source.address).toBe(Account ?? usual);
  const account = AccountRepository.findOne({ address: chosen ?? '' });
  if (account) session.setSource(account);
  // The preference only replaces a default. An account that the request names, or that was chosen
  // by setSource, stays.
  session.preferSource(payee);
  // The signer and the Account of the transaction have to change together.
  expect(session.draft).toMatchObject({ source: { address: expected }, transaction: { Account: expected } });
});

const uuid = '2';
const request = { TransactionType: 'CheckCancel', CheckID: 'AB'.repeat(32) };
const signature = { dispatched: { to: '', nodetype: '', result: '' } };
const pending = { hash: '', firstLedger: 1, lastLedger: 2, to: '', nodetype: 'XAHAU' };

// The constant types let the first column serve as a key of the two callbacks below.
test.each([
  ['closed', 'this device had signed', {}],
  ['closed', 'the node of this device cannot judge', { Delegate: payee }],
  ['declined', 'nobody can sign', { CheckID: 'AB' }],
] as const)('is %s if it refuses a request that %s', async (way, _, members) => {
  vi.spyOn(Keyboard, 'dismiss').mockReturnValue();
  await NetworkService.switchNetwork(networkOf('XAHAU'));
  await SignedRequests.report(uuid, 'QR', signature, pending);
  // Only the first case keeps the stored signature. The others withdraw it, so that their own
  // members cause the refusal.
  if (Object.keys(members).length > 0) await SignedRequests.withdraw(uuid);
  // The members come last, so in the third case "AB" replaces the CheckID of 64 characters.
  const request_json = { ...request, ...members };
  const session = new ReviewSession(
    Payload.fromList({ payload: { tx_type: 'CheckCancel', request_json }, meta: { uuid } }),
  );
  expect(session.failure).toBeDefined();
  // Nobody has got the signature, so the request can be signed again.
  await SignedRequests.withdraw(uuid);
  const leave = { closed: vi.fn(), declined: vi.fn() };
  session.close(leave);
  expect(leave[way]).toHaveBeenCalledOnce();
});
