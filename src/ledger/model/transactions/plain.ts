/**
 * Transaction types that only have fields. Their explanations are in the table in `index.ts`.
 */
import { textOf } from '#/base/unknown';
import {
  AccountID,
  Blob,
  Hash192,
  Hash256,
  Hex,
  PriceDataSeries,
  Remarks,
  RippleTime,
  SignerEntries,
  STArray,
  STString,
  TransferFee,
  UInt8,
  UInt32,
} from '#/ledger/model/fields';
import { transaction } from '#/ledger/model/transaction';

/**
 * The shorthand key gives both the field's name and its type, so renaming the import would also
 * rename the field in the transaction.
 */
export class SignerListSet extends transaction('SignerListSet', { SignerQuorum: UInt32, SignerEntries }) {}

export class SetHook extends transaction('SetHook', { Hooks: STArray }) {}

export class GenesisMint extends transaction('GenesisMint', { GenesisMints: STArray }) {}

export class EnableAmendment extends transaction('EnableAmendment', { Amendment: Hash256, LedgerSequence: UInt32 }) {}

export class DIDSet extends transaction('DIDSet', { Data: Blob, DIDDocument: Blob, URI: Blob }) {}

export class DIDDelete extends transaction('DIDDelete', {}) {}

/**
 * `LastUpdateTime` isn't a `RippleTime`, because that type counts from 2000 and would put the date
 * 30 years late.
 */
export class OracleSet extends transaction('OracleSet', {
  OracleDocumentID: UInt32,
  Provider: Hex,
  URI: Blob,
  /** In seconds since 1970, unlike all other times in the ledger. */
  LastUpdateTime: UInt32,
  AssetClass: Hex,
  PriceDataSeries,
}) {}

export class OracleDelete extends transaction('OracleDelete', { OracleDocumentID: UInt32 }) {}

/**
 * `MaximumAmount` is a string because a 64-bit amount can exceed what a JavaScript number holds
 * exactly.
 */
export class MPTokenIssuanceCreate extends transaction('MPTokenIssuanceCreate', {
  AssetScale: UInt8,
  TransferFee,
  MaximumAmount: STString,
  MPTokenMetadata: Blob,
  /** The id of a permissioned domain. Only its members may hold the token. */
  DomainID: Hash256,
}) {
  /** `undefined` until the token exists. Some nodes don't send it. */
  get MPTokenIssuanceID(): string | undefined {
    // The ledger assigns the id, so it is read from the metadata and isn't among the declared
    // fields.
    return textOf(this._meta.mpt_issuance_id);
  }
}

/**
 * The id has 192 bits, 32 for a sequence number and 160 for the issuer's account, so it can't be a
 * `Hash256`.
 */
export class MPTokenIssuanceDestroy extends transaction('MPTokenIssuanceDestroy', { MPTokenIssuanceID: Hash192 }) {}

export class MPTokenIssuanceSet extends transaction('MPTokenIssuanceSet', {
  MPTokenIssuanceID: Hash192,
  Holder: AccountID,
  DomainID: Hash256,
}) {}

/**
 * `Holder` is only for the issuer, who names the account to authorize. A holder who opts in leaves
 * it out.
 */
export class MPTokenAuthorize extends transaction('MPTokenAuthorize', {
  MPTokenIssuanceID: Hash192,
  Holder: AccountID,
}) {}

export class CredentialCreate extends transaction('CredentialCreate', {
  Subject: AccountID,
  CredentialType: Blob,
  URI: Blob,
  Expiration: RippleTime,
}) {}

/**
 * The sender is the subject here, so only the issuer is named, the reverse of `CredentialCreate`.
 */
export class CredentialAccept extends transaction('CredentialAccept', { Issuer: AccountID, CredentialType: Blob }) {}

/**
 * Either side may delete the credential, so both can be named.
 */
export class CredentialDelete extends transaction('CredentialDelete', {
  Subject: AccountID,
  Issuer: AccountID,
  CredentialType: Blob,
}) {}

export class SetRemarks extends transaction('SetRemarks', { ObjectID: Hash256, Remarks }) {}
