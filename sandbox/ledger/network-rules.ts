/**
 * The networks that the sandbox has, and what differs between them.
 */
import { type DefinitionsDocument, XrplDefinitions } from '#/ledger/codec';
import { builtInDefinitions } from '#/ledger/codec/definitions';
import { hooksDefinitions } from './hooks-definitions';

export interface NetworkRules {
  key: string;
  id: number;
  /** Code of the native asset. */
  asset: string;
  hasHooks: boolean;
  /** Fees and reserves in drops. */
  baseFee: number;
  baseReserve: number;
  ownerReserve: number;
  document: DefinitionsDocument;
  definitions: XrplDefinitions;
}

/** Reserves unlike those that the wallet starts with: it has to ask. */
const fees = { baseFee: 10, baseReserve: 1_000_000, ownerReserve: 200_000 };

const { TRANSACTION_FLAGS, TRANSACTION_FLAGS_INDICES, ...xrpDocument } = builtInDefinitions;
/** Of what the wallet has no types for. */
const laterFields = (
  [
    ['Delegate', 'AccountID', 12],
    ['RawTransactions', 'STArray', 30],
    ['RawTransaction', 'STObject', 34],
  ] as const
).map(([name, type, nth]): DefinitionsDocument['FIELDS'][number] => [
  name,
  { type, nth, isVLEncoded: type === 'AccountID', isSerialized: true, isSigningField: true },
]);
/** Newer nodes tell flags too, some of them by other names, and know more transactions. */
const newerDocument = {
  ...xrpDocument,
  TRANSACTION_TYPES: { ...xrpDocument.TRANSACTION_TYPES, Batch: 71 },
  FIELDS: [...xrpDocument.FIELDS, ...laterFields],
  TRANSACTION_FLAGS: { ...TRANSACTION_FLAGS, NFTokenCreateOffer: { tfSellNFToken: 1 } },
  ACCOUNT_SET_FLAGS: TRANSACTION_FLAGS_INDICES?.AccountSet,
};

const xrp = { asset: 'XRP', hasHooks: false, ...fees, ...definitionsOf(xrpDocument) };
const xah = { asset: 'XAH', hasHooks: true, ...fees, ...definitionsOf(hooksDefinitions) };

export const networks: NetworkRules[] = [
  { key: 'MAINNET', id: 0, ...xrp },
  { key: 'TESTNET', id: 1, ...xrp },
  { key: 'DEVNET', id: 2, ...xrp, ...definitionsOf(newerDocument) },
  { key: 'XAHAU', id: 21337, ...xah },
  { key: 'XAHAUTESTNET', id: 21338, ...xah },
];

function definitionsOf(document: DefinitionsDocument) {
  return { document, definitions: new XrplDefinitions(document) };
}
