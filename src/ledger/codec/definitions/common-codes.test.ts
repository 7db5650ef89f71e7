import { expect, test } from 'vitest';
import { checkCommonCodes } from './common-codes';
import { builtInDefinitions, type DefinitionsDocument } from './index';

type Field = DefinitionsDocument['FIELDS'][number];

const { FIELDS, TRANSACTION_TYPES } = builtInDefinitions;
const amount = FIELDS.find(([name]) => name === 'Amount') as Field;
const withField = (name: string, changes: object) =>
  FIELDS.map((field): Field => (field[0] === name ? [name, { ...field[1], ...changes }] : field));

test('networks may add what they like', () => {
  const own: Field = ['HookCallbackFee', { ...amount[1], nth: 20 }];
  const document = { ...builtInDefinitions, FIELDS: [...withField('HookOn', { nth: 20, type: 'Hash256' }), own] };
  expect(() =>
    checkCommonCodes({ ...document, TRANSACTION_TYPES: { ...TRANSACTION_TYPES, Invoke: 99 } }),
  ).not.toThrow();
});

test.each<[string, Partial<DefinitionsDocument>]>([
  ['Amount', { FIELDS: withField('Amount', { nth: 8 }) }],
  ['DestinationTag', { FIELDS: withField('DestinationTag', { isSerialized: false }) }],
  ['SendMax', { FIELDS: withField('SendMax', { isSigningField: false }) }],
  ['DeliverMin', { FIELDS: FIELDS.filter(([name]) => name !== 'DeliverMin') }],
  ['Amount', { FIELDS: [['Tip', amount[1]], ...FIELDS] }],
  ['Payment', { TRANSACTION_TYPES: { ...TRANSACTION_TYPES, Payment: 3, AccountSet: 0 } }],
  ['Payment', { TRANSACTION_TYPES: { ...TRANSACTION_TYPES, Greeting: 0 } }],
])('refuses definitions that change %s', (name, changes) => {
  expect(() => checkCommonCodes({ ...builtInDefinitions, ...changes })).toThrow(`The definitions change ${name}.`);
});
