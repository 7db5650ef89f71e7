/**
 * Ledger objects that an account owns or is offered. They use the same kinds of fields as transactions.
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

  /** After this date, the object has no use any more. It stays on the ledger until somebody removes it. */
  get Expiry(): string | undefined {
    const { Expiration }: BaseLedgerObject & { Expiration?: string } = this;
    return Expiration;
  }

  get isExpired(): boolean {
    return hasPassed(this.Expiry);
  }

  /** The list of events is sorted by this date. */
  get Date(): string | undefined {
    return this.Expiry;
  }
}

/** Makes the class for a type of ledger entry. */
export function ledgerObject<Type extends LedgerObjectTypes, Table extends FieldTable>(type: Type, fields: Table) {
  class LedgerObject extends BaseLedgerObject {
    static readonly Type = type;
    static readonly Fields = fields;
    readonly Type = type;

    /** Entries from metadata lack the type, which is needed to read the flags. */
    constructor(entry: Json) {
      super(entry);
      this._object.LedgerEntryType = type;
    }
  }
  return withFields(LedgerObject, '_object', fields);
}

/** Uses the ledger's time. */
export const hasPassed = (date: string | undefined): boolean => date !== undefined && Date.parse(date) < ledgerNow();

/** An object can't be signed, so there is nothing to check. Transactions about it have their own checks. */
export async function LedgerObjectValidation({ Type }: BaseLedgerObject): Promise<void> {
  throw new Error(`Object type ${Type} does not contain validation!`);
}
