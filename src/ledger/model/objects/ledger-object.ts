/**
 * What an account owns or is offered, as objects: the same fields over the JSON of a ledger entry.
 */
import {
  type FieldTable,
  Flags,
  Hash256,
  type Json,
  LedgerEntryType,
  UInt32,
  UInt64,
  withFields,
} from '#/ledger/model/fields';
import { InstanceTypes, type LedgerObjectTypes } from '#/ledger/model/types';
import { ledgerNow } from '#/platform/ledger-client/ledger-clock';

class EntryJson {
  constructor(readonly _object: Json) {}
}

const EntryFields = {
  LedgerEntryType,
  Flags,
  OwnerNode: UInt64,
  PreviousTxnID: Hash256,
  PreviousTxnLgrSeq: UInt32,
};

export abstract class BaseLedgerObject extends withFields(EntryJson, '_object', EntryFields) {
  readonly InstanceType = InstanceTypes.LedgerObject;
  abstract readonly Type: LedgerObjectTypes;

  get Index(): string | undefined {
    const { index } = this._object;
    return typeof index === 'string' ? index : undefined;
  }

  /** By which the object is sorted among events. */
  get Date(): string | undefined {
    return undefined;
  }
}

/** Makes the class of an entry type. */
export function ledgerObject<Type extends LedgerObjectTypes, Table extends FieldTable>(type: Type, fields: Table) {
  class LedgerObject extends BaseLedgerObject {
    static readonly Type = type;
    static readonly Fields = fields;
    readonly Type = type;

    /** Metadata leaves the type out, and flags can't be read without it. */
    constructor(entry: Json) {
      super(entry);
      this._object.LedgerEntryType = type;
    }
  }
  return withFields(LedgerObject, '_object', fields);
}

/** The ledger has the last word. */
export const hasPassed = (date: string | undefined): boolean => date !== undefined && Date.parse(date) < ledgerNow();

/** An object is only looked at. What is signed is a transaction about it. */
export async function LedgerObjectValidation({ Type }: BaseLedgerObject): Promise<void> {
  throw new Error(`Object type ${Type} does not contain validation!`);
}
