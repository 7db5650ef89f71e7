/*
 * Changes the built-in definitions and checks what `withKnownCodes` leaves of them. The helpers
 * produce altered copies of fields and transaction types, and `namesIn` reduces each result to a
 * list of names. That list is compared with `usual`, the names left of the unchanged definitions,
 * so a test sees both what got in and what was dropped. The last table covers changes to what
 * payments need, where an error is expected instead of a shorter list.
 */
import { expect, test } from 'vitest';
import { withKnownCodes } from './common-codes';
import { builtInDefinitions, type DefinitionsDocument } from './index';

type Field = DefinitionsDocument['FIELDS'][number];

const { FIELDS, TRANSACTION_TYPES, TYPES } = builtInDefinitions;
/**
 * The cast hides that `find` may return nothing. A name that the built-in definitions lack would
 * fail where its information is read.
 */
const fieldOf = (wanted: string) => FIELDS.find(([name]) => name === wanted) as Field;
const amount = fieldOf('Amount');
const minter = fieldOf('NFTokenMinter');
const { AMMDeposit, ...withoutDeposit } = TRANSACTION_TYPES;
const { XChainModifyBridge, ...withoutBridge } = TRANSACTION_TYPES;
/**
 * Merges the changes into the information of one field. The order and the other fields stay, and
 * the built-in list itself isn't touched.
 */
const withField = (name: string, changes: object) =>
  FIELDS.map((field): Field => (field[0] === name ? [name, { ...field[1], ...changes }] : field));

const namesIn = (changes: Partial<DefinitionsDocument>): string[] => {
  // The spread replaces whole tables, so a case that changes one code has to bring the rest of
  // that table along.
  const known = withKnownCodes({ ...builtInDefinitions, ...changes });
  return [...known.FIELDS.map(([name]) => name), ...Object.keys(known.TRANSACTION_TYPES)];
};
/**
 * The built-in definitions take the same way through `withKnownCodes`, because it also leaves out
 * fields that aren't serialized. Compared with the raw list, those would look like losses.
 */
const usual = namesIn({});

test('networks may add what they like', () => {
  const own: Field = ['HookCallbackFee', { ...amount[1], nth: 20 }];
  // HookOn gets the type and number that `fieldsWithHooks` has for it, so it is accepted as a
  // known row. HookCallbackFee is accepted for the other reason: neither its name nor its bytes
  // are taken.
  const FIELDS = [...withField('HookOn', { nth: 20, type: 'Hash256' }), own];
  const added = namesIn({ FIELDS, TRANSACTION_TYPES: { ...TRANSACTION_TYPES, Invoke: 99, Greeting: 200 } });
  expect(added.filter((name) => !usual.includes(name))).toEqual(['HookCallbackFee', 'Invoke', 'Greeting']);
  expect(usual.filter((name) => !added.includes(name))).toEqual([]);
});

test('networks may lack what came later, and number results and entries as they like', () => {
  const later = ['AMMID', 'Asset', 'MPTokenIssuanceID', 'OracleDocumentID', 'XChainBridge'];
  const { AMMCreate, OracleSet, ...older } = TRANSACTION_TYPES;
  const FIELDS = builtInDefinitions.FIELDS.filter(([name]) => !later.includes(name));
  const others = { TRANSACTION_RESULTS: { tesSUCCESS: 0, temMALFORMED: -300 }, LEDGER_ENTRY_TYPES: { Hook: 73 } };
  // This call is part of the check: it would throw if one of the names removed above were
  // necessary for a payment.
  const known = withKnownCodes({ ...builtInDefinitions, ...others, FIELDS, TRANSACTION_TYPES: older });
  expect(known).toMatchObject({ ...others, TRANSACTION_TYPES: older });
});

// Each row has the usual names that must disappear, then the changes that cause it. Swapping
// EscrowCreate and AccountSet removes both, since each name comes with bytes that belong to the
// other. Where no name is listed, only the addition must go. Greeting with 65,536 becomes the two
// bytes 0 and 0, which are those of Payment. Tip with `nth` 1.5 gets the header 6 * 16 + 1 = 97,
// the same as Amount, and so does the type code 6 - 256, because a byte keeps only the remainder
// of 256.
test.each<[string, Partial<DefinitionsDocument>]>([
  ['EscrowCreate AccountSet', { TRANSACTION_TYPES: { ...TRANSACTION_TYPES, EscrowCreate: 3, AccountSet: 1 } }],
  ['AccountDelete', { TRANSACTION_TYPES: { ...TRANSACTION_TYPES, Invoke: 21, AccountDelete: 121 } }],
  [
    'NFTokenAcceptOffer NFTokenCreateOffer',
    { TRANSACTION_TYPES: { ...TRANSACTION_TYPES, NFTokenAcceptOffer: 27, NFTokenCreateOffer: 29 } },
  ],
  // A network may lack this type, but its code stays.
  ['AMMDeposit', { TRANSACTION_TYPES: { ...withoutDeposit, Greeting: 36 } }],
  // This code has one name on the XRP Ledger, and another one on networks with hooks.
  ['XChainModifyBridge', { TRANSACTION_TYPES: { ...withoutBridge, DIDSet: 49, Greeting: 47 } }],
  // Only some networks have these types, and always with these codes.
  ['', { TRANSACTION_TYPES: { ...TRANSACTION_TYPES, URITokenBuy: 48, URITokenCreateSellOffer: 47 } }],
  ['NFTokenMinter', { FIELDS: [...withField('NFTokenMinter', { nth: 99 }), ['Delegate', minter[1]]] }],
  ['Condition', { FIELDS: withField('Condition', { isSigningField: false }) }],
  ['', { FIELDS: [['Tip', amount[1]], ...FIELDS] }],
  ['', { FIELDS: [...FIELDS, ['Greeting', { ...amount[1], type: 'Blob', nth: 99 }]] }],
  // These other numbers become the same bytes.
  ['', { TRANSACTION_TYPES: { ...TRANSACTION_TYPES, Greeting: 65_536 } }],
  ['', { FIELDS: [...FIELDS, ['Tip', { ...amount[1], nth: 1.5 }]] }],
  ['', { FIELDS: [...FIELDS, ['Tip', { ...amount[1], type: 'Gift' }]], TYPES: { ...TYPES, Gift: 6 - 256 } }],
])('if a network names codes otherwise, only these can\'t be signed: "%s"', (missing, changes) => {
  const names = namesIn(changes);
  // Catches additions that got through. Invoke with the code 21 would show up here and not below,
  // because it isn't among the usual names.
  expect(names.filter((name) => !usual.includes(name))).toEqual([]);
  expect(usual.filter((name) => !names.includes(name)).sort()).toEqual(missing.split(' ').filter(Boolean).sort());
});

// Each change damages something on the list of necessary names, and the error must contain the
// first one that is lacking. Swapping the type codes of Amount and AccountID changes the headers
// of many fields, but Account comes before Amount on that list, so it is the one reported.
test.each<[string, Partial<DefinitionsDocument>]>([
  ['Amount', { FIELDS: withField('Amount', { nth: 8 }) }],
  ['DestinationTag', { FIELDS: withField('DestinationTag', { isSerialized: false }) }],
  ['SendMax', { FIELDS: withField('SendMax', { isSigningField: false }) }],
  ['DeliverMin', { FIELDS: FIELDS.filter(([name]) => name !== 'DeliverMin') }],
  ['Account', { TYPES: { ...TYPES, Amount: 8, AccountID: 6 } }],
  ['Payment', { TRANSACTION_TYPES: { ...TRANSACTION_TYPES, Payment: 21, AccountDelete: 0 } }],
])('refuses definitions without the usual %s, because payments need it', (name, changes) => {
  expect(() => namesIn(changes)).toThrow(name);
});
