/**
 * Tests which account is selected when the ledger turns out to accept only one as the signer. A check, for example, can
 * only be cashed by the account to which it was written.
 */
import { beforeEach, expect, test } from 'vitest';
import { connectApp } from '#/ledger/network/testing';
import { Payload } from '#/services/payload/payload';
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
    if (address === usual) CoreRepository.setDefaultAccount(account);
  }
});

test.each([
  ['the payee', undefined, undefined, payee],
  ['the account that the request names', other, undefined, other],
  ['the account that people have selected meanwhile', undefined, other, other],
])('selects %s', async (_, Account, chosen, expected) => {
  const request_json = { TransactionType: 'CheckCash', CheckID: 'AB'.repeat(32), Account };
  const payload = Payload.fromList({ payload: { tx_type: 'CheckCash', request_json }, meta: { uuid: '1' } });
  const session = new ReviewSession(payload);
  expect(session.draft?.source.address).toBe(Account ?? usual);
  const account = AccountRepository.findOne({ address: chosen ?? '' });
  if (account) session.setSource(account);
  session.preferSource(payee);
  expect(session.draft).toMatchObject({ source: { address: expected }, transaction: { Account: expected } });
});
