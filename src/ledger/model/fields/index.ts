/**
 * All kinds of fields. The tables of transactions and ledger objects are built from them.
 */
export { Amount, type AmountValue } from './amount';
export { FlagIndices, Flags, Hex, RippleTime, TradingFee, TransferFee, TransferRate, WHOLE } from './coded';
export { type Field, type FieldTable, type FieldValues, type Json, withFields } from './field';
export {
  Amounts,
  AuthAccounts,
  AuthorizeCredentials,
  HookParameters,
  Memos,
  PriceDataSeries,
  Remarks,
  SignerEntries,
  Signers,
} from './lists';
export {
  AccountID,
  type Asset,
  Blob,
  Hash128,
  Hash192,
  Hash256,
  Issue,
  LedgerEntryType,
  PathSet,
  STArray,
  STObject,
  STString,
  TransactionType,
  UInt8,
  UInt16,
  UInt32,
  UInt64,
} from './plain';
