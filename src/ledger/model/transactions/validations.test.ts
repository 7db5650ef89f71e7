/**
 * Has an example for each reason why a transaction can't be signed, next to a similar one that can. The node has two
 * holders of a token, who can each spend 9 XRP.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import { ValidationFactory } from '#/ledger/model/factory';
import type { Json } from '#/ledger/model/fields';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { connectApp } from '#/ledger/network/testing';
import type { Answers } from '#/platform/ledger-client/testing';
import type { Account } from '#/storage/models/account';
import { AccountDelete } from './account-delete';
import { CheckCancel, CheckCash, CheckCreate } from './checks';
import { Payment } from './payment';

/**
 * Runs the validator of each transaction in a table against a simulated node, and compares the
 * outcome with the expected refusal. The constants and small functions build trust lines,
 * accounts, transactions and the answers of the node. A case may replace answers of the default
 * `node` and the number of the last ledger; everything else stays the same for all cases. No
 * request reaches a network, because `NetworkService.send` is replaced before the validator runs.
 */
const alice = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
const bob = 'rf4VZ6LYKnPY1uaEiZF8qzD8vrW91vvjbb';
const carol = 'rf1BiGeXwwQoi8Z2ueFYTEXSwuJYfV2Jpn';
const issuer = 'rhub8VRN55s94qWKDv6jmDy1pUykJzF3wq';

/**
 * The value stays a text, so that cases can differ in the last of many digits, as 10.5 and
 * 10.500000000000001 do. Another issuer makes it a different token, although the name is the same.
 */
const usd = (value: string, by = issuer) => ({ currency: 'USD', issuer: by, value });

/**
 * `line` puts the holder at `LowLimit` and the issuer at `HighLimit`. A flag of the issuer
 * therefore has to be the one for the high side, and a positive balance belongs to the holder.
 */
const SIDE_OF_HOLDER = 0x10000;
const FROZEN_BY_ISSUER = 0x800000;

/** The trust line between alice or bob and the issuer of the dollars. */
const line = (holder: string, balance: string, limit: string, flags = 0) => ({
  Balance: usd(balance, 'rrrrrrrrrrrrrrrrrrrrBZbvji'),
  Flags: SIDE_OF_HOLDER | flags,
  LowLimit: usd(limit, holder),
  HighLimit: usd('0'),
});

/**
 * Answers requests for a trust line from the given ones. Without arguments it knows none, so each
 * such request gets `entryNotFound`.
 */
const holding = (...lines: ReturnType<typeof line>[]): Answers => ({
  // Both accounts of the request are compared in any order. The issuer has to be one of them;
  // otherwise a request about alice and some other account would find her line for the dollars.
  ledger_entry: ({ ripple_state }) => {
    const { accounts } = ripple_state as { accounts: string[] };
    const node = lines.find(({ LowLimit }) => accounts.includes(LowLimit.issuer) && accounts.includes(issuer));
    return node ? { node } : { error: 'entryNotFound' };
  },
});

/**
 * Only alice's line is frozen. Bob's has room for 100, so a refusal can't come from a lack of
 * space on his side.
 */
const frozen = holding(line(alice, '10.5', '100', FROZEN_BY_ISSUER), line(bob, '0', '100'));

/** An escrow with some of alice's dollars. */
const locked = (value: string) =>
  holding(
    { ...line(alice, '10.5', '100'), LockedBalance: usd(value) } as ReturnType<typeof line>,
    line(bob, '60', '100'),
  );

/**
 * Of the 25 XRP, 16 are reserved: 10 for the account and 2 for each of its 3 objects. This leaves
 * 9 XRP. The sequence number matters for deletion, which needs a last ledger of at least 1000 +
 * 256 = 1256.
 */
const account = { Balance: '25000000', OwnerCount: 3, Sequence: 1000, Flags: 0 };

/**
 * Every account gets the same `account_info`, whoever is asked for. Alice can spend 10.5 USD, and
 * bob can take 40 more, since he has 60 of at most 100.
 */
const node: Answers = {
  account_info: { account_data: account },
  account_objects: { account_objects: [] },
  ...holding(line(alice, '10.5', '100'), line(bob, '60', '100')),
};

/** These answers are for bob's account only. */
const forBob = (answer: Json): Answers => ({
  // Other accounts keep the usual answer, so that a refusal is about the heir and not about the
  // sender.
  account_info: (request) => (request.account === bob ? answer : { account_data: account }),
});

/**
 * The fields of the case come last and can replace the sender and the destination, as `issue`
 * does.
 */
const pay = (json: Json) => new Payment({ Account: alice, Destination: bob, ...json });
/** A partial payment of the token's issuer. */
const issue = (json: Json) => pay({ Account: issuer, Flags: transactionFlags.Payment.tfPartialPayment, ...json });
/**
 * Takes any value, so that a case can also leave the amount out with `undefined`.
 */
const write = (SendMax: unknown) => new CheckCreate({ Account: alice, Destination: bob, SendMax });
const remove = (json: Json = {}) => new AccountDelete({ Account: alice, Destination: bob, ...json });

/** A check from bob to alice. */
function about<Item extends CheckCash | CheckCancel>(item: Item, check: Json | undefined = {}): Item {
  // The transaction doesn't contain the check that it refers to, so it is attached here. Cases for
  // a check that isn't loaded call the constructor without this function. Fields in `check`
  // replace the defaults, for example the destination or the 10 USD.
  item.Check = new CheckCreate({ Account: bob, Destination: alice, SendMax: usd('10'), ...check });
  return item;
}
const cash = (json: Json) => about(new CheckCash({ Account: alice, ...json }));
/**
 * Without a second argument, `about` uses its own default, which is the check from bob to alice.
 */
const cancel = (Account: string | undefined, check?: Json) => about(new CheckCancel({ Account }), check);

/**
 * The check is over 20 XRP, more than its writer can pay. So the limit in these cases comes from
 * the writer's balance and not from the check.
 */
const cashNative = (Amount: string) => about(new CheckCash({ Account: alice, Amount }), { SendMax: '20000000' });
/** The issuer takes a fee of 0.2 %. */
const charging: Answers = { account_info: { account_data: { ...account, TransferRate: 1_002_000_000 } } };
/**
 * The balance also applies to the writer of the check. Once the check is cashed, 2 of the 16 XRP
 * are no longer reserved: a balance of 15 XRP leaves 15 - 14 = 1 XRP, and one of 13 XRP gives 0
 * and not a negative amount.
 */
const ownsNative = (Balance: string): Answers => ({ account_info: { account_data: { ...account, Balance } } });
/**
 * The writer has 8 USD for a check over 10 USD, so the smaller number is the limit.
 */
const poorWriter = holding(line(bob, '8', '100'));

/**
 * These are parts of messages, and the test looks for them literally. Blanks count too, such as
 * the two before an amount.
 */
const noAmount = 'Please enter the transaction amount';
const isFrozen = '(USD) has been frozen by the issuer';
const noLine = 'does not have a TrustLine';
const beyondCheck = 'Insufficient amount, cashable amount:  10 USD';
const offline = 'please make sure you are connected';

/** If a node is busy, the request is repeated; here without a pause. */
vi.mock('#/platform/growing-pause', () => ({ growingPause: () => 0 }));

// The transactions in the table are built when the file is loaded, which is before this runs.
// Their constructors therefore can't rely on the connection.
beforeAll(async () => {
  await connectApp();
  // Comes after `connectApp`, so that no simulated clock stays in use. With one, a timer would
  // wait until a test moves the time forward.
  vi.useRealTimers();
});

// A case without a refusal expects that the transaction may be signed; `undefined` holds the place
// if answers follow. With `charging`, the writer of a check pays 1.002 times what arrives, so a
// check over 10 USD yields at most 10 / 1.002 = 9.98003992015968 USD.
test.each<[what: string, item: BaseTransaction, refusal?: string, answers?: Answers, lastLedger?: number]>([
  ['a payment of nothing', pay({}), noAmount],
  ['a payment of an empty text', pay({ Amount: '' }), noAmount],
  ['a payment of 0', pay({ Amount: usd('0') }), noAmount],
  ['a payment with paths', pay({ Paths: [] })],
  ['all that can be spent', pay({ Amount: '9000000' })],
  ['a drop more', pay({ Amount: '9000001' }), 'spendable balance:  9 XRP'],
  ['an unknown balance', pay({ Amount: '1' }), offline, { account_info: { error: 'tooBusy' } }],
  ['all of a token', pay({ Amount: usd('10.5') })],
  ['more of a token', pay({ Amount: usd('10.500000000000001') }), 'spendable balance:  10.5 USD'],
  [
    'more than is left of a token that is locked in part',
    pay({ Amount: usd('10') }),
    'spendable balance:  8.5 USD',
    locked('2'),
  ],
  ['a check over more than is left of it', write(usd('10')), 'spendable balance:  8.5 USD', locked('2')],
  ['a token that costs XRP', pay({ Amount: usd('20'), SendMax: '9000000' })],
  ['a token that costs too many XRP', pay({ Amount: usd('20'), SendMax: '9000001' }), '9 XRP'],
  ['XRP that cost too much of a token', pay({ Amount: '1', SendMax: usd('11') }), '10.5 USD'],
  ['XRP that cost a token of anybody', pay({ Amount: '1', SendMax: usd('11', alice) })],
  ['a token for somebody without a line', pay({ Amount: usd('1') }), noLine, holding(line(alice, '10', '100'))],
  [
    'a token for somebody of whose line the node has no time to tell',
    pay({ Amount: usd('1') }),
    'Unable to get recipient account info please try again',
    { ledger_entry: { error: 'slowDown' } },
  ],
  [
    'a token for somebody who refuses it',
    pay({ Amount: usd('1') }),
    noLine,
    holding(line(alice, '10', '100'), line(bob, '0', '0')),
  ],
  ['a token that goes back', pay({ Amount: usd('10'), Destination: issuer })],
  ['a token that the sender has no line for', pay({ Amount: usd('1') }), undefined, holding(line(bob, '1', '0'))],
  ['a frozen token', pay({ Amount: usd('1') }), isFrozen, frozen],
  ['a frozen token that goes back', pay({ Amount: usd('10'), Destination: issuer }), undefined, frozen],
  [
    'a frozen token that goes back by "Pay with"',
    pay({ Amount: usd('10'), SendMax: usd('10'), Destination: issuer }),
    undefined,
    frozen,
  ],
  [
    'more of a frozen token than there is to go back',
    pay({ Amount: usd('11'), Destination: issuer }),
    'spendable balance:  10.5 USD',
    frozen,
  ],
  ['XRP that the issuer gets for it', pay({ Amount: '1', SendMax: usd('1'), Destination: issuer }), isFrozen, frozen],
  ['new tokens up to the limit', pay({ Account: issuer, Amount: usd('40') })],
  [
    'new tokens beyond the limit',
    pay({ Account: issuer, Amount: usd('40.1') }),
    'Now: 60\r\nMax: 100\r\nAvailable for issuing: 40\r\n',
  ],
  ['new tokens of which a part fits', issue({ Amount: usd('500'), DeliverMin: usd('40') })],
  ['new tokens of which a part is still too much', issue({ Amount: usd('500'), DeliverMin: usd('41') }), 'Max: 100'],
  ['new tokens of which any part will do', issue({ Amount: usd('500') })],
  ['new tokens for somebody without room', issue({ Amount: usd('1') }), 'Max: 60', holding(line(bob, '60', '60'))],
  ['a multi-purpose token', pay({ Amount: { mpt_issuance_id: '00', value: '5' } })],

  ['an account that goes', remove()],
  ['an account that goes to itself', remove({ Destination: alice }), 'cannot be the same'],
  ['an account with a line', remove(), 'cannot delete this account', { account_objects: { account_objects: [{}] } }],
  ['an account with unknown objects', remove(), offline, { account_objects: { error: 'tooBusy' } }],
  ['no ledger yet', remove(), 'Unable to fetch the current ledger', {}, 0],
  ['a young account', remove(), '56 more ledgers', {}, 1200],
  ['an account that is one ledger too young', remove(), 'takes 1 more ledgers', {}, 1255],
  ['an unknown number', remove(), 'Unable to fetch account info', { account_info: { error: 'tooBusy' } }],
  ['an heir who is unknown', remove(), 'Unable to get destination', forBob({ error: 'tooBusy' })],
  ['an heir of whom the node tells nothing', remove(), 'Unable to get destination', forBob({})],
  ['an heir who is not there', remove(), 'not activated', forBob({ error: 'actNotFound' })],
  ['an heir who wants a tag', remove(), 'requires a Destination Tag', forBob({ account_data: { Flags: 0x20000 } })],
  ['an heir who gets a tag', remove({ DestinationTag: 0 }), undefined, forBob({ account_data: { Flags: 0x20000 } })],

  ['a check for nothing', write(undefined), noAmount],
  ['a check for all that can be spent', write('9000000')],
  ['a check for more', write('9000001'), 'spendable balance:  9 XRP'],
  ['a check over an unknown balance', write('1'), offline, { account_info: { error: 'tooBusy' } }],
  ['a check for all of a token', write(usd('10.5'))],
  ['a check for more of a token', write(usd('10.6')), 'spendable balance:  10.5 USD'],
  ['a check for a token without a line', write(usd('10.6')), undefined, holding()],
  ['a check for a token that may be missing', write(usd('1')), undefined, { ledger_entry: { error: 'noCurrent' } }],
  ['a check of an issuer', write(usd('1', alice)), undefined, { ledger_entry: { error: 'malformedRequest' } }],

  ['a check that is not loaded', new CheckCash({ Amount: usd('1') }), 'Unable to get check object'],
  ['no cash', cash({ DeliverMin: usd('0') }), noAmount],
  ['all of a check', cash({ Amount: usd('10') })],
  ['more than a check', cash({ Amount: usd('10.000000000000001') }), beyondCheck],
  ['at least more than a check', cash({ DeliverMin: usd('11') }), beyondCheck],
  ['a check for somebody else', cash({ Account: bob, Amount: usd('1') }), 'can only be cashed if'],
  ['a check before the account is chosen', cash({ Account: undefined, Amount: usd('1') })],
  ['all of a check of which the issuer takes a part', cash({ Amount: usd('10') }), '9.98003992 USD', charging],
  ['what the issuer leaves', cash({ Amount: usd('9.98003992015968') }), undefined, charging],
  [
    'a check for its issuer, who takes nothing',
    about(new CheckCash({ Amount: usd('10') }), { Destination: issuer }),
    undefined,
    charging,
  ],
  ['a check of which the writer has less', cash({ DeliverMin: usd('8.1') }), 'cashable amount:  8 USD', poorWriter],
  ['all that the writer has', cash({ DeliverMin: usd('8') }), undefined, poorWriter],
  // Besides the 9 XRP, the writer can spend the reserve for the check.
  ['a check over all XRP', cashNative('11000000')],
  ['a check over a drop more', cashNative('11000001'), 'cashable amount:  11 XRP'],
  ['a check of somebody who lacks a part of his reserve', cashNative('1000000'), undefined, ownsNative('15000000')],
  ['the same check over a drop more', cashNative('1000001'), 'cashable amount:  1 XRP', ownsNative('15000000')],
  ['a check of somebody who lacks more', cashNative('1'), 'cashable amount:  0 XRP', ownsNative('13000000')],
  [
    'a check while the node tells nothing',
    cash({ Amount: usd('10') }),
    undefined,
    { account_info: { error: 'tooBusy' }, ledger_entry: { error: 'tooBusy' } },
  ],

  ['a check to cancel that is not loaded', new CheckCancel({}), 'Unable to get check object'],
  ['a check of the sender', cancel(bob)],
  ['a check for the sender', cancel(alice)],
  ['a check between others', cancel(carol), 'can only be cancelled by'],
  ['an expired check between others', cancel(carol, { Expiration: 0 })],
  ['a check between others that expires later', cancel(carol, { Expiration: 0xffffffff }), 'can only be cancelled by'],
])('%s', async (_, item, refusal, answers, LastLedger = 1256) => {
  // The default of 1256 only replaces `undefined`. The 0 of the case without a ledger gets
  // through.
  vi.spyOn(LedgerService, 'getLedgerStatus').mockReturnValue({ Fee: 12, LastLedger });
  vi.spyOn(NetworkService, 'send').mockImplementation(async (request) => {
    // An answer of the case replaces the whole answer to that command, because the two objects are
    // merged at the top level only. That is why `charging` repeats the fields of `account`. An
    // empty object changes nothing.
    const answer = { ...node, ...answers }[String(request.command)];
    // Functions get the request, so their answer can depend on the account or the trust line. A
    // command without an entry gets a response with nothing but the two ids.
    return { id: 1, __networkId: 0, ...(typeof answer === 'function' ? answer(request) : answer) };
  });
  // Both outcomes become a text. If a validator refuses unexpectedly, the failed test thus shows
  // its message. The account of the app is empty here, so a validator would find none of its
  // fields.
  const outcome = await ValidationFactory.fromTransaction(item)(item, {} as Account).then(
    () => 'may be signed',
    (reason: Error) => reason.message,
  );
  // Without an expected refusal, only the text of the first handler passes.
  expect(outcome).toContain(refusal ?? 'may be signed');
});
