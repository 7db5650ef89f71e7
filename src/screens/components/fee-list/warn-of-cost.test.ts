import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { NetworkService } from '#/ledger/network/network-service';
import { connectApp } from '#/ledger/network/testing';
import { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { warnOfCost } from './warn-of-cost';

const me = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
const other = 'rf4VZ6LYKnPY1uaEiZF8qzD8vrW91vvjbb';
const payment = { TransactionType: 'Payment', Account: me, Destination: other, Amount: '1000000' };
const xrp = (amount: number) => String(amount * 1_000_000);

beforeEach(async () => {
  await connectApp();
  vi.spyOn(NetworkService, 'getNetworkReserve').mockReturnValue({ BaseReserve: 1, OwnerReserve: 0.2 });
});
afterEach(() => vi.restoreAllMocks());

interface Cost {
  fee: string;
  serviceFee?: string;
  /** The lowest fee that the node accepts. `undefined` if it doesn't answer. */
  least?: string;
  balance?: number;
  request?: object;
}

test.each<[string, Cost, cost: string | undefined]>([
  ['the usual fee', { fee: '12' }, undefined],
  ['a slightly higher fee', { fee: '5000', least: '12' }, undefined],
  ['a very high fee', { fee: xrp(900), least: '12' }, '900 XRP'],
  ['a very high fee while no node answers', { fee: xrp(900) }, '900 XRP'],
  ['a fee that a busy network asks for', { fee: xrp(0.5), least: xrp(0.5) }, undefined],
  ['a fee that no network asks for, but a node does', { fee: xrp(900), least: xrp(900) }, '900 XRP'],
  ['a fee of a fifth of the balance', { fee: xrp(1), least: xrp(1), balance: 5 }, '1 XRP'],
  ['a high service fee', { fee: '12', serviceFee: xrp(50), least: '12' }, '50.000012 XRP'],
  [
    'the fee for the deletion of an account',
    { fee: xrp(0.2), request: { TransactionType: 'AccountDelete', Amount: undefined } },
    undefined,
  ],
  ['a high fee that somebody else pays', { fee: xrp(0.15), least: '12', request: { Account: other } }, '0.15 XRP'],
])('asks only if people pay much more than necessary: %s', async (_, cost, asked) => {
  const { fee, serviceFee = 0, least, balance = 1000, request } = cost;
  const offer = least && { availableFees: [{ type: 'LOW', value: least }] };
  const node = vi.spyOn(NetworkService, 'getAvailableNetworkFee');
  if (offer) node.mockResolvedValue(offer as never);
  else node.mockRejectedValue(new Error('offline'));
  vi.spyOn(AccountRepository, 'findOne').mockReturnValue({ address: other, balance: 10 } as Account);
  const transaction = Payload.build({ ...payment, Fee: fee, ...request }).getTransaction();
  transaction.setServiceFee(Number(serviceFee));
  const questions: string[] = [];
  await warnOfCost({ transaction, source: { address: me, balance } as Account }, async ({ text }) => {
    questions.push(text);
  });
  expect(questions).toEqual(asked ? [expect.stringContaining(asked)] : []);
});
