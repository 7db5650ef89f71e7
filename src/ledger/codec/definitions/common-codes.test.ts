import { expect, test } from 'vitest';
import { checkCommonCodes } from './common-codes';
import { builtInDefinitions, type DefinitionsDocument } from './index';

type Field = DefinitionsDocument['FIELDS'][number];

const { FIELDS, TRANSACTION_TYPES, TYPES } = builtInDefinitions;
const fieldOf = (wanted: string) => FIELDS.find(([name]) => name === wanted) as Field;
const amount = fieldOf('Amount');
const minter = fieldOf('NFTokenMinter');
const { AMMDeposit: _, ...withoutDeposit } = TRANSACTION_TYPES;
const withField = (name: string, changes: object) =>
  FIELDS.map((field): Field => (field[0] === name ? [name, { ...field[1], ...changes }] : field));

test('networks may add what they like', () => {
  const own: Field = ['HookCallbackFee', { ...amount[1], nth: 20 }];
  const document = { ...builtInDefinitions, FIELDS: [...withField('HookOn', { nth: 20, type: 'Hash256' }), own] };
  expect(() =>
    checkCommonCodes({ ...document, TRANSACTION_TYPES: { ...TRANSACTION_TYPES, Invoke: 99 } }),
  ).not.toThrow();
});

test('networks may lack what came later, and number results and entries as they like', () => {
  const later = ['AMMID', 'Asset', 'MPTokenIssuanceID', 'OracleDocumentID', 'XChainBridge'];
  const { AMMCreate, OracleSet, ...older } = TRANSACTION_TYPES;
  const FIELDS = builtInDefinitions.FIELDS.filter(([name]) => !later.includes(name));
  const others = { TRANSACTION_RESULTS: { tesSUCCESS: 0, temMALFORMED: -300 }, LEDGER_ENTRY_TYPES: { Hook: 73 } };
  expect(() => checkCommonCodes({ ...builtInDefinitions, ...others, FIELDS, TRANSACTION_TYPES: older })).not.toThrow();
});

test.each<[string, Partial<DefinitionsDocument>]>([
  ['Amount', { FIELDS: withField('Amount', { nth: 8 }) }],
  ['DestinationTag', { FIELDS: withField('DestinationTag', { isSerialized: false }) }],
  ['SendMax', { FIELDS: withField('SendMax', { isSigningField: false }) }],
  ['DeliverMin', { FIELDS: FIELDS.filter(([name]) => name !== 'DeliverMin') }],
  ['Amount', { FIELDS: [['Tip', amount[1]], ...FIELDS] }],
  ['AccountSet', { TRANSACTION_TYPES: { ...TRANSACTION_TYPES, Payment: 3, AccountSet: 0 } }],
  ['Payment', { TRANSACTION_TYPES: { ...TRANSACTION_TYPES, Greeting: 0 } }],
  ['AccountDelete', { TRANSACTION_TYPES: { ...TRANSACTION_TYPES, Invoke: 21, AccountDelete: 121 } }],
  [
    'NFTokenAcceptOffer',
    { TRANSACTION_TYPES: { ...TRANSACTION_TYPES, NFTokenAcceptOffer: 27, NFTokenCreateOffer: 29 } },
  ],
  // A network may lack this type, but its code stays.
  ['AMMDeposit', { TRANSACTION_TYPES: { ...withoutDeposit, Greeting: 36 } }],
  // Only some networks have these types, and always with these codes.
  ['URITokenBuy', { TRANSACTION_TYPES: { ...TRANSACTION_TYPES, URITokenBuy: 48, URITokenCreateSellOffer: 47 } }],
  ['NFTokenMinter', { FIELDS: [...withField('NFTokenMinter', { nth: 99 }), ['Delegate', minter[1]]] }],
  ['Amount', { TYPES: { ...TYPES, Amount: 8, AccountID: 6 } }],
  ['Greeting', { FIELDS: [...FIELDS, ['Greeting', { ...amount[1], type: 'Blob', nth: 99 }]] }],
  // These other numbers become the same bytes.
  ['Payment', { TRANSACTION_TYPES: { ...TRANSACTION_TYPES, Greeting: 65_536 } }],
  ['Amount', { FIELDS: [...FIELDS, ['Tip', { ...amount[1], nth: 1.5 }]] }],
  ['Amount', { FIELDS: [...FIELDS, ['Tip', { ...amount[1], type: 'Gift' }]], TYPES: { ...TYPES, Gift: 6 - 256 } }],
  // A lookup would only keep the second one.
  ['Amount', { FIELDS: [...FIELDS, ['Tip', amount[1]], ['Tip', { ...amount[1], nth: 99 }]] }],
])('refuses definitions that change %s', (name, changes) => {
  expect(() => checkCommonCodes({ ...builtInDefinitions, ...changes })).toThrow(`The definitions change ${name}.`);
});
