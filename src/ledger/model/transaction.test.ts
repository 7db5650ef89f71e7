import { afterEach, expect, test, vi } from 'vitest';
import { connectApp } from '#/ledger/network/testing';
import { ExplainerFactory, LedgerObjectFactory, TransactionFactory, ValidationFactory } from './factory';
import type { Json } from './fields';
import { EscrowFinish } from './transactions/escrows';
import { NFTokenModify } from './transactions/nftokens';
import { Payment } from './transactions/payment';

const [alice, bob] = ['rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh', 'rf4VZ6LYKnPY1uaEiZF8qzD8vrW91vvjbb'];

afterEach(() => {
  vi.useRealTimers();
});

test('a field shows what people know, and the JSON keeps what the ledger knows', () => {
  const json: Json = { Amount: '1000000' };
  const payment = new Payment(json);
  expect(payment.Amount).toEqual({ currency: 'XRP', value: '1' });
  payment.Fee = { currency: 'XRP', value: '0.000012' };
  payment.Flags = { tfPartialPayment: true };
  payment.Memos = [];
  expect(json).toEqual({ TransactionType: 'Payment', Amount: '1000000', Fee: '12', Flags: 131072, Memos: [] });
  expect([payment.Memos, payment.Sequence, payment.hash]).toEqual([undefined, undefined, undefined]);

  expect(() => {
    payment.Destination = 'rNobody';
  }).toThrow('provided value rNobody is not a valid accountID');
  expect(payment.Destination).toBeUndefined();
});

const reply = { Account: alice, hash: 'AB', date: 0, ledger_index: 7, validated: true };

test.each<[string, Json, Json]>([
  ['Payment', reply, { TransactionType: 'Payment', Account: alice, hash: 'AB' }],
  ['FromTheFuture', reply, { TransactionType: 'FromTheFuture', ...reply }],
  // It names the escrow's own transaction. The ledger would compare it with the sender's last one.
  [
    'EscrowCancel',
    { Owner: bob, OfferSequence: 5, AccountTxnID: 'AB' },
    { TransactionType: 'EscrowCancel', Owner: bob, OfferSequence: 5 },
  ],
  // It isn't a type of the ledger.
  ['SignIn', { Account: alice, Other: 1 }, { TransactionType: 'SignIn', Account: alice, Other: 1 }],
])('of a transaction of type %s is signed what belongs to it', (TransactionType, json, signed) =>
  expect(TransactionFactory.getTransaction({ TransactionType, ...json }).JsonForSigning).toEqual(signed),
);

test('the ledger refuses an owner who is the sender', () => {
  const modify = (Owner: string) => new NFTokenModify({ Account: alice, Owner });
  expect(modify(alice).JsonForSigning).not.toHaveProperty('Owner');
  expect(modify(alice).JsonRaw).toHaveProperty('Owner');
  expect(modify(bob).JsonForSigning).toHaveProperty('Owner');
});

test('a claim on a payment channel is signed without a type', () => {
  const json = { Channel: 'AB', Amount: '1000000', TransactionType: 'Payment', Other: 1 };
  const claim = TransactionFactory.getPseudoTransaction(json, 'PaymentChannelAuthorize');
  expect(claim.JsonForSigning).toEqual({ Channel: 'AB', Amount: '1000000' });
  expect(claim).toMatchObject({ InstanceType: 'PseudoTransaction', Type: 'PaymentChannelAuthorize' });
  expect(ExplainerFactory.fromInstance(claim, { address: alice }).getEventsLabel()).toBe('Payment Channel Authorize');
});

test('a type that the app has never heard of is shown as it is', async () => {
  const tx = { TransactionType: 'FromTheFuture', Account: alice, SourceTag: 0 };
  const unknown = TransactionFactory.fromLedger({ tx, meta: { TransactionResult: 'tecNEW' } });
  expect(unknown).toMatchObject({ Type: '__fallback_transactions', InstanceType: 'FallbackTransaction' });
  expect(unknown.TransactionResult).toEqual({ success: false, code: 'tecNEW' });
  const explainer = ExplainerFactory.fromInstance(unknown, { address: bob });
  expect(explainer.getEventsLabel()).toBe('FromTheFuture');
  expect(explainer.generateDescription()).toBe('This is an FromTheFuture transaction');
  expect(explainer.getParticipants()).toEqual({ start: { address: alice, tag: 0 } });
  expect(explainer.getMonetaryDetails()).toEqual({ mutate: { DEC: [], INC: [] } });
  // Neither does the name of a member that all objects have.
  expect(TransactionFactory.getTransaction({ TransactionType: 'constructor' }).Type).toBe('__fallback_transactions');
});

test('incomplete records make no objects', () => {
  expect(() => TransactionFactory.getTransaction({})).toThrow('getTransaction required TransactionType to be set');
  expect(() => TransactionFactory.fromLedger({ tx: {} })).toThrow('not a valid Ledger transaction type!');
  expect(LedgerObjectFactory.fromLedger({ LedgerEntryType: 'RippleState' })).toBeUndefined();
  expect(LedgerObjectFactory.fromLedger(undefined)).toBeUndefined();
});

test('an accepted copy is of the same type and no longer follows its draft', async () => {
  await connectApp();
  const draft = TransactionFactory.getTransaction({
    TransactionType: 'Payment',
    Memos: [{ Memo: { MemoData: '61' } }],
  });
  const accepted = draft.acceptedCopy();
  draft.Memos = [];
  expect(accepted).toBeInstanceOf(Payment);
  expect(accepted.Memos).toEqual([{ MemoData: 'a' }]);
});

test('names the Kiplet that made a transaction', () => {
  const memo = (type: string, data: string) => ({
    Memo: { MemoType: Buffer.from(type).toString('hex'), MemoData: Buffer.from(data).toString('hex') },
  });
  const Memos = [memo('other', 'a.b'), memo('kelvo/kiplet', 'not one'), memo('vorn/kiplet', 'maker.name')];
  expect(new Payment({ Memos }).getKipletIdentifier()).toBe('maker.name');
  expect(new Payment({ Memos: Memos.slice(0, 2) }).getKipletIdentifier()).toBeUndefined();
});

test('an escrow is told from what its end left in the metadata', () => {
  const FinalFields = { Account: bob, Destination: alice, DestinationTag: 0, Amount: '5000000' };
  const meta = { AffectedNodes: [{ DeletedNode: { LedgerEntryType: 'Escrow', FinalFields } }] };
  const finish = new EscrowFinish({ Account: alice, Owner: bob });
  // Whoever has looked before the end sees it all the same.
  expect(finish.Escrow.Amount).toBeUndefined();
  finish._meta = meta;
  const explainer = ExplainerFactory.fromInstance(finish, { address: alice });
  expect(explainer.generateDescription().split('\n')).toEqual([
    `Completion was triggered by ${alice}\r`,
    `The escrowed amount of 5 XRP was delivered to ${alice}`,
    'The escrow has a destination tag: 0',
    `The escrow was created by ${bob}`,
  ]);
  expect(explainer.getParticipants()).toEqual({ start: { address: bob }, end: { address: alice, tag: 0 } });
  expect(FinalFields).not.toHaveProperty('TransactionType');

  // A failure leaves nothing: what can't be told is left out.
  const failed = ExplainerFactory.fromInstance(new EscrowFinish({ Account: alice, Owner: bob }), { address: alice });
  expect(failed.generateDescription()).toBe(`The escrow was created by ${bob}`);
  expect(failed.getMonetaryDetails().factor).toEqual([]);
});

test('nothing speaks against most types', async () => {
  const item = new NFTokenModify({});
  await expect(ValidationFactory.fromTransaction(item)(item, undefined as never)).resolves.toBeUndefined();
});
