/**
 * Tests which fees are red on the screen, and which ones people are asked about.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Preferences } from '#/base/preferences';
import { NetworkService } from '#/ledger/network/network-service';
import { connectApp } from '#/ledger/network/testing';
import { Payload } from '#/services/payload/payload';
import type { Accepted } from '#/services/signing/signing-run';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { findHighFees, meetServiceFee, payerOf } from './high-fee';
import { warnOfCost } from './warn-of-cost';

const me = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
const other = 'rf4VZ6LYKnPY1uaEiZF8qzD8vrW91vvjbb';
const payment = { TransactionType: 'Payment', Account: me, Destination: other, Amount: '1000000' };
/**
 * Spread over `payment`, the undefined amount replaces the one there, while the account and the
 * destination stay.
 */
const deletion = { TransactionType: 'AccountDelete', Amount: undefined };
/**
 * One XRP is 1,000,000 drops. Rounding removes the error of binary fractions, so that 0.000012 XRP
 * becomes exactly 12 and its string is a whole number.
 */
const drops = (units: number) => Math.round(units * 1_000_000);

beforeEach(async () => {
  await connectApp();
  // With fixed reserves, the balances in the table mean the same on each run. An account with 1.5
  // XRP has at most 0.5 XRP above its base reserve.
  vi.spyOn(NetworkService, 'getNetworkReserve').mockReturnValue({ BaseReserve: 1, OwnerReserve: 0.2 });
});
afterEach(() => vi.restoreAllMocks());

/** Accepts the fees that people are asked about. */
async function questionsAbout(accepted: Accepted): Promise<string[]> {
  const questions: string[] = [];
  // The callback resolves at once, which counts as consent: `warnOfCost` then goes on to accept
  // the service fee. An empty list means that nobody was asked.
  await warnOfCost(accepted, async ({ text }) => void questions.push(text));
  return questions;
}

/** All amounts are in XRP. */
interface Cost {
  balance?: number;
  /** The network fee. */
  fee?: number;
  /** The lowest fee that the node accepts. 0 if it doesn't answer. */
  least?: number;
  /** `true` if people have chosen the fee among those that the node offers. Otherwise, the requester has set it. */
  isChosen?: boolean;
  service?: number;
  /** The service fee that people know. 0 if they see their first one. */
  usual?: number;
  /**
   * Fields that replace those of the payment.
   */
  request?: object;
}

/**
 * `as const` keeps the literal types, from which the table derives the names that it allows as red
 * fees.
 */
const [network, service] = ['global.fee', 'events.serviceFee'] as const;

// `red` lists what the screen marks, `asked` a part of the question before signing. They can
// differ: a requester's fee of 0.5 XRP is red while no offer is known, but `warnOfCost` then
// learns from the node that 0.5 is its lowest fee, and asks nothing.
test.each<[string, Cost, red: (typeof network | typeof service)[], asked?: string]>([
  ['the usual fee', {}, []],
  ['the usual fee of an empty account', { balance: 0 }, []],
  ['a slightly higher fee', { fee: 0.005 }, []],
  ['a very high fee', { fee: 900 }, [network], '900 XRP (Transaction fee)'],
  ['a very high fee while no node answers', { fee: 900, least: 0 }, [network], '900 XRP (Transaction fee)'],
  ['a high fee of a rich account', { fee: 0.3, balance: 1_000_000 }, [network], '0.3 XRP'],
  ['a fee that is high for a small account', { fee: 0.02, balance: 1.5 }, [network], '0.02 XRP'],
  ['a fee that somebody else pays', { fee: 0.15, request: { Account: other } }, [network], '0.15 XRP'],

  ['a fee that a busy network asks for', { fee: 0.5, least: 0.5, isChosen: true }, []],
  // The node is only asked after the slide.
  ['a fee of the requester that a busy network asks for', { fee: 0.5, least: 0.5 }, [network]],
  ['a fee that only this node asks for', { fee: 900, least: 900, isChosen: true }, [network], '900 XRP'],
  ['the highest level of a node that calls its ledger full', { fee: 900, isChosen: true }, [network], '900 XRP'],
  ['a fifth of the balance', { fee: 1, least: 1, isChosen: true, balance: 5 }, [network], '1 XRP'],

  ['the deletion of an account', { fee: 0.2, request: deletion }, []],
  ['the deletion of a small account', { fee: 0.2, request: deletion, balance: 1.5 }, []],
  ['its highest fee that people can choose', { fee: 0.200013, least: 0.2, isChosen: true, request: deletion }, []],
  ['a deletion that costs too much', { fee: 5, least: 0.2, request: deletion }, [network], '5 XRP'],

  ['the usual service fee', { service: 0.1, balance: 8 }, []],
  ['a higher one that is usual, too', { service: 0.25, balance: 80 }, []],
  ['the usual service fee of a small account', { service: 0.25, balance: 2 }, []],
  ['a service fee that has fallen', { service: 0.1, usual: 0.25 }, []],
  ['a small service fee that has risen', { service: 0.0101, usual: 0.01 }, []],
  ['a service fee that has risen', { service: 0.25, usual: 0.1 }, [service], 'high: 0.25 XRP (Service Fee)'],
  ['a very high service fee', { service: 50 }, [service], 'high: 50 XRP (Service Fee)'],
  [
    'two high fees',
    { fee: 900, service: 50 },
    [network, service],
    'high: 900 XRP (Transaction fee), 50 XRP (Service Fee)',
  ],
])('high fees are red, and people are asked about them: %s', async (_, cost, red, asked) => {
  // A case names only what matters to it. The rest is a signer with 1000 XRP, a network fee of 12
  // drops and no service fee.
  const { balance = 1000, fee = 0.000012, least = 0.000012, isChosen, service = 0, usual = 0, request } = cost;
  const node = vi.spyOn(NetworkService, 'getAvailableNetworkFee');
  // Only the value of the first level is read, so the reply has nothing else. If the node rejects,
  // `warnOfCost` judges the fee without a lowest one.
  if (least) node.mockResolvedValue({ availableFees: [{ type: 'LOW', value: drops(least) }] } as never);
  else node.mockRejectedValue(new Error('offline'));
  // Each lookup finds an account with 10 XRP. This matters if the request names another payer:
  // 0.15 XRP is then red although the signer has 1000 XRP.
  vi.spyOn(AccountRepository, 'findOne').mockReturnValue({ address: other, balance: 10 } as Account);
  // The usual fee has to be stored before the new one is met, as it would be from earlier
  // transactions.
  await Preferences.set('USUAL_SERVICE_FEE', String(drops(usual)));
  await meetServiceFee(drops(service));
  const transaction = Payload.build({ ...payment, Fee: String(drops(fee)), ...request }).getTransaction();
  transaction.setServiceFee(drops(service));

  const source = { address: me, balance } as Account;
  const payer = payerOf(transaction, source);
  const shown = { fee: drops(fee), serviceFee: drops(service), transaction: transaction._tx, payer };
  // The lowest fee is passed only if people chose from an offer. Otherwise the screen has none to
  // compare with.
  const high = findHighFees({ ...shown, least: isChosen ? drops(least) : undefined });
  expect(high.map(({ name }) => name)).toEqual(red);
  // The list has one entry even if both fees are high, so a single question must name both.
  expect(await questionsAbout({ transaction, source })).toEqual(asked ? [expect.stringContaining(asked)] : []);
});

test('people agree to a higher service fee once, and to a very high one each time', async () => {
  // Without a node, and with a network fee of only 12 drops, each question here comes from the
  // service fee.
  vi.spyOn(NetworkService, 'getAvailableNetworkFee').mockRejectedValue(new Error('offline'));
  await Preferences.del('USUAL_SERVICE_FEE');
  const transaction = Payload.build({ ...payment, Fee: '12' }).getTransaction();
  const asked: number[] = [];
  // The first fee of 0.1 XRP is taken as usual. 0.25 is higher and asks once; after consent,
  // neither 0.25 nor the lower 0.1 asks. 50 asks both times. The last 0.5 asks as well, so consent
  // to 50 hasn't made such amounts usual.
  for (const units of [0.1, 0.25, 0.25, 0.1, 50, 50, 0.5]) {
    await meetServiceFee(drops(units));
    transaction.setServiceFee(drops(units));
    const questions = await questionsAbout({ transaction, source: { address: me, balance: 1000 } as Account });
    asked.push(questions.length);
  }
  expect(asked).toEqual([0, 1, 0, 0, 1, 1, 1]);
});
