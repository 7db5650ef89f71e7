/*
 * Lists example transactions for payments, trust lines, offers, checks, escrows, payment channels
 * and clawback, each with the changes it should cause. An entry is a tuple of the type, a label, a
 * function that returns the sender with the remaining fields, and the expected result. Where
 * something must exist beforehand, such as an escrow to finish, the function first sends it to the
 * ledger that it receives. State carries over between entries: the removal of suspect's USD trust
 * line relies on the entry before it, so their order counts.
 */
import { BinaryCodec } from '#/ledger/codec';
import { sign } from '#/ledger/codec/keypairs';
import { accounts } from '../../../fixtures/accounts';
import { channelKey, checkKey } from '../../keys';
import type { Ledger } from '../../ledger';
import { keyOf } from '../../signer';
import { pass, send } from '../testing';
import { dollars, type Example } from './example';

const { alice, bob, bank, shop, suspect } = accounts;
/**
 * A flag's meaning depends on the transaction type, so partial (Payment) and noRipple (TrustSet)
 * can share a bit. The first value joins two bits of OfferCreate: 0x0008_0000 to sell and
 * 0x0002_0000 for immediate or cancel.
 */
const [immediateOrCancelSale, partial, noRipple] = [0x000a_0000, 0x0002_0000, 0x0002_0000];
/**
 * This is a number for the SetFlag field of AccountSet, not a bit to combine with others.
 */
const allowClawback = 16;
const day = 86_400;
/**
 * The time must still be ahead when an escrow is created, yet near enough that pass(ledger, 5)
 * gets beyond it.
 */
const soon = (ledger: Ledger) => ledger.last.closeTime + 2;
/**
 * The escrow stores the condition, and only the fulfillment that belongs to it releases the money,
 * so change both together or neither.
 */
const secret = {
  fulfillment: 'A0028000',
  condition: 'A0258020E3B0C44298FC1C149AFBF4C8996FB92427AE41E4649B934CA495991B7852B855810100',
};

/**
 * Opens a channel with 9 XRP from alice to bob and derives its key from both addresses and the
 * sequence number that send returns. The public key is alice's own, so a claim can later be signed
 * with the private key from the same seed.
 */
function openChannel(ledger: Ledger): string {
  const { publicKey: PublicKey } = keyOf(alice.seed).keypair;
  const draft = { Destination: bob.address, Amount: '9000000', SettleDelay: 60, PublicKey };
  return channelKey(
    alice.address,
    bob.address,
    send(ledger, alice, { TransactionType: 'PaymentChannelCreate', ...draft }),
  );
}

/**
 * Plain strings are drops, a million to one XRP. The bank's transfer fee is 0.2 %: on top, bob's
 * 100 USD cost alice 100 × 1.002 = 100.2, whereas a partial payment without SendMax spends just
 * 100 and delivers 100 / 1.002 = 99.8003992. The EUR purchase takes 10.02 EUR from the maker for
 * the same reason. An account that has no name in the fixtures shows up as undefined in the moves.
 */
export const money: Example[] = [
  [
    'Payment',
    'native',
    () => [alice, { Destination: bob.address, Amount: '5000000' }],
    { moves: ['alice -5 XRP', 'bob +5 XRP'] },
  ],
  [
    'Payment',
    'to a new account',
    () => [alice, { Destination: 'rPT1Sjq2YGrBMTttX4GZHjKu9dyfzbpAYe', Amount: '1000000' }],
    { moves: ['alice -1 XRP', 'undefined +1 XRP'], entries: ['+AccountRoot'] },
  ],
  [
    'Payment',
    'of a token, with its fee on top',
    () => [alice, { Destination: bob.address, Amount: dollars('100'), SendMax: dollars('100.2') }],
    { moves: ['alice -100.2 USD', 'bank +0.2 USD', 'bob +100 USD'] },
  ],
  [
    'Payment',
    'of a token, of which the fee is taken',
    () => [alice, { Destination: bob.address, Amount: dollars('100'), Flags: partial }],
    { moves: ['alice -100 USD', 'bank +0.1996008 USD', 'bob +99.8003992 USD'] },
  ],
  [
    'Payment',
    'of all that is left of a token, of which the fee is taken',
    (ledger) => {
      // The currency has to come after the spread, or the one from dollars would win.
      const euros = (value: string) => ({ ...dollars(value), currency: 'EUR' });
      // The trust line must be there before the bank pays, as nobody can receive a token without
      // one.
      send(ledger, suspect, { TransactionType: 'TrustSet', LimitAmount: euros('100'), Flags: noRipple });
      send(ledger, bank, { TransactionType: 'Payment', Destination: suspect.address, Amount: euros('7.3') });
      // Without a limit, the ledger deletes the trust line as soon as it is empty.
      send(ledger, suspect, { TransactionType: 'TrustSet', LimitAmount: euros('0') });
      // Suspect has exactly 7.3, so the fee can't come on top, which would take 7.3 × 1.002 =
      // 7.3146. With the partial flag, 7.3 / 1.002 = 7.28542914 arrive and the balance ends at
      // zero.
      return [suspect, { Destination: alice.address, Amount: euros('7.3'), Flags: partial }];
    },
    { moves: ['alice +7.28542914 EUR', 'bank +0.01457086 EUR', 'suspect -7.3 EUR'], entries: ['-RippleState'] },
  ],
  [
    'Payment',
    'of one asset with another',
    () => [alice, { Destination: shop.address, Amount: { ...dollars('10'), currency: 'EUR' }, SendMax: '25000000' }],
    { moves: ['alice -22.266667 XRP', 'bank +0.02 EUR', 'shop +10 EUR', 'maker +22.266667 XRP', 'maker -10.02 EUR'] },
  ],
  [
    'TrustSet',
    'new',
    () => [suspect, { LimitAmount: dollars('100'), Flags: noRipple }],
    { entries: ['+RippleState'], account: { OwnerCount: 1 } },
  ],
  [
    'TrustSet',
    'removed',
    () => [suspect, { LimitAmount: dollars('0') }],
    { entries: ['-RippleState'], account: { OwnerCount: 0 } },
  ],
  ['OfferCreate', 'placed', () => [bob, { TakerGets: '1000000', TakerPays: dollars('100') }], { entries: ['+Offer'] }],
  [
    'OfferCreate',
    'filled at once',
    () => [bob, { TakerGets: '10000000', TakerPays: dollars('4.9'), Flags: immediateOrCancelSale }],
    { moves: ['bank +0.01 USD', 'bob +5 USD', 'bob -10 XRP', 'maker +10 XRP', 'maker -5.01 USD'] },
  ],
  [
    'OfferCancel',
    '',
    (ledger) => {
      // Bob asks 100 USD for 1 XRP, while the maker gives about half a dollar, so nothing fills
      // the offer and it is still there to cancel.
      const offer = { TransactionType: 'OfferCreate', TakerGets: '1000000', TakerPays: dollars('100') };
      return [bob, { OfferSequence: send(ledger, bob, offer) }];
    },
    { entries: ['-Offer'] },
  ],
  ['CheckCreate', '', () => [alice, { Destination: bob.address, SendMax: dollars('5') }], { entries: ['+Check'] }],
  [
    'CheckCash',
    '',
    (ledger) => {
      // The limit has to cover the fee as well: 50 × 1.002 = 50.1.
      const check = { TransactionType: 'CheckCreate', Destination: bob.address, SendMax: dollars('50.1') };
      // The key is made from the address of alice, who wrote the check, although bob cashes it.
      return [bob, { CheckID: checkKey(alice.address, send(ledger, alice, check)), Amount: dollars('50') }];
    },
    { moves: ['alice -50.1 USD', 'bank +0.1 USD', 'bob +50 USD'], entries: ['-Check'] },
  ],
  [
    'CheckCancel',
    '',
    (ledger) => {
      const check = { TransactionType: 'CheckCreate', Destination: bob.address, SendMax: '5' };
      // Bob may cancel a check that hasn't expired because he is its destination.
      return [bob, { CheckID: checkKey(alice.address, send(ledger, alice, check)) }];
    },
    { entries: ['-Check'] },
  ],
  [
    'EscrowCreate',
    '',
    (ledger) => [alice, { Destination: bob.address, Amount: '3000000', FinishAfter: ledger.last.closeTime + day }],
    { moves: ['alice -3 XRP'], entries: ['+Escrow'] },
  ],
  [
    'EscrowFinish',
    'with a secret',
    (ledger) => {
      const times = { FinishAfter: soon(ledger), Condition: secret.condition };
      const escrow = { TransactionType: 'EscrowCreate', Destination: bob.address, Amount: '3000000', ...times };
      const OfferSequence = send(ledger, alice, escrow);
      // Without this, FinishAfter would still lie ahead and the ledger would refuse to finish the
      // escrow.
      pass(ledger, 5);
      const { condition: Condition, fulfillment: Fulfillment } = secret;
      return [bob, { Owner: alice.address, OfferSequence, Condition, Fulfillment }];
    },
    { moves: ['bob +3 XRP'], entries: ['-Escrow'] },
  ],
  [
    'EscrowCancel',
    '',
    (ledger) => {
      // An escrow must become cancellable later than it can be finished, hence the extra second:
      // after a close at 100, the times are 102 and 103.
      const times = { FinishAfter: soon(ledger), CancelAfter: soon(ledger) + 1 };
      const escrow = { TransactionType: 'EscrowCreate', Destination: bob.address, Amount: '3000000', ...times };
      const OfferSequence = send(ledger, alice, escrow);
      pass(ledger, 5);
      // Once CancelAfter has passed, anyone may cancel, even shop, which has no part in the
      // escrow. The money returns to alice, not to the sender.
      return [shop, { Owner: alice.address, OfferSequence }];
    },
    { moves: ['alice +3 XRP'], entries: ['-Escrow'] },
  ],
  [
    'PaymentChannelCreate',
    '',
    () => [
      alice,
      { Destination: bob.address, Amount: '9000000', SettleDelay: 60, PublicKey: keyOf(alice.seed).keypair.publicKey },
    ],
    { moves: ['alice -9 XRP'], entries: ['+PayChannel'] },
  ],
  [
    'PaymentChannelFund',
    '',
    (ledger) => [alice, { Channel: openChannel(ledger), Amount: '1000000' }],
    { moves: ['alice -1 XRP'] },
  ],
  [
    'PaymentChannelClaim',
    'with the payer’s signature, and closed',
    (ledger) => {
      const Channel = openChannel(ledger);
      const { publicKey: PublicKey, privateKey = '' } = keyOf(alice.seed).keypair;
      // The signature covers the channel and the amount, so both must equal those in the claim
      // below.
      const Signature = sign(BinaryCodec.encodeForSigningClaim({ channel: Channel, amount: '2000000' }), privateKey);
      // Here the flag asks to close the channel. As bob is the payee, it closes at once: he gets 2
      // of the 9 XRP and alice gets the other 7 back.
      return [bob, { Channel, Amount: '2000000', Balance: '2000000', PublicKey, Signature, Flags: 0x0002_0000 }];
    },
    { moves: ['alice +7 XRP', 'bob +2 XRP'], entries: ['-PayChannel'] },
  ],
  [
    'Clawback',
    '',
    (ledger) => {
      send(ledger, bank, { TransactionType: 'AccountSet', SetFlag: allowClawback });
      // In a clawback, the issuer field names the holder who loses the tokens, here shop. The
      // sender is the real issuer.
      return [bank, { Amount: { currency: 'USD', issuer: shop.address, value: '40' } }];
    },
    { moves: ['bank +40 USD', 'shop -40 USD'] },
  ],
];
