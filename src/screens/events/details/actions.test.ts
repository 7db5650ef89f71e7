/*
 * Checks which actions `actionsFor` offers to one account for payments and ledger objects, and
 * which transaction each action carries. Small builders turn raw ledger fields into events through
 * the app's own factories. The table then gives each event with its expected actions, and a single
 * test body compares them.
 */
import { expect, test } from 'vitest';
import { LedgerObjectFactory, TransactionFactory } from '#/ledger/model/factory';
import type { LedgerEvent } from '#/screens/events/view-event';
import type { Account } from '#/storage/models/account';
import { actionsFor } from './actions';

const me = 'rwN63U6tC4Kp181osbRoFywJurKsG8FDrb';
const friend = 'rMBPiX9d2JDyHxrsg8aYo7BzGgSAhF3uCW';
const other = 'rGKa5EPTTA3grAiE9A8R3nuMDYQvezusgz';
const issuer = 'r4BYXsmVrsY1UV46qi7R3bktMGQVgsETx4';
/**
 * One token with a balance and one without, because paying again is offered only while the token
 * is still held.
 */
const lines = [
  { currency: { issuer, currencyCode: 'USD' }, balance: '3' },
  { currency: { issuer, currencyCode: 'EUR' }, balance: '0' },
];
/**
 * The cast is needed because just the address and the lines are filled in. A rule that reads more
 * of the account needs more here.
 */
const account = { address: me, lines } as unknown as Account;

/**
 * Ledger times count seconds from the start of the year 2000, so 1 is long past and 2,000,000,000
 * falls in 2063.
 */
const [past, future] = [1, 2_000_000_000];
/**
 * `index` and `origin` have the 64 hex digits of a ledger hash. They differ, so a transaction that
 * names the wrong one fails the test.
 */
const index = 'AB'.repeat(32);
const origin = 'CD'.repeat(32);

/**
 * `fields` is spread last, so a case can replace the defaults.
 */
const entry = (LedgerEntryType: string, fields: object) =>
  LedgerObjectFactory.fromLedger({ LedgerEntryType, index, PreviousTxnID: origin, ...fields }) as LedgerEvent;
/**
 * Without `currency` the amount is a plain string, as the ledger writes its native asset.
 * Otherwise it is an object with the issuer.
 */
const payment = (Account: string, currency?: string, Destination = friend) =>
  TransactionFactory.fromLedger({
    tx: {
      TransactionType: 'Payment',
      Account,
      Destination,
      Amount: currency ? { currency, issuer, value: '1' } : '1',
    },
    meta: {},
  });

/**
 * Flag 1 marks an NFT offer as a sale. The bid below sets it to 0, which turns the action from
 * buying into selling.
 */
const sale = { Owner: friend, Amount: '1', Flags: 1 };
const accept = { TransactionType: 'NFTokenAcceptOffer' };
/**
 * Has no times of its own. Each case adds those that make the escrow due, expired or still locked.
 */
const escrow = { Account: friend, Destination: me, Amount: '1' };
const check = { Account: friend, Destination: me, SendMax: '1' };
const cancelCheck = ['CANCEL_CHECK', { TransactionType: 'CheckCancel', CheckID: index }];
/**
 * Expected in each escrow transaction. `OfferSequence` joins it only where the entry has a
 * `Sequence`, as in the case with 7.
 */
const byOrigin = { Owner: friend, PreviousTxnID: origin };

// After the title and the event, each further element is one expected action: its type and, if
// there is one, its transaction. A row without them expects no buttons.
test.each<[string, LedgerEvent, ...unknown[][]]>([
  ['a payment sent', payment(me), ['NEW_PAYMENT']],
  ['a payment received', payment(friend)],
  ['a payment to oneself', payment(me, undefined, me)],
  ['a token sent that is still held', payment(me, 'USD'), ['NEW_PAYMENT']],
  ['a token sent that is used up', payment(me, 'EUR')],
  [
    'an offer',
    entry('Offer', { Account: me, Sequence: 5 }),
    ['CANCEL_OFFER', { TransactionType: 'OfferCancel', OfferSequence: 5 }],
  ],
  [
    'an own NFT offer',
    entry('NFTokenOffer', { ...sale, Owner: me }),
    ['CANCEL_OFFER', { TransactionType: 'NFTokenCancelOffer', NFTokenOffers: [index] }],
  ],
  ['an NFT for sale', entry('NFTokenOffer', sale), ['ACCEPT_NFTOKEN_OFFER', { ...accept, NFTokenSellOffer: index }]],
  ['a bid', entry('NFTokenOffer', { ...sale, Flags: 0 }), ['SELL_NFTOKEN', { ...accept, NFTokenBuyOffer: index }]],
  ['an NFT for a third party', entry('NFTokenOffer', { ...sale, Destination: other })],
  ['an NFT that was for sale until yesterday', entry('NFTokenOffer', { ...sale, Expiration: past })],
  [
    'a URI token for sale',
    entry('URIToken', { Owner: friend, Destination: me, Amount: '5000000' }),
    ['ACCEPT_URITOKEN_OFFER', { TransactionType: 'URITokenBuy', URITokenID: index, Amount: '5000000' }],
  ],
  ['a URI token for a third party', entry('URIToken', { Owner: friend, Destination: other, Amount: '5000000' })],
  [
    'an own URI token for sale',
    entry('URIToken', { Owner: me, Destination: friend, Amount: '5000000' }),
    ['CANCEL_OFFER', { TransactionType: 'URITokenCancelSellOffer', URITokenID: index }],
  ],
  ['a URI token that was kept', entry('URIToken', { Owner: me })],
  [
    'an expired escrow',
    entry('Escrow', { ...escrow, FinishAfter: past, CancelAfter: past }),
    ['CANCEL_ESCROW', { TransactionType: 'EscrowCancel', ...byOrigin }],
  ],
  [
    'a due escrow',
    entry('Escrow', { ...escrow, FinishAfter: past }),
    ['FINISH_ESCROW', { TransactionType: 'EscrowFinish', ...byOrigin }],
  ],
  [
    'a due escrow that knows its number',
    entry('Escrow', { ...escrow, FinishAfter: past, Sequence: 7 }),
    ['FINISH_ESCROW', { TransactionType: 'EscrowFinish', ...byOrigin, OfferSequence: 7 }],
  ],
  ['an escrow with a condition', entry('Escrow', { ...escrow, Condition: 'A0' }), ['FINISH_ESCROW']],
  ['an escrow for later', entry('Escrow', { ...escrow, FinishAfter: future })],
  [
    'a check received',
    entry('Check', check),
    ['CASH_CHECK', { TransactionType: 'CheckCash', CheckID: index }],
    cancelCheck,
  ],
  ['a check written', entry('Check', { ...check, Account: me, Destination: friend }), cancelCheck],
  ['an expired check', entry('Check', { ...check, Expiration: past })],
  [
    'a ticket',
    entry('Ticket', { Account: me, TicketSequence: 9 }),
    ['CANCEL_TICKET', { TransactionType: 'AccountSet', Sequence: 0, TicketSequence: 9 }],
  ],
])('%s', (_, item, ...expected) => {
  // An action without a transaction becomes a list of one, so ['NEW_PAYMENT'] also checks that
  // nothing is there to sign.
  const actions = actionsFor(item, account).map(({ type, transaction }) =>
    transaction ? [type, transaction] : [type],
  );
  // The order counts as well: for a check received, cashing comes before cancelling.
  expect(actions).toEqual(expected);
});
