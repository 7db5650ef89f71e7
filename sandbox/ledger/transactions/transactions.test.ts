import { beforeAll, expect, test } from 'vitest';
import { BinaryCodec } from '#/ledger/codec';
import { sign } from '#/ledger/codec/keypairs';
import { Meta } from '#/ledger/model/metadata';
import { BigNumber } from '#/platform/decimal';
import { accounts, type KnownAccount } from '../../fixtures/accounts';
import { channelKey, checkKey, nftOfferKey, uriTokenKey } from '../keys';
import type { Ledger } from '../ledger';
import { LedgerNode } from '../node';
import { type Draft, keyOf } from '../signer';
import { transactionTypes } from './index';
import { add, type Balances, balancesIn, differenceOf, pass, send, told, validate } from './testing';

const { alice, bob, bank, mint, shop, suspect } = accounts;

const ledgers = new Map<string, Ledger>();
beforeAll(() => {
  const node = new LedgerNode();
  for (const key of ['MAINNET', 'XAHAU']) ledgers.set(key, node.ledger(key));
});

/** The same out of the metadata, as the wallet reads it. */
function changesIn(meta: Record<string, unknown>): Balances {
  const changes: Balances = new Map();
  for (const [address, records] of Object.entries(new Meta(meta).parseBalanceChanges())) {
    for (const { currency, value, action } of records) {
      add(changes, address, currency, action === 'DEC' ? `-${value}` : value);
    }
  }
  return changes;
}

/** Such as "+Check" for a new one. */
function entriesMade(ledger: Ledger, before: Map<string, string>): string[] {
  const after = new Map([...ledger.entries].map(([index, { LedgerEntryType }]) => [index, LedgerEntryType]));
  const made = [...after].filter(([index]) => !before.has(index)).map(([, type]) => `+${type}`);
  const gone = [...before].filter(([index]) => !after.has(index)).map(([, type]) => `-${type}`);
  return [...made, ...gone].sort();
}

interface Expected {
  /** What changed hands, the sender's fee apart. */
  moves?: string[];
  entries?: string[];
  /** Of the sender's account. */
  account?: object;
}

type Prepare = (ledger: Ledger) => [sender: KnownAccount, draft: Omit<Draft, 'TransactionType'>];

const dollars = (value: string) => ({ currency: 'USD', issuer: bank.address, value });
const soon = (ledger: Ledger) => ledger.last.closeTime + 2;
const [immediateOrCancelSale, partial, noRipple, transferable, sells] = [0x000a_0000, 0x0002_0000, 0x0002_0000, 8, 1];
const secret = {
  fulfillment: 'A0028000',
  condition: 'A0258020E3B0C44298FC1C149AFBF4C8996FB92427AE41E4649B934CA495991B7852B855810100',
};

function mintFor(ledger: Ledger, owner: KnownAccount, more = {}): string {
  const { meta } = validate(ledger, owner, {
    TransactionType: 'NFTokenMint',
    NFTokenTaxon: 1,
    Flags: transferable,
    ...more,
  });
  return String(meta.nftoken_id);
}

function mintURI(ledger: Ledger, owner: KnownAccount, URI: string): string {
  send(ledger, owner, { TransactionType: 'URITokenMint', URI });
  return uriTokenKey(owner.address, URI);
}

function openChannel(ledger: Ledger): string {
  const { publicKey: PublicKey } = keyOf(alice.seed).keypair;
  const draft = { Destination: bob.address, Amount: '9000000', SettleDelay: 60, PublicKey };
  return channelKey(
    alice.address,
    bob.address,
    send(ledger, alice, { TransactionType: 'PaymentChannelCreate', ...draft }),
  );
}

const cases: [type: string, what: string, prepare: Prepare, expected: Expected][] = [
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
    'of one asset with another',
    () => [alice, { Destination: bob.address, Amount: dollars('10'), SendMax: '25000000' }],
    { moves: ['alice -20.242425 XRP', 'bank +0.02 USD', 'bob +10 USD', 'maker +20.242425 XRP', 'maker -10.02 USD'] },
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
  ['AccountSet', '', () => [bob, { Domain: 'AB', SetFlag: 1 }], { account: { Domain: 'AB', Flags: 0x0002_0000 } }],
  ['AccountSet', 'back again', () => [bob, { Domain: '', ClearFlag: 1 }], { account: { Flags: 0 } }],
  ['OfferCreate', 'placed', () => [bob, { TakerGets: '1000000', TakerPays: dollars('100') }], { entries: ['+Offer'] }],
  [
    'OfferCreate',
    'filled at once',
    () => [bob, { TakerGets: '10000000', TakerPays: dollars('4.9'), Flags: immediateOrCancelSale }],
    { moves: ['bank +0.0099 USD', 'bob +4.95 USD', 'bob -10 XRP', 'maker +10 XRP', 'maker -4.9599 USD'] },
  ],
  [
    'OfferCancel',
    '',
    (ledger) => {
      const offer = { TransactionType: 'OfferCreate', TakerGets: '1000000', TakerPays: dollars('100') };
      return [bob, { OfferSequence: send(ledger, bob, offer) }];
    },
    { entries: ['-Offer'] },
  ],
  [
    'TicketCreate',
    '',
    () => [bob, { TicketCount: 2 }],
    { entries: ['+Ticket', '+Ticket'], account: { TicketCount: 2 } },
  ],
  [
    'Payment',
    'with a ticket',
    (ledger) => {
      send(ledger, shop, { TransactionType: 'TicketCreate', TicketCount: 1 });
      return [shop, { TicketSequence: ledger.nextSequence(shop.address) - 1, Destination: bob.address, Amount: '1' }];
    },
    { moves: ['bob +0.000001 XRP', 'shop -0.000001 XRP'], entries: ['-Ticket'] },
  ],
  ['SetRegularKey', '', () => [bob, { RegularKey: mint.address }], { account: { RegularKey: mint.address } }],
  [
    'SignerListSet',
    '',
    () => [bob, { SignerQuorum: 1, SignerEntries: [{ SignerEntry: { Account: alice.address, SignerWeight: 1 } }] }],
    { entries: ['+SignerList'] },
  ],
  ['CheckCreate', '', () => [alice, { Destination: bob.address, SendMax: dollars('5') }], { entries: ['+Check'] }],
  [
    'CheckCash',
    '',
    (ledger) => {
      const check = { TransactionType: 'CheckCreate', Destination: bob.address, SendMax: dollars('50.1') };
      return [bob, { CheckID: checkKey(alice.address, send(ledger, alice, check)), Amount: dollars('50') }];
    },
    { moves: ['alice -50.1 USD', 'bank +0.1 USD', 'bob +50 USD'], entries: ['-Check'] },
  ],
  [
    'CheckCancel',
    '',
    (ledger) => {
      const check = { TransactionType: 'CheckCreate', Destination: bob.address, SendMax: '5' };
      return [bob, { CheckID: checkKey(alice.address, send(ledger, alice, check)) }];
    },
    { entries: ['-Check'] },
  ],
  [
    'EscrowCreate',
    '',
    (ledger) => [alice, { Destination: bob.address, Amount: '3000000', FinishAfter: soon(ledger) }],
    { moves: ['alice -3 XRP'], entries: ['+Escrow'] },
  ],
  [
    'EscrowFinish',
    'with a secret',
    (ledger) => {
      const times = { FinishAfter: soon(ledger), Condition: secret.condition };
      const escrow = { TransactionType: 'EscrowCreate', Destination: bob.address, Amount: '3000000', ...times };
      const OfferSequence = send(ledger, alice, escrow);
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
      const times = { FinishAfter: soon(ledger), CancelAfter: soon(ledger) + 1 };
      const escrow = { TransactionType: 'EscrowCreate', Destination: bob.address, Amount: '3000000', ...times };
      const OfferSequence = send(ledger, alice, escrow);
      pass(ledger, 5);
      return [shop, { Owner: alice.address, OfferSequence }];
    },
    { moves: ['alice +3 XRP'], entries: ['-Escrow'] },
  ],
  [
    'AccountDelete',
    '',
    () => [suspect, { Destination: bob.address }],
    { moves: ['bob +999.79998 XRP', 'suspect -999.79998 XRP'], entries: ['-AccountRoot'] },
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
      const Signature = sign(BinaryCodec.encodeForSigningClaim({ channel: Channel, amount: '2000000' }), privateKey);
      return [bob, { Channel, Amount: '2000000', Balance: '2000000', PublicKey, Signature, Flags: 0x0002_0000 }];
    },
    { moves: ['alice +7 XRP', 'bob +2 XRP'], entries: ['-PayChannel'] },
  ],
  [
    'NFTokenMint',
    '',
    () => [shop, { NFTokenTaxon: 7, URI: 'AB' }],
    { entries: ['+NFTokenPage'], account: { MintedNFTokens: 1 } },
  ],
  ['NFTokenBurn', '', (ledger) => [mint, { NFTokenID: mintFor(ledger, mint) }], { entries: ['-NFTokenPage'] }],
  [
    'NFTokenCreateOffer',
    'to buy',
    (ledger) => [bob, { NFTokenID: mintFor(ledger, alice), Owner: alice.address, Amount: '1000000' }],
    { entries: ['+NFTokenOffer'] },
  ],
  [
    'NFTokenCancelOffer',
    '',
    (ledger) => {
      const offer = {
        TransactionType: 'NFTokenCreateOffer',
        NFTokenID: mintFor(ledger, alice),
        Amount: '1',
        Flags: sells,
      };
      return [alice, { NFTokenOffers: [nftOfferKey(alice.address, send(ledger, alice, offer))] }];
    },
    { entries: ['-NFTokenOffer'] },
  ],
  [
    'NFTokenAcceptOffer',
    'at second hand, with a fee for the issuer',
    (ledger) => {
      const NFTokenID = mintFor(ledger, mint, { TransferFee: 10_000 });
      const sale = { TransactionType: 'NFTokenCreateOffer', NFTokenID, Flags: sells };
      const first = nftOfferKey(mint.address, send(ledger, mint, { ...sale, Amount: '0' }));
      send(ledger, alice, { TransactionType: 'NFTokenAcceptOffer', NFTokenSellOffer: first });
      return [
        bob,
        { NFTokenSellOffer: nftOfferKey(alice.address, send(ledger, alice, { ...sale, Amount: '5000000' })) },
      ];
    },
    { moves: ['alice +4.5 XRP', 'bob -5 XRP', 'mint +0.5 XRP'], entries: ['-NFTokenOffer'] },
  ],
  ['URITokenMint', '', () => [shop, { URI: 'AB' }], { entries: ['+URIToken'], account: { OwnerCount: 3 } }],
  ['URITokenBurn', '', (ledger) => [shop, { URITokenID: mintURI(ledger, shop, 'CD') }], { entries: ['-URIToken'] }],
  ['URITokenCreateSellOffer', '', (ledger) => [shop, { URITokenID: mintURI(ledger, shop, '01'), Amount: '5' }], {}],
  ['URITokenCancelSellOffer', '', (ledger) => [shop, { URITokenID: mintURI(ledger, shop, '02') }], {}],
  [
    'URITokenBuy',
    '',
    (ledger) => {
      const URITokenID = mintURI(ledger, shop, '03');
      send(ledger, shop, { TransactionType: 'URITokenCreateSellOffer', URITokenID, Amount: '4000000' });
      return [bob, { URITokenID, Amount: '4000000' }];
    },
    { moves: ['bob -4 XRP', 'shop +4 XRP'] },
  ],
  ['Invoke', '', () => [alice, { Blob: 'AB' }], {}],
];

test.each(cases)('%s %s', (TransactionType, _, prepare, { moves = [], entries = [], account = {} }) => {
  const ledger = ledgers.get(transactionTypes[TransactionType]?.asset === 'XAH' ? 'XAHAU' : 'MAINNET') as Ledger;
  const [sender, draft] = prepare(ledger);
  const before = balancesIn(ledger);
  const entriesBefore = new Map([...ledger.entries].map(([index, { LedgerEntryType }]) => [index, LedgerEntryType]));

  const { tx, meta } = validate(ledger, sender, { TransactionType, ...draft });
  const changes = differenceOf(before, balancesIn(ledger));
  expect(told(changesIn(meta))).toEqual(told(changes));
  add(changes, sender.address, 'XRP', new BigNumber(tx.Fee).shiftedBy(-6));
  expect(told(changes)).toEqual(moves.sort());
  expect(entriesMade(ledger, entriesBefore)).toEqual(entries);
  const owner = [...ledger.entries.values()].find(
    (entry) => entry.LedgerEntryType === 'AccountRoot' && entry.Account === sender.address,
  );
  if (owner) expect(owner).toMatchObject(account);
});

test('every type has its case', () => {
  expect(new Set(cases.map(([type]) => type))).toEqual(new Set(Object.keys(transactionTypes)));
});
