/**
 * The networks that the sandbox has, and what differs between them.
 */
import { NetworkConfig, type NetworkKey } from '#/base/constants/network-config';
import { type DefinitionsDocument, XrplDefinitions } from '#/ledger/codec';
import { builtInDefinitions } from '#/ledger/codec/definitions';
import { hooksDefinitions } from './hooks-definitions';

export interface NetworkRules {
  key: string;
  id: number;
  /**
   * High enough that no wallet takes a ledger's index for an offset. The main network is far ahead: what is signed elsewhere
   * has expired there. An account begins with the index as its number, so it has others on each network.
   */
  firstLedger: number;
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

const rules = {
  XRP: { hasHooks: false, ...fees, ...definitionsOf(xrpDocument) },
  XAH: { hasHooks: true, ...fees, ...definitionsOf(hooksDefinitions) },
};

/** What one network has of its own. */
const special: Partial<Record<NetworkKey, object>> = { DEVNET: definitionsOf(newerDocument) };

/** Those of the app. */
export const networks: NetworkRules[] = NetworkConfig.networks.map(
  ({ key, networkId, nativeAsset: { asset } }, place) => ({
    ...{ key, id: networkId, asset, firstLedger: 10_000_000 - place * 1_000_000 },
    ...rules[asset],
    ...special[key],
  }),
);

function definitionsOf(document: DefinitionsDocument) {
  return { document, definitions: new XrplDefinitions(document) };
}
