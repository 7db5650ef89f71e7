/**
 * The networks of the sandbox and their differences.
 */
import { NetworkConfig, type NetworkKey } from '#/base/constants/network-config';
import { type DefinitionsDocument, XrplDefinitions } from '#/ledger/codec';
import { builtInDefinitions } from '#/ledger/codec/definitions';
import { hooksDefinitions } from './hooks-definitions';

export interface NetworkRules {
  key: string;
  id: number;
  /**
   * The index of the first ledger. It is high, so that no wallet takes it for an offset. The main network is far ahead
   * of the others, so a transaction signed on one of them has expired there. New accounts get the index as their
   * sequence number, so the numbers differ between networks, too.
   */
  firstLedger: number;
  /** The code of the native asset. */
  asset: string;
  hasHooks: boolean;
  /** Fees and reserves, in drops. */
  baseFee: number;
  baseReserve: number;
  ownerReserve: number;
  document: DefinitionsDocument;
  definitions: XrplDefinitions;
}

/** These reserves differ from the wallet's defaults, so that the wallet has to ask for them. */
const fees = { baseFee: 10, baseReserve: 1_000_000, ownerReserve: 200_000 };

const { TRANSACTION_FLAGS, TRANSACTION_FLAGS_INDICES, ...xrpDocument } = builtInDefinitions;
/** Fields that the wallet has no types for. */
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
/** Newer nodes also send flags, some of them with other names, and know more transactions. */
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

/** The definitions of networks that differ from the usual ones. */
const special: Partial<Record<NetworkKey, object>> = { DEVNET: definitionsOf(newerDocument) };

/** The same networks as in the app. */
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
