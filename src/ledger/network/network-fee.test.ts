/*
 * Checks the way from a node's reply to the three fee levels, and what becomes of a fee that
 * people have already seen. levelsOf sends a transaction through feeOfType and hands the result to
 * NormalizeFeeDataSet, so the first two tables cover both together. The third table holds a seen
 * fee against a new offer, and the last one encodes a transaction and decodes it again.
 */
import { expect, test } from 'vitest';
import { BinaryCodec } from '#/ledger/codec';
import { type FeeType, feeOfType, NormalizeFeeDataSet, PrepareTxForHookFee, renewLevel } from './network-fee';

const { DEFAULT_DEFINITIONS } = BinaryCodec;
const levelsOf = (reply: object, transaction?: object) => {
  // The last argument is the ledger's own base fee. If a node asks 58 including hooks, only 10 of
  // them count as the usual fee, so the levels start from the minimum of 12, and 46 drops remain
  // for the hooks.
  const { availableFees, feeHooks } = NormalizeFeeDataSet(reply, feeOfType(transaction, 10, 200_000), 10);
  return [...availableFees.map(({ value }) => Number(value)), feeHooks];
};
/** The node's answer when transactions that pay less than this have to wait. */
const full = (open_ledger_fee: number) => ({
  drops: { base_fee: '10', minimum_fee: '10', open_ledger_fee: String(open_ledger_fee) },
});

// Missing or unreadable values fall back to the minimum of 12 drops. For 15, the rounding step is
// 5: MEDIUM is about 17.8 and becomes 20, HIGH is about 26.8 and becomes 30.
test.each<[string, object, number[]]>([
  ['nothing', {}, [12, 15, 25]],
  ['10', { drops: { base_fee: '10' } }, [12, 15, 25]],
  ['nonsense', { drops: { base_fee: 'low' }, fee_hooks_feeunits: null }, [12, 15, 25]],
  ['15', { drops: { base_fee: 15 } }, [15, 20, 30]],
  ['100', { drops: { base_fee: 100 } }, [100, 150, 200]],
  ['5000', { drops: { base_fee: '5000' } }, [5000, 6000, 9000]],
  ['123456', { drops: { base_fee: '123456' } }, [123_456, 150_000, 200_000]],
])('calculates the levels for a base fee of %s', (_, reply, expected) =>
  expect(levelsOf(reply)).toEqual([...expected, 0]),
);

// Surcharges are added after the rounding, so levels based on 12 stay 3 and 13 drops apart from
// LOW. The batch costs 5 units of 12 drops, two fixed and three for signatures, plus 12 for the
// payment and 200,000 for AMMCreate: 200,072. The 39 bytes cost 33 + 2 units, so 420. A fee for a
// full ledger lifts only HIGH, and only if HIGH is lower.
test.each<[string, object, object, number[]]>([
  ['hooks', { fee_hooks_feeunits: 58 }, {}, [58, 61, 71, 46]],
  ['hooks that the base fee holds already', { drops: { base_fee: 58 }, fee_hooks_feeunits: 58 }, {}, [58, 61, 71, 46]],
  ['its place in a crowd', { drops: { base_fee: '10', minimum_fee: '100' } }, {}, [100, 150, 200, 0]],
  ['its place in a full ledger', full(5339), {}, [12, 15, 5339, 0]],
  ['a cheap place in a full ledger', full(14), {}, [12, 15, 25, 0]],
  [
    'its place in a crowd whose ledger is full',
    { drops: { ...full(5339).drops, minimum_fee: '100' } },
    {},
    [100, 150, 5339, 0],
  ],
  [
    'hooks that all fees of the node hold already',
    { drops: { base_fee: 58, open_ledger_fee: 58 }, fee_hooks_feeunits: 58 },
    {},
    [58, 61, 71, 46],
  ],
  ['no hooks', { fee_hooks_feeunits: '8' }, {}, [12, 15, 25, 0]],
  ['the end of an account', {}, { TransactionType: 'AccountDelete' }, [200_000, 200_003, 200_013, 0]],
  ['a new vault', {}, { TransactionType: 'VaultCreate' }, [200_000, 200_003, 200_013, 0]],
  ['a repair', {}, { TransactionType: 'LedgerStateFix' }, [200_000, 200_003, 200_013, 0]],
  [
    'two inside, signed by two others, one of whom has two keys',
    {},
    {
      TransactionType: 'Batch',
      RawTransactions: ['Payment', 'AMMCreate'].map((TransactionType) => ({ RawTransaction: { TransactionType } })),
      BatchSigners: [{ BatchSigner: { SigningPubKey: 'ED' } }, { BatchSigner: { Signers: [{}, {}] } }],
    },
    [200_072, 200_075, 200_085, 0],
  ],
  [
    'both, which the node counts together',
    { fee_hooks_feeunits: 200_046 },
    { TransactionType: 'AccountDelete' },
    [200_046, 200_049, 200_059, 46],
  ],
  [
    'a fulfilment of 39 bytes',
    {},
    { TransactionType: 'EscrowFinish', Fulfillment: 'A0'.repeat(39) },
    [420, 423, 433, 0],
  ],
  [
    'a fulfilment in a crowd',
    { drops: { base_fee: '10', minimum_fee: '100' } },
    { TransactionType: 'EscrowFinish', Fulfillment: 'A0'.repeat(39) },
    [4200, 4250, 4300, 0],
  ],
])('each level includes %s', (_, reply, transaction, expected) =>
  expect(levelsOf(reply, transaction)).toEqual(expected),
);

// A seen fee stays if it reaches at least the cheapest level of the new offer: 15 for MEDIUM is
// enough when the levels start at 13. Against 100 it isn't, and becomes 150, the new MEDIUM.
test.each<[FeeType, shown: string, asked: number, signed: string]>([
  ['LOW', '100', 98, '100'],
  ['LOW', '100', 100, '100'],
  ['LOW', '12', 13, '13'],
  ['MEDIUM', '15', 13, '15'],
  ['MEDIUM', '15', 100, '150'],
])(
  'when people have seen the %s fee of %s drops, and the ledger now wants %i, the transaction pays %s',
  (type, value, asked, signed) => {
    const offer = NormalizeFeeDataSet({ drops: { base_fee: asked } });
    expect(renewLevel({ type, value }, offer)).toEqual({ type, value: signed });
  },
);

test.each<[string, object, number, object]>([
  ['lacks everything', { TransactionType: 'Payment' }, 0, { Amount: '0', Sequence: 0, Fee: '0' }],
  ['is for a network that wants its id', { TransactionType: 'AccountSet' }, 21_337, { NetworkID: 21_337 }],
  [
    'has its own values',
    { TransactionType: 'AccountSet', Sequence: 7, NetworkID: 5000 },
    21_337,
    { Sequence: 7, NetworkID: 5000 },
  ],
])('encodes a transaction that %s, so that a node can calculate its price', (_, given, networkId, expected) => {
  const transaction = { ...given, Account: 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh' };
  // The caller's object must not get the fee of 0 or the other values that are filled in for the
  // estimate.
  const before = structuredClone(transaction);
  const blob = PrepareTxForHookFee(transaction, DEFAULT_DEFINITIONS, networkId);
  // toMatchObject ignores further fields, such as the signature that the encoding adds.
  expect(BinaryCodec.decode(blob)).toMatchObject(expected);
  expect(transaction).toEqual(before);
});
