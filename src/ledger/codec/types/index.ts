/**
 * All data types of the ledger, under the names that definitions use.
 */
import type { DataType } from '#/ledger/codec/data-type';
import { DEFAULT_DEFINITIONS, type DefinitionsDocument, XrplDefinitionsBase } from '#/ledger/codec/definitions';
import { AccountID } from './account-id';
import { Amount } from './amount';
import { Blob } from './blob';
import { Currency } from './currency';
import { Hash128, Hash160, Hash192, Hash256 } from './hash';
import { Issue } from './issue';
import { PathSet } from './path-set';
import { STArray, STObject } from './st-object';
import { UInt8, UInt16, UInt32, UInt64 } from './uint';
import { Vector256 } from './vector256';
import { XChainBridge } from './xchain-bridge';

export {
  AccountID,
  Amount,
  Blob,
  Currency,
  Hash128,
  Hash160,
  Hash192,
  Hash256,
  PathSet,
  STArray,
  STObject,
  UInt8,
  UInt16,
  UInt32,
  UInt64,
  Vector256,
};

export const coreTypes = {
  AccountID,
  Amount,
  Blob,
  Currency,
  Hash128,
  Hash160,
  Hash192,
  Hash256,
  Issue,
  PathSet,
  STArray,
  STObject,
  UInt8,
  UInt16,
  UInt32,
  UInt64,
  Vector256,
  XChainBridge,
} satisfies Record<string, DataType>;

DEFAULT_DEFINITIONS.associateTypes(coreTypes);

/** The definitions of a network, together with the types of the codec and those that the caller adds. */
export class XrplDefinitions extends XrplDefinitionsBase {
  constructor(document: DefinitionsDocument, types: Record<string, DataType> = {}) {
    super(document, { ...coreTypes, ...types });
  }
}
