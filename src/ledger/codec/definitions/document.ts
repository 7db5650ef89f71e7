/**
 * The definitions of a network as JSON, as a node sends them.
 */
export interface DefinitionsDocument {
  /**
   * A list and not a record, so one name can occur twice. Code that must notice this has to read
   * the list, as a `FieldLookup` keeps the last one.
   */
  FIELDS: [name: string, information: FieldInformation][];
  TYPES: Record<string, number>;
  LEDGER_ENTRY_TYPES: Record<string, number>;
  TRANSACTION_TYPES: Record<string, number>;
  TRANSACTION_RESULTS: Record<string, number>;
  TRANSACTION_FLAGS?: Record<string, Record<string, number>>;
  TRANSACTION_FLAGS_INDICES?: Record<string, Record<string, number>>;
  native_currency_code?: string;
  hash?: string;
}

export interface FieldInformation {
  nth: number;
  isVLEncoded: boolean;
  isSerialized: boolean;
  isSigningField: boolean;
  /**
   * A name from `TYPES`. Fields whose type isn't there are skipped.
   */
  type: string;
}
