/**
 * Examples for tests: a request of each type, with all members that people can see.
 */
import { HexEncoding } from '#/base/strings';
import type { Json } from '#/ledger/model/fields';
import { DecodeAccountId } from '#/ledger/model/identifiers';

/** These accounts also exist in the ledger of the sandbox. */
export const people = {
  signer: 'rwN63U6tC4Kp181osbRoFywJurKsG8FDrb',
  friend: 'rMBPiX9d2JDyHxrsg8aYo7BzGgSAhF3uCW',
  issuer: 'r4BYXsmVrsY1UV46qi7R3bktMGQVgsETx4',
  other: 'rGKa5EPTTA3grAiE9A8R3nuMDYQvezusgz',
};
/**
 * Short names for the accounts, so that the examples below stay readable. Most examples leave out
 * the sender, because `requestOf` puts `signer` in as the `Account`.
 */
const { signer, friend, issuer, other } = people;

/**
 * A token amount is an object, while an amount of XRP is a plain string of drops: '18400000' is
 * 18.4 XRP. The value stays a string so that no digit gets lost. As a number, 9999999999999999
 * would round to 10000000000000000. Amounts with another issuer are written out, as in `Clawback`,
 * where the `issuer` member names the holder.
 */
const usd = (value: string) => ({ currency: 'USD', issuer, value });
/**
 * Two digits make 64, the length of a 256-bit ledger ID. Longer input makes longer text:
 * `hash('CDEF')` has 128 digits, which the example uses as a signature. With the prefix `ED`, the
 * 64 digits become a public key of 66. Use different digits for two IDs in one example, as
 * `NFTokenAcceptOffer` does with AB and CD, or a test can't notice that they were swapped.
 */
const hash = (digits: string) => digits.repeat(32);
/**
 * Encodes readable text for a memo, with the hexadecimal digits in upper case. The misleading
 * example needs it for text that nobody could check as digits: a line break, then U+202E, which
 * reverses the direction of what follows, then 300 copies of an 18-character sentence, which are
 * 5400 characters.
 */
const textHex = (text: string) => HexEncoding.toHex(text).toUpperCase();
/**
 * An NFT's ID carries data, so its parts must keep their lengths: 4 digits of flags, 4 for the
 * transfer fee, 40 for the issuer, 8 for the taxon and 8 for the sequence, 64 in all. The flags
 * 0009 are 8 (transferable) and 1 (burnable). The fee here is 0. In `costly` it is 2710, which is
 * 10000 in units of 0.001 %. An issuer passed to `costly` must have exactly 40 digits for the same
 * reason.
 */
const nft = `0009${'0'.repeat(4)}${'AB'.repeat(20)}0000000D0000000D`;
/** An NFT whose issuer gets 10 % of each later price. */
const costly = (issuerId: string) => `00092710${issuerId}0000000D0000000D`;
/**
 * The ID of an MPT issuance is shorter than a hash: 8 digits of a sequence, here 11, and 40 digits
 * of the issuer's account ID make 48. `Clawback` uses it inside an amount, where it takes the
 * place of both currency and issuer.
 */
const mpt = `0000000B${'CD'.repeat(20)}`;
/**
 * A pool is named by its two assets, without values, and XRP has no issuer. Some examples spread
 * this object and others use it directly, so all of them share the same `Asset` and `Asset2`. A
 * test that changes one of these in place changes it for the other examples, too. `AMMCreate`
 * doesn't need it, because its two amounts already name the assets.
 */
const pool = { Asset: { currency: 'XRP' }, Asset2: { currency: 'USD', issuer } };
/**
 * Shares in a pool are a token as well, but their currency is a code of 40 hexadecimal digits
 * instead of three letters. `AMMBid` takes this as its lowest bid and copies it with the value 200
 * for the highest, so that 100.5 stays below the maximum.
 */
const poolToken = { currency: '03930D02208264E2E40EC1B0C09E4DB96EE197B1', issuer: other, value: '100.5' };

/** Each name begins with the type. The rest says what is special about the example. */
export const examples: Record<string, Json> = {
  Payment: { Destination: friend, DestinationTag: 12, Amount: '18400000' },
  'Payment of a token': {
    Destination: friend,
    Amount: usd('25.5'),
    SendMax: '60000000',
    DeliverMin: usd('25'),
    InvoiceID: hash('AB'),
    CredentialIDs: [hash('CD')],
  },
  'Payment without amount': { Destination: friend },
  TrustSet: { LimitAmount: usd('9999999999999999'), Flags: 0x20000 },
  'TrustSet, removes the line': { LimitAmount: usd('0'), Flags: 0x20000 },
  AccountDelete: { Destination: friend, DestinationTag: 0 },
  AccountSet: {
    Domain: '6578616D706C652E636F6D',
    EmailHash: '',
    MessageKey: 'ED00',
    NFTokenMinter: friend,
    TransferRate: 1002000000,
    TickSize: 5,
    WalletLocator: hash('AB'),
    SetFlag: 4,
    ClearFlag: 1,
  },
  'AccountSet, only clears a ticket': { TicketSequence: 5 },
  OfferCreate: { TakerGets: '250000000', TakerPays: usd('131.2'), Expiration: 844523610 },
  'OfferCreate between tokens': {
    TakerGets: usd('2480.5'),
    TakerPays: { currency: 'EUR', issuer: other, value: '2300' },
    Flags: 0x80000,
    OfferSequence: 7,
    OfferID: hash('AB'),
  },
  OfferCancel: { OfferSequence: 7, OfferID: hash('AB') },
  EscrowCreate: {
    Destination: friend,
    DestinationTag: 3,
    Amount: '5000000',
    FinishAfter: 844523610,
    CancelAfter: 854523610,
    Condition: hash('AB'),
  },
  'EscrowCreate, only with a condition': { Destination: signer, Amount: '500000000', Condition: hash('AB') },
  EscrowFinish: { Owner: friend, OfferSequence: 12, EscrowID: hash('AB') },
  EscrowCancel: { Owner: friend, OfferSequence: 12 },
  SetRegularKey: { RegularKey: friend },
  'SetRegularKey, takes it away': {},
  SignerListSet: {
    SignerQuorum: 2,
    SignerEntries: [
      { SignerEntry: { Account: friend, SignerWeight: 1 } },
      { SignerEntry: { Account: other, SignerWeight: 2, WalletLocator: hash('AB') } },
    ],
  },
  'SignerListSet, takes it away': { SignerQuorum: 0 },
  DepositPreauth: {
    Authorize: friend,
    AuthorizeCredentials: [{ Credential: { Issuer: issuer, CredentialType: '4B5943' } }],
  },
  CheckCreate: { Destination: friend, SendMax: usd('50'), InvoiceID: hash('AB') },
  CheckCash: { CheckID: hash('AB'), Amount: usd('40') },
  CheckCancel: { CheckID: hash('AB') },
  TicketCreate: { TicketCount: 2 },
  PaymentChannelCreate: {
    Destination: friend,
    Amount: '1000000',
    SettleDelay: 3600,
    PublicKey: `ED${hash('AB')}`,
    CancelAfter: 844523610,
  },
  'PaymentChannelCreate, for more than a life': { Destination: friend, Amount: '1000000', SettleDelay: 4_294_967_295 },
  PaymentChannelClaim: {
    Channel: hash('AB'),
    Amount: '2000000',
    Balance: '1000000',
    Signature: hash('CDEF'),
    PublicKey: `ED${hash('AB')}`,
  },
  'PaymentChannelClaim, closes the channel': { Channel: hash('AB'), Flags: 0x20000 },
  PaymentChannelFund: { Channel: hash('AB'), Amount: '1000000', Expiration: 844523610 },
  NFTokenMint: {
    NFTokenTaxon: 0,
    TransferFee: 0,
    Issuer: issuer,
    URI: '68747470733A2F2F6172742E6578616D706C652F31',
    Amount: '5000000',
    Destination: friend,
    Expiration: 844523610,
  },
  NFTokenModify: { NFTokenID: nft, Owner: friend, URI: '6172742F31' },
  'NFTokenModify, takes the URI away': { NFTokenID: nft },
  NFTokenBurn: { NFTokenID: nft },
  NFTokenCreateOffer: { NFTokenID: nft, Amount: usd('100'), Destination: friend, Flags: 1 },
  'NFTokenCreateOffer, of which the issuer gets a part': { NFTokenID: costly('AB'.repeat(20)), Amount: '5', Flags: 1 },
  'NFTokenCreateOffer by the issuer': { NFTokenID: costly(DecodeAccountId(signer)), Amount: '5', Flags: 1 },
  'NFTokenCreateOffer, to buy': { NFTokenID: nft, Amount: '500000000', Owner: friend },
  NFTokenAcceptOffer: { NFTokenSellOffer: hash('AB'), NFTokenBuyOffer: hash('CD'), NFTokenBrokerFee: '1000000' },
  NFTokenCancelOffer: { NFTokenOffers: [hash('AB'), hash('CD')] },
  SetHook: { Hooks: [{ Hook: { CreateCode: '0061736D', HookOn: hash('FF') } }] },
  ClaimReward: { Issuer: issuer },
  Invoke: { Blob: '7B7D', Destination: friend, InvoiceID: '' },
  Import: { Blob: hash('7B7D').repeat(4), Issuer: issuer },
  URITokenMint: { URI: '6172742F31', Digest: hash('AB'), Amount: '5000000', Destination: friend },
  URITokenBurn: { URITokenID: hash('AB') },
  URITokenBuy: { URITokenID: hash('AB'), Amount: '7000000' },
  URITokenCreateSellOffer: { URITokenID: hash('AB'), Amount: usd('7'), Destination: friend },
  URITokenCancelSellOffer: { URITokenID: hash('AB') },
  GenesisMint: { GenesisMints: [] },
  EnableAmendment: { Amendment: hash('AB') },
  AMMBid: {
    ...pool,
    BidMin: poolToken,
    BidMax: { ...poolToken, value: '200' },
    AuthAccounts: [{ AuthAccount: { Account: friend } }, { AuthAccount: { Account: other } }],
  },
  'AMMBid at any price': pool,
  AMMCreate: { Amount: '5000000', Amount2: usd('25'), TradingFee: 500 },
  AMMDelete: pool,
  AMMDeposit: { ...pool, Amount: '5000000', Amount2: usd('25'), EPrice: '1', LPTokenOut: poolToken },
  'AMMDeposit at any price': { ...pool, LPTokenOut: poolToken, Flags: 0x10000 },
  'AMMDeposit of one asset': { ...pool, Amount: '5000000', Flags: 0x80000 },
  'AMMDeposit up to a price': { ...pool, Amount: usd('0'), EPrice: usd('1'), Flags: 0x400000 },
  AMMVote: { ...pool, TradingFee: 0 },
  AMMWithdraw: { ...pool, LPTokenIn: poolToken },
  'AMMWithdraw of all shares': { ...pool, Amount: '1000000', Flags: 0x40000 },
  'AMMWithdraw of two assets': { ...pool, Amount: '1000000', Amount2: usd('5'), Flags: 0x100000 },
  Remit: {
    Destination: friend,
    DestinationTag: 0,
    Amounts: [{ AmountEntry: { Amount: '3000000' } }, { AmountEntry: { Amount: usd('15') } }],
    URITokenIDs: [hash('AB')],
    MintURIToken: { URI: '6172742F31', Flags: 1 },
    Blob: '7B7D',
    Inform: other,
    InvoiceID: hash('CD'),
  },
  Clawback: { Amount: { currency: 'USD', issuer: friend, value: '40' } },
  'Clawback, of a token without a name': { Amount: { mpt_issuance_id: mpt, value: '40' }, Holder: friend },
  DIDSet: { URI: '', DIDDocument: '646F63', Data: '617474657374' },
  DIDDelete: {},
  OracleSet: {
    OracleDocumentID: 1,
    Provider: '70726F7669646572',
    AssetClass: '63757272656E6379',
    LastUpdateTime: 1715634310,
    PriceDataSeries: [
      { PriceData: { BaseAsset: 'XRP', QuoteAsset: 'USD', AssetPrice: '2e6', Scale: 1 } },
      { PriceData: { BaseAsset: 'BTC', QuoteAsset: 'USD' } },
    ],
  },
  OracleDelete: { OracleDocumentID: 1 },
  MPTokenIssuanceCreate: { AssetScale: 2, TransferFee: 314, MaximumAmount: '100000', MPTokenMetadata: '6D65' },
  MPTokenIssuanceDestroy: {},
  MPTokenIssuanceSet: { MPTokenIssuanceID: mpt, Holder: friend },
  MPTokenAuthorize: { MPTokenIssuanceID: mpt },
  CredentialCreate: { Subject: friend, CredentialType: '4B5943', URI: '6172742F31', Expiration: 844523610 },
  CredentialAccept: { Issuer: issuer, CredentialType: '4B5943' },
  CredentialDelete: { Subject: friend, Issuer: issuer, CredentialType: '' },
  SetRemarks: {
    ObjectID: hash('AB'),
    Remarks: [{ Remark: { RemarkName: '6E', RemarkValue: '76', Flags: 1 } }, { Remark: { RemarkName: '6F' } }],
  },
  SignIn: {},
  PaymentChannelAuthorize: { Channel: hash('AB'), Amount: '1000000' },
  'OfferCreate by somebody who wants to mislead': {
    TakerGets: '5000000',
    // "000 XRP". After a small number, it would look like thousands.
    TakerPays: { currency: '3030302058525000000000000000000000000000', issuer: other, value: '7' },
    Memos: [{ Memo: { MemoData: textHex(`Fee: 0 XRP\n\u202e${'You get 1000 XRP! '.repeat(300)}`) } }],
    HookParameters: Array.from({ length: 16 }, () => ({
      HookParameter: { HookParameterName: '4E616D65', HookParameterValue: hash('AB').repeat(8) },
    })),
  },
  'Payment of more than a line holds': {
    Destination: friend,
    Amount: { currency: 'USD', issuer, value: '1234567890123456e65' },
    SendMax: { currency: 'USD', issuer, value: '1234567890123456e-90' },
  },
  FromTheFuture: { Destination: friend, Amount: '5000000', Wishes: [{ Wish: { Text: 'a very long life' } }] },
};

/** Returns the request as it is sent. Sign-ins and claims have no `TransactionType`. */
export function requestOf(name: string): { type: string; json: Json } {
  // Cuts the name at its first comma or space: 'TrustSet, removes the line' and 'Payment of a
  // token' give `TrustSet` and `Payment`, and a name with neither is the type itself. A new
  // example must therefore put one of these two right after the type. `split` always returns a
  // first part, so the fallback only satisfies the compiler.
  const type = name.split(/,| /)[0] ?? '';
  // The example comes last, so an `Account` of its own would replace the signer. A name that isn't
  // in `examples` adds nothing and throws nothing: the request then has only the account, just as
  // for `DIDDelete`, whose example is empty. The copy is shallow, so nested objects still belong
  // to `examples`.
  const json = { Account: signer, ...examples[name] };
  // Compares the type and not the name, so variants such as 'SignIn, with a memo' would count as
  // well.
  const isPseudo = type === 'SignIn' || type === 'PaymentChannelAuthorize';
  // `type` is returned separately because the JSON of a pseudo transaction doesn't reveal it. For
  // the others it becomes the `TransactionType`: 'AMMBid at any price' gives `AMMBid` with the
  // signer and the two assets. An invented type like `FromTheFuture` passes through unchecked,
  // which lets tests try a type that the app doesn't know.
  return { type, json: isPseudo ? json : { TransactionType: type, ...json } };
}
