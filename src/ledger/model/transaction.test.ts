/*
 * Checks that transaction objects translate between the ledger's JSON and the values people read,
 * and that only the right members are signed. The objects come from a constructor or from a
 * factory that picks the class by type name, and the tests then read their fields, their signing
 * JSON or the text of an explainer. A constructor keeps the JSON it gets instead of copying it, so
 * a test can watch its own object change. Only the test of the accepted copy connects the app
 * first.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { connectApp } from '#/ledger/network/testing';
import { ExplainerFactory, LedgerObjectFactory, TransactionFactory, ValidationFactory } from './factory';
import type { Json } from './fields';
import { EscrowFinish } from './transactions/escrows';
import { NFTokenModify } from './transactions/nftokens';
import { Payment } from './transactions/payment';
import type { PseudoTransactionTypes } from './types';

const [alice, bob] = ['rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh', 'rf4VZ6LYKnPY1uaEiZF8qzD8vrW91vvjbb'];

afterEach(() => {
  // Fake timers that are still on after one test would otherwise stop the clock for the next.
  vi.useRealTimers();
});

test("fields have the form for people, and the JSON keeps the ledger's form", () => {
  // The payment writes into this very object, which is why the later comparison also finds a
  // `TransactionType` that nobody set here.
  const json: Json = { Amount: '1000000' };
  const payment = new Payment(json);
  expect(payment.Amount).toEqual({ currency: 'XRP', value: '1' });
  // Fees are stored in drops, a millionth of an XRP, so 0.000012 becomes "12".
  payment.Fee = { currency: 'XRP', value: '0.000012' };
  payment.Flags = { tfPartialPayment: true };
  payment.Memos = [];
  expect(json).toEqual({ TransactionType: 'Payment', Amount: '1000000', Fee: '12', Flags: 131072, Memos: [] });
  // An empty list stays in the JSON but reads as `undefined`, just like a member that was never
  // there.
  expect([payment.Memos, payment.Sequence, payment.hash]).toEqual([undefined, undefined, undefined]);

  expect(() => {
    payment.Destination = 'rNobody';
  }).toThrow('provided value rNobody is not a valid accountID');
  expect(payment.Destination).toBeUndefined();
});

/**
 * Of these members, `hash` is a common field and survives the selection for signing. `date`,
 * `ledger_index` and `validated` are in no field table of a payment, so they are dropped. An
 * unknown type has no table to select by and keeps them all.
 */
const reply = { Account: alice, hash: 'AB', date: 0, ledger_index: 7, validated: true };

test.each<[string, Json, Json]>([
  ['Payment', reply, { TransactionType: 'Payment', Account: alice, hash: 'AB' }],
  ['FromTheFuture', reply, { TransactionType: 'FromTheFuture', ...reply }],
  // `AccountTxnID` names the transaction that made the escrow. The ledger would compare it with the sender's last
  // transaction.
  [
    'EscrowCancel',
    { Owner: bob, OfferSequence: 5, AccountTxnID: 'AB' },
    { TransactionType: 'EscrowCancel', Owner: bob, OfferSequence: 5 },
  ],
  // This isn't a type of the ledger.
  ['SignIn', { Account: alice, Other: 1 }, { TransactionType: 'SignIn', Account: alice, Other: 1 }],
])('signs only the members that belong to the type %s', (TransactionType, json, signed) =>
  expect(TransactionFactory.getTransaction({ TransactionType, ...json }).JsonForSigning).toEqual(signed),
);

test('leaves out the owner of an NFT if that is the sender', () => {
  const modify = (Owner: string) => new NFTokenModify({ Account: alice, Owner });
  expect(modify(alice).JsonForSigning).not.toHaveProperty('Owner');
  // `JsonRaw` still has the owner, so the selection for signing leaves it out, not the
  // constructor.
  expect(modify(alice).JsonRaw).toHaveProperty('Owner');
  expect(modify(bob).JsonForSigning).toHaveProperty('Owner');
});

test('signs a claim on a payment channel without a type', () => {
  // The type in the JSON contradicts the requested one on purpose: the second argument of the
  // factory decides. `TransactionType` is a common field, so it has to be removed separately after
  // the selection, while `Other` fails the selection itself.
  const json = { Channel: 'AB', Amount: '1000000', TransactionType: 'Payment', Other: 1 };
  const claim = TransactionFactory.getPseudoTransaction(json, 'PaymentChannelAuthorize');
  expect(claim.JsonForSigning).toEqual({ Channel: 'AB', Amount: '1000000' });
  expect(claim).toMatchObject({ InstanceType: 'PseudoTransaction', Type: 'PaymentChannelAuthorize' });
  expect(ExplainerFactory.fromInstance(claim, { address: alice }).getEventsLabel()).toBe('Payment Channel Authorize');
});

test('shows a transaction of an unknown type with all its members', async () => {
  // Zero is a real tag. A check for truthiness would lose it, and the participants below must
  // still show it.
  const tx = { TransactionType: 'FromTheFuture', Account: alice, SourceTag: 0 };
  const unknown = TransactionFactory.fromLedger({ tx, meta: { TransactionResult: 'tecNEW' } });
  expect(unknown).toMatchObject({ Type: '__fallback_transactions', InstanceType: 'FallbackTransaction' });
  expect(unknown.TransactionResult).toEqual({ success: false, code: 'tecNEW' });
  const explainer = ExplainerFactory.fromInstance(unknown, { address: bob });
  expect(explainer.getEventsLabel()).toBe('FromTheFuture');
  expect(explainer.generateDescription()).toBe('This is an FromTheFuture transaction');
  expect(explainer.getParticipants()).toEqual({ start: { address: alice, tag: 0 } });
  expect(explainer.getMonetaryDetails()).toEqual({ mutate: { DEC: [], INC: [] } });
  // This is the name of a member that all objects have, but no type.
  expect(TransactionFactory.getTransaction({ TransactionType: 'constructor' }).Type).toBe('__fallback_transactions');
  const request = TransactionFactory.getPseudoTransaction({}, 'FromTheFuture' as PseudoTransactionTypes);
  expect(request.Type).toBe('__fallback_transactions');
});

test('refuses incomplete data', () => {
  expect(() => TransactionFactory.getTransaction({})).toThrow('getTransaction required TransactionType to be set');
  expect(() => TransactionFactory.fromLedger({ tx: {} })).toThrow('not a valid Ledger transaction type!');
  // Unlike the transaction factory, this one answers with `undefined` instead of throwing, so
  // callers have to check the result.
  expect(LedgerObjectFactory.fromLedger({ LedgerEntryType: 'RippleState' })).toBeUndefined();
  expect(LedgerObjectFactory.fromLedger(undefined)).toBeUndefined();
});

test("an accepted copy has the same type and doesn't follow later changes", async () => {
  // `acceptedCopy` remembers the present network, so the app must be connected before it is
  // called.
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

test('finds the Kiplet that has made a transaction', () => {
  const memo = (type: string, data: string) => ({
    Memo: { MemoType: Buffer.from(type).toString('hex'), MemoData: Buffer.from(data).toString('hex') },
  });
  // Each of the first two memos meets one condition only: the first has a fitting name under a
  // foreign type, the second a known type with unfit data. The search must pass over both and not
  // stop at the first known type.
  const Memos = [memo('other', 'a.b'), memo('kelvo/kiplet', 'not one'), memo('vorn/kiplet', 'maker.name')];
  expect(new Payment({ Memos }).getKipletIdentifier()).toBe('maker.name');
  expect(new Payment({ Memos: Memos.slice(0, 2) }).getKipletIdentifier()).toBeUndefined();
});

test('finds the data of an escrow in the metadata of its end', () => {
  const FinalFields = { Account: bob, Destination: alice, DestinationTag: 0, Amount: '5000000' };
  const meta = { AffectedNodes: [{ DeletedNode: { LedgerEntryType: 'Escrow', FinalFields } }] };
  const finish = new EscrowFinish({ Account: alice, Owner: bob });
  // Reading the member before the transaction has a result must not change what it returns later.
  expect(finish.Escrow.Amount).toBeUndefined();
  // Parsed metadata is kept until `_meta` is a different object. Assigning a new one, as here,
  // leads to a new reading; changing the old one in place would go unnoticed.
  finish._meta = meta;
  const explainer = ExplainerFactory.fromInstance(finish, { address: alice });
  // The text is split at the line feed alone, so the carriage return stays at the end of the first
  // line.
  expect(explainer.generateDescription().split('\n')).toEqual([
    `Completion was triggered by ${alice}\r`,
    `The escrowed amount of 5 XRP was delivered to ${alice}`,
    'The escrow has a destination tag: 0',
    `The escrow was created by ${bob}`,
  ]);
  expect(explainer.getParticipants()).toEqual({ start: { address: bob }, end: { address: alice, tag: 0 } });
  // Classes made by `transaction` write their type into the JSON they receive. The escrow's fields
  // belong to the metadata and must not pick up such a member.
  expect(FinalFields).not.toHaveProperty('TransactionType');

  // After a failure there is no information about the escrow, so it isn't mentioned.
  const failed = ExplainerFactory.fromInstance(new EscrowFinish({ Account: alice, Owner: bob }), { address: alice });
  // The creator is still known without metadata, because it comes from `Owner` in the transaction
  // itself.
  expect(failed.generateDescription()).toBe(`The escrow was created by ${bob}`);
  expect(failed.getMonetaryDetails().factor).toEqual([]);
});

test('most types have no checks', async () => {
  const item = new NFTokenModify({});
  // The second argument is missing on purpose: a check that read a member of it would fail here.
  await expect(ValidationFactory.fromTransaction(item)(item, undefined as never)).resolves.toBeUndefined();
});
