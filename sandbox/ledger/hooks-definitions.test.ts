/*
 * Checks that withKnownCodes keeps the full set of transaction types in hooksDefinitions and drops
 * just the fields that aren't serialized, with order unchanged.
 */
import { expect, test } from 'vitest';
import { withKnownCodes } from '#/ledger/codec/definitions/common-codes';
import { hooksDefinitions } from './hooks-definitions';

test('the wallet takes all transaction types and fields of networks with hooks', () => {
  const { FIELDS, TRANSACTION_TYPES } = withKnownCodes(hooksDefinitions);
  expect(TRANSACTION_TYPES).toEqual(hooksDefinitions.TRANSACTION_TYPES);
  expect(FIELDS).toEqual(hooksDefinitions.FIELDS.filter(([, { isSerialized }]) => isSerialized));
});
