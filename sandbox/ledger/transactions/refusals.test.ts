/*
 * Sends one transaction per row that the ledger must refuse, and checks the result code, whether
 * the transaction was recorded, and what it cost. The rows share one node, so fees paid by earlier
 * rows stay paid; each row therefore compares balances from just before and after its own
 * transaction. Codes starting with "tec" are recorded and charged, the others leave no trace.
 */
import { expect, test } from 'vitest';
import { BigNumber } from '#/platform/decimal';
import { accounts, type KnownAccount } from '../../fixtures/accounts';
import type { Amount } from '../amounts';
import { LedgerNode } from '../node';
import { type Draft, signFor } from '../signer';
import { balancesIn, differenceOf, pass, told } from './testing';

const { alice, bob, bank, shop, exchange, abandoned, full, guard } = accounts;
const node = new LedgerNode();

/**
 * Two flags of `OfferCreate` in one number: 0x0008_0000 to sell and 0x0002_0000 for immediate or
 * cancel.
 */
const immediateOrCancelSale = 0x000a_0000;
const dollars = (value: string) => ({ currency: 'USD', issuer: bank.address, value });
/**
 * The cast is needed because `Amount` has no form for such tokens.
 */
const multiPurpose = { mpt_issuance_id: '00'.repeat(24), value: '5000000' } as unknown as Amount;
/**
 * Amounts are in drops, so the default is 1 XRP. Rows spread the result and override single
 * fields.
 */
const native = (Destination: string, Amount = '1000000') => ({ TransactionType: 'Payment', Destination, Amount });

// The last column picks the network and falls back to the main one. The sender is whose seed
// signs, which needn't be the draft's `Account`: the row for `tefBAD_AUTH` relies on that
// difference.
test.each<[result: string, what: string, sender: KnownAccount, draft: Draft, key?: string]>([
  [
    'tecPATH_DRY',
    'nobody sells that',
    alice,
    { ...native(bob.address), Amount: { currency: 'JPY', issuer: bank.address, value: '1' } },
  ],
  ['tecPATH_DRY', 'a full trust line', alice, { ...native(full.address), Amount: dollars('1') }],
  ['tecPATH_PARTIAL', 'the issuer’s fee isn’t covered', alice, { ...native(bob.address), Amount: dollars('1') }],
  ['tecHOOK_REJECTED', 'a hook', alice, native(guard.address), 'XAHAU'],
  ['tecUNFUNDED_PAYMENT', 'more than there is', alice, native(bob.address, '5000000000')],
  [
    'tecNO_DST_INSUF_XRP',
    'too little for a new account',
    alice,
    native('rPEPPER7kfTD9w2To4CQk6UCfuHM9c6GDY', '999999'),
  ],
  ['tecDST_TAG_NEEDED', 'no tag', alice, native(exchange.address)],
  ['tecHAS_OBLIGATIONS', 'a trust line', alice, { TransactionType: 'AccountDelete', Destination: bob.address }],
  [
    'tecKILLED',
    'a price that nobody takes',
    alice,
    { TransactionType: 'OfferCreate', TakerGets: '1000000', TakerPays: dollars('9'), Flags: immediateOrCancelSale },
  ],
  ['tefPAST_SEQ', 'an old number', alice, { ...native(bob.address), Sequence: 1 }],
  ['terPRE_SEQ', 'a number too far', alice, { ...native(bob.address), Sequence: 99_000_000 }],
  ['tefMAX_LEDGER', 'too late', alice, { ...native(bob.address), LastLedgerSequence: 10_000_000 }],
  ['tefMASTER_DISABLED', 'a key given up', abandoned, native(bob.address)],
  ['tefBAD_AUTH', 'somebody else’s key', bob, { ...native(shop.address), Account: alice.address }],
  ['telINSUF_FEE_P', 'too low a fee', alice, { ...native(bob.address), Fee: '9' }],
  ['telWRONG_NETWORK', 'another network', alice, { ...native(bob.address), NetworkID: 21338 }, 'XAHAU'],
  [
    'telNETWORK_ID_MAKES_TX_NON_CANONICAL',
    'a network that wants no id',
    alice,
    { ...native(bob.address), NetworkID: 0 },
  ],
  ['temREDUNDANT', 'to oneself', alice, native(alice.address)],
  ['temDISABLED', 'a type that isn’t there', alice, { TransactionType: 'AMMClawback' }],
  ['temDISABLED', 'a multi-purpose token', alice, { ...native(bob.address), Amount: multiPurpose }],
])('refuses with %s: %s', (expected, _, sender, draft, key = 'MAINNET') => {
  const ledger = node.ledger(key);
  // Has to be read before `submit`, or the fee could be missing from the difference.
  const before = balancesIn(ledger);
  const { hash, result } = ledger.submit(signFor(ledger, sender.seed ?? '', draft));
  pass(ledger);
  expect(result).toBe(expected);
  // A transaction that wasn't recorded isn't found, and leaves both `tx` and `meta` undefined.
  const { tx, meta } = ledger.transactions.get(hash) ?? {};
  // Only "tec" results are in a ledger, and cost the fee.
  expect(meta?.TransactionResult).toBe(expected.startsWith('tec') ? expected : undefined);
  // Drops become XRP by moving the point six places, so 12 turn into 0.000012. Without a recorded
  // transaction the fee is 0 and no balance may differ.
  const fee = new BigNumber(tx?.Fee ?? 0).shiftedBy(-6);
  // Alice is named outright because she sends all the "tec" rows; one from another sender would
  // need that name here. Comparing the whole list also shows that nobody else's balance moved.
  expect(told(differenceOf(before, balancesIn(ledger)))).toEqual(fee.gt(0) ? [`alice -${fee.toFixed()} XRP`] : []);
});
