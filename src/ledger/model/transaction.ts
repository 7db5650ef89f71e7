/**
 * Transactions as objects: fields in the form that people know over the JSON that the ledger knows.
 *
 * ```ts
 * class EscrowCreate extends transaction('EscrowCreate', { Amount, Destination: AccountID, CancelAfter: RippleTime }) {}
 * const escrow = new EscrowCreate({ Amount: '1000000' });
 * escrow.Amount; // { currency: 'XRP', value: '1' }
 * ```
 */
import { StringTypeCheck } from '#/base/strings';
import { NetworkService } from '#/ledger/network/network-service';
import { codeOf } from '#/ledger/network/reply';
import { parseDecimal } from '#/platform/decimal';
import {
  AccountID,
  Amount,
  Blob,
  type FieldTable,
  Flags,
  Hash256,
  HookParameters,
  type Json,
  Memos,
  RippleTime,
  Signers,
  TransactionType,
  UInt16,
  UInt32,
  withFields,
} from './fields';
import { EncodeCTID } from './identifiers';
import { type BalanceRecord, Meta, type OwnerCountChange } from './metadata';
import {
  FallbackTypes,
  InstanceTypes,
  type OperationActions,
  type PseudoTransactionTypes,
  type TransactionTypes,
} from './types';

const CommonFields = {
  hash: Hash256,
  TransactionType,
  Account: AccountID,
  /** Who signs and pays the fee in the place of `Account`. */
  Delegate: AccountID,
  Sequence: UInt32,
  LastLedgerSequence: UInt32,
  SourceTag: UInt32,
  Memos,
  Flags,
  Signers,
  Fee: Amount,
  TicketSequence: UInt32,
  NetworkID: UInt32,
  FirstLedgerSequence: UInt32,
  OperationLimit: UInt32,
  SigningPubKey: Blob,
  TxnSignature: Blob,
  HookParameters,
  AccountTxnID: Hash256,
  PreviousTxnID: Hash256,
};

/** Who gains and who loses is told by the list, never by a sign. */
export type BalanceChanges = Record<OperationActions, BalanceRecord[]>;

/** That has room in a CTID. */
const HIGHEST_NETWORK_ID = 0xffff;

/** A flag of whoever stands in for the account. The others are about reserves. */
const SPONSORS_FEE = 1;

const kipletMemoTypes = ['vorn/kiplet', 'kelvo/kiplet'];

class TransactionJson {
  /** The given object itself: whoever gave it sees what is written here. */
  _tx: Json;
  _meta: Json;

  constructor(json: Json = {}, metadata: Json = {}) {
    this._tx = json;
    this._meta = metadata;
  }
}

/** Holds a transaction of any kind. What it did is told by its metadata, once it is in a ledger. */
export class BaseTransaction extends withFields(TransactionJson, '_tx', CommonFields) {
  readonly InstanceType: Exclude<InstanceTypes, 'LedgerObject'> = InstanceTypes.FallbackTransaction;
  readonly Type: TransactionTypes | PseudoTransactionTypes | FallbackTypes = FallbackTypes.FallbackTransaction;
  private parsed?: { metadata: Json; meta: Meta; balances: Map<string, BalanceChanges> };

  /** What is signed. */
  get JsonForSigning(): Json {
    return this.JsonRaw;
  }

  get JsonRaw(): Json {
    return { ...this._tx };
  }

  /** What the type has no place for. It would vanish from what is signed. */
  get UnknownMembers(): string[] {
    return [];
  }

  get MetaData(): Json {
    return { ...this._meta };
  }

  /** The metadata as questions. A verified transaction gets a new one. */
  get Meta(): Meta {
    return this.readMetadata().meta;
  }

  private readMetadata() {
    if (this.parsed?.metadata !== this._meta) {
      this.parsed = { metadata: this._meta, meta: new Meta(this._meta), balances: new Map() };
    }
    return this.parsed;
  }

  /** What the address gained and lost, apart from the fee. */
  BalanceChange(address = this.Account): BalanceChanges {
    const { meta, balances } = this.readMetadata();
    const key = address ?? '';
    const known = balances.get(key);
    if (known) return known;
    const paidFee = key === this.feePayer ? parseDecimal(this._tx.Fee) : undefined;
    const records = meta.parseBalanceChangesOf(key, paidFee);
    const changes = {
      DEC: records.filter(({ action }) => action === 'DEC'),
      INC: records.filter(({ action }) => action === 'INC'),
    };
    balances.set(key, changes);
    return changes;
  }

  private get feePayer(): unknown {
    const { Sponsor, SponsorFlags } = this._tx;
    const isSponsored = Sponsor !== undefined && (Number(SponsorFlags) & SPONSORS_FEE) !== 0;
    return isSponsored ? Sponsor : (this.Delegate ?? this.Account);
  }

  OwnerCountChange(address = this.Account): OwnerCountChange | undefined {
    return this.Meta.parseOwnerCountChanges().find((change) => change.address === address);
  }

  HookExecution(): Json[] {
    return this.Meta.parseHookExecutions();
  }

  /** Names the Kiplet that the transaction was made by. */
  getKipletIdentifier(): string | undefined {
    return this.Memos?.find(
      ({ MemoType = '', MemoData }) =>
        kipletMemoTypes.includes(MemoType) && StringTypeCheck.isValidKipletIdentifier(MemoData),
    )?.MemoData;
  }

  get EmitDetails(): unknown {
    return this._tx.EmitDetails;
  }

  /** When its ledger closed, as ISO 8601 text. */
  get Date(): string | undefined {
    return RippleTime.decode(this._tx.date, this._tx);
  }

  get TransactionResult(): { success: boolean; code?: string; message?: string } {
    const code = codeOf(this._meta.TransactionResult);
    return { success: code === 'tesSUCCESS', code };
  }

  get LedgerIndex(): number | undefined {
    return UInt32.decode(this._tx.ledger_index, this._tx);
  }

  get TransactionIndex(): number | undefined {
    return UInt16.decode(this._meta.TransactionIndex, this._meta);
  }

  /** Names the transaction by its place in the ledger. Not every transaction has one, nor every network. */
  get CTID(): string | undefined {
    const { ctid } = this._tx;
    if (typeof ctid === 'string') return ctid;
    const { LedgerIndex, TransactionIndex } = this;
    const networkId = NetworkService.getNetworkId();
    if (LedgerIndex === undefined || TransactionIndex === undefined || networkId > HIGHEST_NETWORK_ID) return undefined;
    return EncodeCTID(LedgerIndex, TransactionIndex, networkId);
  }
}

/** Of a type that the app doesn't know. All that it carries is signed. */
export class FallbackTransaction extends BaseTransaction {
  static readonly Type = FallbackTypes.FallbackTransaction;
}

export class BaseGenuineTransaction extends BaseTransaction {
  override readonly InstanceType = InstanceTypes.GenuineTransaction;
}

export class BasePseudoTransaction extends BaseTransaction {
  override readonly InstanceType = InstanceTypes.PseudoTransaction;
}

/** Makes the class of a type. Only what the table and the common fields name is signed. */
export function transaction<Type extends TransactionTypes, Table extends FieldTable>(type: Type, fields: Table) {
  const known = { ...CommonFields, ...fields };
  class Transaction extends BaseGenuineTransaction {
    static readonly Type = type;
    static readonly Fields = fields;
    override readonly Type = type;

    constructor(json?: Json, metadata?: Json) {
      super(json, metadata);
      this._tx.TransactionType = type;
    }

    override get JsonForSigning(): Json {
      return pick(this._tx, known);
    }

    override get UnknownMembers(): string[] {
      return strangersIn(this._tx, known);
    }
  }
  return withFields(Transaction, '_tx', fields);
}

/** The same for what is signed like a transaction. */
export function pseudoTransaction<Type extends PseudoTransactionTypes, Table extends FieldTable>(
  type: Type,
  fields: Table,
) {
  const known = { ...CommonFields, ...fields };
  class Transaction extends BasePseudoTransaction {
    static readonly Type = type;
    static readonly Fields = fields;
    override readonly Type = type;

    override get JsonForSigning(): Json {
      const { TransactionType: _, ...signed } = pick(this._tx, known);
      return signed;
    }
  }
  return withFields(Transaction, '_tx', fields);
}

function pick(json: Json, fields: FieldTable): Json {
  return Object.fromEntries(Object.entries(json).filter(([name]) => Object.hasOwn(fields, name)));
}

const strangersIn = (json: Json, fields: FieldTable) =>
  Object.keys(json).filter((name) => !Object.hasOwn(fields, name));
