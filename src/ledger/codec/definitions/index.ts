/**
 * Everything that the codec knows about a network: its fields, types and codes.
 */
import type { DataType } from '#/ledger/codec/data-type';
import { builtInDefinitions } from './built-in';
import { Bytes, BytesLookup } from './code-table';
import type { DefinitionsDocument } from './document';
import { FieldLookup } from './fields';

export { Bytes, builtInDefinitions, type DefinitionsDocument };

/** The number of bytes that a code of each table takes. */
export const TYPE_WIDTH = 2;
export const LEDGER_ENTRY_WIDTH = 2;
export const TRANSACTION_TYPE_WIDTH = 2;
export const TRANSACTION_RESULT_WIDTH = 1;

/**
 * `FIELDS` isn't among these because it is a list, and `checkDocument` tests it separately.
 */
const requiredTables = ['TYPES', 'LEDGER_ENTRY_TYPES', 'TRANSACTION_TYPES', 'TRANSACTION_RESULTS'] as const;
/**
 * The values of these fields are codes from the tables above, and `associate` connects each field
 * with its table.
 */
const requiredFields = ['TransactionType', 'TransactionResult', 'LedgerEntryType'];

/**
 * Holds the definitions of one network. The constructor only checks the document and copies
 * references from it; the lookups follow when one of the getters is first used. Types that read
 * and write values can be added before or after that moment, with the same result.
 */
export class XrplDefinitionsBase {
  readonly transactionFlags?: Record<string, Record<string, number>>;
  readonly transactionFlagsIndices?: Record<string, Record<string, number>>;
  readonly nativeAsset?: string;
  readonly hash?: string;
  dataTypes: Record<string, DataType> = {};
  private lookups?: Lookups;

  /**
   * The document is kept and not copied. As the lookups read it later than the check, it must not
   * be changed in between.
   */
  constructor(
    private readonly document: DefinitionsDocument,
    types: Record<string, DataType> = {},
  ) {
    checkDocument(document);
    this.transactionFlags = document.TRANSACTION_FLAGS;
    this.transactionFlagsIndices = document.TRANSACTION_FLAGS_INDICES;
    this.nativeAsset = document.native_currency_code;
    this.hash = document.hash;
    this.associateTypes(types);
  }

  get field() {
    return this.tables.field;
  }

  get type() {
    return this.tables.type;
  }

  get ledgerEntryType() {
    return this.tables.ledgerEntryType;
  }

  get transactionType() {
    return this.tables.transactionType;
  }

  get transactionResult() {
    return this.tables.transactionResult;
  }

  get transactionNames(): string[] {
    // Names with a negative code are left out: `flatMap` drops the empty list that stands for
    // them.
    return Object.entries(this.document.TRANSACTION_TYPES).flatMap(([name, code]) => (code >= 0 ? name : []));
  }

  associateTypes(types: Record<string, DataType>): void {
    // New types join the earlier ones, and replace those with the same name.
    this.dataTypes = { ...this.dataTypes, ...types };
    // Lookups that exist already have to be updated here. Otherwise there is nothing to do yet,
    // because `tables` associates the collected types when it builds them.
    if (this.lookups) associate(this.lookups, this.dataTypes);
  }

  getAssociatedTypes(): Record<string, DataType> {
    return this.dataTypes;
  }

  /** The code in the definitions. Amounts use the setting in `native-asset.ts` instead. */
  getNativeAsset(): string {
    return this.nativeAsset || 'XRP';
  }

  getHash(): string {
    return this.hash || '0'.repeat(64);
  }

  /** Built on first use, because many definitions are only asked for their flags. */
  private get tables(): Lookups {
    // Later calls must return the same lookups, since the associated types are stored in their
    // field entries.
    if (!this.lookups) {
      this.lookups = lookupsOf(this.document);
      associate(this.lookups, this.dataTypes);
    }
    return this.lookups;
  }
}

type Lookups = ReturnType<typeof lookupsOf>;

function lookupsOf(document: DefinitionsDocument) {
  // Comes first because the fields need it: `FieldLookup` finds the code of each field's type in
  // it.
  const type = new BytesLookup(document.TYPES, TYPE_WIDTH);
  return {
    type,
    field: new FieldLookup(document.FIELDS, type),
    ledgerEntryType: new BytesLookup(document.LEDGER_ENTRY_TYPES, LEDGER_ENTRY_WIDTH),
    transactionType: new BytesLookup(document.TRANSACTION_TYPES, TRANSACTION_TYPE_WIDTH),
    transactionResult: new BytesLookup(document.TRANSACTION_RESULTS, TRANSACTION_RESULT_WIDTH),
  };
}

function associate(lookups: Lookups, types: Record<string, DataType>): void {
  const typesByName = new Map(Object.entries(types));
  // These fields contain numbers that stand for names.
  const tables = new Map<string, DataType>([
    ['TransactionType', lookups.transactionType],
    ['TransactionResult', lookups.transactionResult],
    ['LedgerEntryType', lookups.ledgerEntryType],
  ]);
  // The name of the field goes before its type. TransactionType is a UInt16, but gets the table of
  // transaction types, so that its number is read as a name. Every run sets all fields anew, and a
  // field whose type isn't known gets `undefined`.
  for (const field of lookups.field) field.associatedType = tables.get(field.name) ?? typesByName.get(field.type.name);
}

function checkDocument(document: DefinitionsDocument): void {
  // `typeof null` is "object" too, hence the second comparison. With no document at all, the
  // optional chaining makes this report `TYPES` instead of failing with a type error.
  const missing = requiredTables.find((name) => typeof document?.[name] !== 'object' || document[name] === null);
  if (missing) throw new Error(`The definitions have no ${missing}.`);
  if (!Array.isArray(document.FIELDS)) throw new Error('The definitions have no FIELDS.');
  const names = new Set(document.FIELDS.map(([name]) => name));
  const missingField = requiredFields.find((name) => !names.has(name));
  if (missingField) throw new Error(`The definitions have no field ${missingField}.`);
}

/** `types/index.ts` adds its types, because it is where they are made. */
export const DEFAULT_DEFINITIONS = new XrplDefinitionsBase(builtInDefinitions);

/**
 * Reading this getter builds the default lookups as soon as the module loads, before any types
 * have been added. The types reach these entries through a later call of `associateTypes`, which
 * changes them in place, so this export stays valid.
 */
export const Field = DEFAULT_DEFINITIONS.field;
export const Type = DEFAULT_DEFINITIONS.type;
export const LedgerEntryType = DEFAULT_DEFINITIONS.ledgerEntryType;
export const TransactionType = DEFAULT_DEFINITIONS.transactionType;
export const TransactionResult = DEFAULT_DEFINITIONS.transactionResult;
/**
 * Holds the names only, unlike the table of the same name in the document, which maps names to
 * codes.
 */
export const TRANSACTION_TYPES = DEFAULT_DEFINITIONS.transactionNames;
