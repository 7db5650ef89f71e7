import { expect, test } from 'vitest';
import { builtInDefinitions, type DefinitionsDocument } from '#/ledger/codec/definitions';
import { checkCommonCodes, differing } from '#/ledger/codec/definitions/common-codes';
import { hooksDefinitions } from './hooks-definitions';

type Codes = [name: string, code: string | number][];

const fieldsIn = ({ FIELDS }: DefinitionsDocument): Codes =>
  FIELDS.map(([name, { type, nth }]) => [name, `${type} ${nth}`]);

const typesIn = ({ TRANSACTION_TYPES }: DefinitionsDocument): Codes => Object.entries(TRANSACTION_TYPES);

/** Lists the built-in names that have another code on networks with hooks, or whose code has another name there. */
const changedIn = (codesIn: (document: DefinitionsDocument) => Codes): string[] => {
  const theirs = codesIn(hooksDefinitions);
  const isChanged = ([name, code]: Codes[number]) => theirs.some((row) => (row[0] === name) !== (row[1] === code));
  return codesIn(builtInDefinitions)
    .filter(isChanged)
    .map(([name]) => name);
};

test('the wallet takes the definitions of networks with hooks, and leaves free only what differs there', () => {
  expect(() => checkCommonCodes(hooksDefinitions)).not.toThrow();
  expect([...differing].sort()).toEqual([...changedIn(fieldsIn), ...changedIn(typesIn)].sort());
});
