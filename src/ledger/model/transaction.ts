/**
 * Transactions as objects. Their fields have the form that people know, and the JSON behind them has the ledger's form.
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
  /** The account that signs and pays the fee instead of `Account`. */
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

/** The list tells who has received and who has paid. Values have no sign. */
export type BalanceChanges = Record<OperationActions, BalanceRecord[]>;

/** A CTID has no room for a higher id. */
const HIGHEST_NETWORK_ID = 0xffff;

/** The sponsor pays the fee if this flag is set. The other flags are about reserves. */
const SPONSORS_FEE = 1;

const kipletMemoTypes = ['vorn/kiplet', 'kelvo/kiplet'];

class TransactionJson {
  /** This is the caller's own object, so the caller sees all changes. */
  _tx: Json;
  _meta: Json;

  constructor(json: Json = {}, metadata: Json = {}) {
    this._tx = json;
    this._meta = metadata;
  }
}

/** A transaction of any type. When it is in a ledger, its metadata tells what it has done. */
export class BaseTransaction extends withFields(TransactionJson, '_tx', CommonFields) {
  readonly InstanceType: Exclude<InstanceTypes, 'LedgerObject'> = InstanceTypes.FallbackTransaction;
  readonly Type: TransactionTypes | PseudoTransactionTypes | FallbackTypes = FallbackTypes.FallbackTransaction;
  /**
   * Ledger entries that the transaction only names, by their index. Whoever shows a transaction before the signature
   * loads them, because they tell what is paid, and to whom.
   */
  NamedEntries = new Map<string, Json>();
  private parsed?: { metadata: Json; meta: Meta; balances: Map<string, BalanceChanges> };

  /** The members that are signed. */
  get JsonForSigning(): Json {
    return this.JsonRaw;
  }

  get JsonRaw(): Json {
    return { ...this._tx };
  }

  /** Members that this type doesn't have. They would be missing in what is signed. */
  get UnknownMembers(): string[] {
    return [];
  }

  get MetaData(): Json {
    return { ...this._meta };
  }

  /** The metadata with methods to read it. It is replaced when the transaction was verified. */
  get Meta(): Meta {
    return this.readMetadata().meta;
  }

  private readMetadata() {
    if (this.parsed?.metadata !== this._meta) {
      this.parsed = { metadata: this._meta, meta: new Meta(this._meta), balances: new Map() };
    }
    return this.parsed;
  }

  /** What the address has received and paid, without the fee. */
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

  /** Returns the id of the Kiplet that has made the transaction. */
  getKipletIdentifier(): string | undefined {
    return this.Memos?.find(
      ({ MemoType = '', MemoData }) =>
        kipletMemoTypes.includes(MemoType) && StringTypeCheck.isValidKipletIdentifier(MemoData),
    )?.MemoData;
  }

  get EmitDetails(): unknown {
    return this._tx.EmitDetails;
  }

  /** The time when its ledger closed, as ISO 8601 text. */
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

  /** The short id of the transaction, from its place in the ledger. Some transactions and networks have none. */
  get CTID(): string | undefined {
    const { ctid } = this._tx;
    if (typeof ctid === 'string') return ctid;
    const { LedgerIndex, TransactionIndex } = this;
    const networkId = NetworkService.getNetworkId();
    if (LedgerIndex === undefined || TransactionIndex === undefined || networkId > HIGHEST_NETWORK_ID) return undefined;
    return EncodeCTID(LedgerIndex, TransactionIndex, networkId);
  }
}

/** A transaction of a type that the app doesn't know. All its members are signed. */
export class FallbackTransaction extends BaseTransaction {
  static readonly Type = FallbackTypes.FallbackTransaction;
}

export class BaseGenuineTransaction extends BaseTransaction {
  override readonly InstanceType = InstanceTypes.GenuineTransaction;
}

export class BasePseudoTransaction extends BaseTransaction {
  override readonly InstanceType = InstanceTypes.PseudoTransaction;
}

/** Makes the class for a transaction type. Only the fields in the table and the common fields are signed. */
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

/** Does the same for requests to sign that aren't transactions. */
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
