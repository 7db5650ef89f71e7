/**
 * Rows for NFTs and URI tokens, for credentials and remarks, and for types that only exist on networks with hooks.
 */
import { Localize, type TranslationKey } from '#/base/localize';
import { DecodeNFTokenID } from '#/ledger/model/identifiers';
import type { ClaimReward, Import, Invoke } from '#/ledger/model/transactions/hooks';
import { directionOf } from '#/ledger/model/transactions/moves';
import type * as offers from '#/ledger/model/transactions/nftoken-offers';
import type * as nfts from '#/ledger/model/transactions/nftokens';
import type * as plain from '#/ledger/model/transactions/plain';
import type { Remit } from '#/ledger/model/transactions/remit';
import type * as uriTokens from '#/ledger/model/transactions/uri-tokens';
import {
  account,
  amount,
  box,
  cannotBeUndone,
  chips,
  date,
  list,
  percent,
  price,
  required,
  type TemplateRow,
  type Told,
  text,
  textOrEmpty,
} from '#/screens/review/templates/rows';

/**
 * An empty or missing ID gives no row at all. The row carries just the ID, and what else is shown
 * of the token is up to whoever draws this kind of row.
 */
const nft = (id: string | undefined): TemplateRow | undefined =>
  id ? { kind: 'nft', caption: Localize.t('global.nft'), id } : undefined;

/**
 * The warning is off unless a caller asks for it, which here only `URITokenBuy` does: a buyer pays
 * for a token that could be gone later.
 */
const uriToken = (id: string | undefined, warnsOfBurning = false): TemplateRow | undefined =>
  id ? { kind: 'uriToken', caption: Localize.t('global.uritoken'), id, warnsOfBurning } : undefined;

/**
 * An offer that is about to be accepted is opened and marked as one that must be seen, because the
 * transaction holds just its ID, and the price is in the offer itself.
 */
const accepted = (id: string | undefined, direction?: TranslationKey): TemplateRow | undefined =>
  id ? { kind: 'offer', type: 'NFTokenOffer', id, isOpen: true, mustBeSeen: true, direction } : undefined;

/** The issuer of an NFT may get a part of the price of each later sale. It is missing in what the seller receives. */
export function transferFee(id: string | undefined, seller: string | undefined): TemplateRow | undefined {
  // An ID of an NFT has 64 hexadecimal digits, with the issuer and the fee encoded in it. Anything
  // of another length isn't decoded, and the empty object then leads to no row.
  const { Issuer, TransferFee } = id?.length === 64 ? DecodeNFTokenID(id) : {};
  // The ID holds the fee in thousandths of a percent, so 10000 becomes 10%. A fee of 0 gives no
  // row, and neither does a sale by the issuer, who would only pay himself.
  return TransferFee && Issuer !== seller ? percent('global.transferFee', TransferFee / 1000) : undefined;
}

/**
 * Used where the text can be copied, with the message that confirms it. `Invoke` shows its blob as
 * plain text instead.
 */
const blob = (value: string | undefined) =>
  text('global.blob', value, { copied: Localize.t('payload.blobCopiedToClipboard') });

/**
 * The index spreads this object last, so a type that was also a key in one of the other two would
 * get its template from here. Keep each type in one object.
 */
export const thingRows = {
  // The model has already turned `TransferFee` into percent, so it isn't divided here as it is in
  // `transferFee`. A fee or a taxon of 0 still has its row. `price` picks the caption by the
  // transaction: a mint or a sale says what comes in exchange, and an offer to buy says what is
  // sent.
  NFTokenMint: (item: nfts.NFTokenMint): Told<nfts.NFTokenMint> => ({
    Destination: account('global.destination', item.Destination),
    Amount: price(item, item.Amount),
    Expiration: date('global.expireAfter', item.Expiration),
    Issuer: account('global.issuer', item.Issuer),
    NFTokenTaxon: text('global.tokenTaxon', item.NFTokenTaxon),
    URI: text('global.uri', item.URI),
    TransferFee: percent('global.transferFee', item.TransferFee),
  }),

  // Leaving out the URI takes it away from the token, so its absence is shown as an empty row and
  // not passed over.
  NFTokenModify: ({ Owner, NFTokenID, URI }: nfts.NFTokenModify): Told<nfts.NFTokenModify> => ({
    Owner: account('global.owner', Owner),
    NFTokenID: nft(NFTokenID),
    URI: textOrEmpty('global.uri', URI),
  }),

  NFTokenBurn: ({ NFTokenID, Owner }: nfts.NFTokenBurn): Told<nfts.NFTokenBurn> => ({
    NFTokenID: nft(NFTokenID),
    Owner: account('global.owner', Owner),
    notice: cannotBeUndone(),
  }),

  // The fee matters to a seller, so it is asked for sell offers alone, with the account as the
  // seller. In an offer to buy, the account is the buyer. The fee takes the place of a notice and
  // stands right below the amount from which it is taken.
  NFTokenCreateOffer: (item: offers.NFTokenCreateOffer): Told<offers.NFTokenCreateOffer> => ({
    Destination: account('global.destination', item.Destination),
    Owner: account('global.owner', item.Owner),
    Amount: required('Amount', price(item, item.Amount)),
    notice: item.isSellOffer ? transferFee(item.NFTokenID, item.Account) : undefined,
    NFTokenID: nft(item.NFTokenID),
    Expiration: date('global.expireAfter', item.Expiration),
  }),

  // A single offer is shown open. With two or more, each starts closed, which keeps the list
  // short. The default for a missing array lets `map` and `length` work.
  NFTokenCancelOffer: ({ NFTokenOffers = [] }: offers.NFTokenCancelOffer): Told<offers.NFTokenCancelOffer> => ({
    NFTokenOffers: list(
      'global.tokenOffers',
      NFTokenOffers.map((id) => ({
        kind: 'offer',
        type: 'NFTokenOffer',
        id: String(id),
        isOpen: NFTokenOffers.length === 1,
      })),
    ),
  }),

  // A broker can accept a sell and a buy offer together, so both may be present, and both get the
  // direction of the same transaction. With just one of them, the other list holds `undefined` in
  // place of a row.
  NFTokenAcceptOffer: (item: offers.NFTokenAcceptOffer): Told<offers.NFTokenAcceptOffer> => ({
    NFTokenSellOffer: list('global.sellOffer', [accepted(item.NFTokenSellOffer, directionOf(item))]),
    NFTokenBuyOffer: list('global.buyOffer', [accepted(item.NFTokenBuyOffer, directionOf(item))]),
    NFTokenBrokerFee: amount('global.brokerFee', item.NFTokenBrokerFee),
  }),

  URITokenMint: (item: uriTokens.URITokenMint): Told<uriTokens.URITokenMint> => ({
    URI: text('global.uri', item.URI),
    Digest: text('global.digest', item.Digest),
    Amount: price(item, item.Amount),
    Destination: account('global.destination', item.Destination),
  }),

  URITokenBurn: ({ URITokenID }: uriTokens.URITokenBurn): Told<uriTokens.URITokenBurn> => ({
    URITokenID: uriToken(URITokenID),
    notice: cannotBeUndone(),
  }),

  URITokenBuy: (item: uriTokens.URITokenBuy): Told<uriTokens.URITokenBuy> => ({
    URITokenID: uriToken(item.URITokenID, true),
    Amount: required('Amount', price(item, item.Amount)),
  }),

  URITokenCreateSellOffer: (item: uriTokens.URITokenCreateSellOffer): Told<uriTokens.URITokenCreateSellOffer> => ({
    URITokenID: uriToken(item.URITokenID),
    Destination: account('global.destination', item.Destination),
    Amount: required('Amount', price(item, item.Amount)),
  }),

  // A URI token is on sale by a field of its own and has no separate offer object, so the ID of
  // the token stands for the offer.
  URITokenCancelSellOffer: (item: uriTokens.URITokenCancelSellOffer): Told<uriTokens.URITokenCancelSellOffer> => ({
    URITokenID: list('global.uriTokenOffer', [
      item.URITokenID ? { kind: 'offer', type: 'URIToken', id: item.URITokenID, isOpen: true } : undefined,
    ]),
  }),

  Remit: (item: Remit): Told<Remit> => {
    // `Object(undefined)` is an empty object, so a remittance that mints nothing can be
    // destructured too. The box below checks `item.MintURIToken` itself, or it would appear
    // without content.
    const { URI, Digest, Flags } = Object(item.MintURIToken);
    return {
      Destination: account('global.destination', item.Destination, item.DestinationTag),
      Amounts: list(
        'events.amounts',
        item.Amounts?.map((each) => amount('events.amounts', each)),
      ),
      URITokenIDs: list(
        'events.uriTokenIDs',
        item.URITokenIDs?.map((id) => uriToken(String(id))),
      ),
      MintURIToken: list('events.mintURIToken', [
        item.MintURIToken && box([text('global.uri', URI), text('global.digest', Digest), text('global.flags', Flags)]),
      ]),
      Blob: blob(item.Blob),
      Inform: account('global.inform', item.Inform),
      InvoiceID: text('global.invoiceID', item.InvoiceID),
    };
  },

  // Nothing is read from the transaction. The row asks for an explainer about hooks in place of a
  // list of fields.
  SetHook: (_: plain.SetHook): Told<plain.SetHook> => ({ notice: { kind: 'hooks' } }),

  // An empty `InvoiceID` is turned into `undefined`, because an empty text would still make a row.
  // The templates for credentials do the same with their type.
  Invoke: ({ Blob, Destination, InvoiceID }: Invoke): Told<Invoke> => ({
    Blob: text('global.blob', Blob),
    Destination: account('global.destination', Destination),
    InvoiceID: text('global.invoiceID', InvoiceID || undefined),
  }),

  ClaimReward: ({ Issuer }: ClaimReward): Told<ClaimReward> => ({ Issuer: account('global.issuer', Issuer) }),

  Import: ({ Blob, Issuer }: Import): Told<Import> => ({
    Blob: blob(Blob),
    Issuer: account('global.issuer', Issuer),
  }),

  CredentialCreate: (item: plain.CredentialCreate): Told<plain.CredentialCreate> => ({
    Subject: account('global.subject', item.Subject),
    CredentialType: text('global.credentialType', item.CredentialType || undefined),
    URI: text('global.uri', item.URI || undefined),
    Expiration: date('global.expireAfter', item.Expiration),
  }),

  CredentialAccept: ({ Issuer, CredentialType }: plain.CredentialAccept): Told<plain.CredentialAccept> => ({
    Issuer: account('global.issuer', Issuer),
    CredentialType: text('global.credentialType', CredentialType || undefined),
  }),

  CredentialDelete: ({ Subject, Issuer, CredentialType }: plain.CredentialDelete): Told<plain.CredentialDelete> => ({
    Subject: account('global.subject', Subject),
    Issuer: account('global.issuer', Issuer),
    CredentialType: text('global.credentialType', CredentialType || undefined),
  }),

  // Each remark is one row of chips: its name, its value, then the names of its flags. The example
  // 6E with the value 76 and `tfImmutable` set reads "6E : 76 : tfImmutable".
  SetRemarks: ({ ObjectID, Remarks }: plain.SetRemarks): Told<plain.SetRemarks> => ({
    ObjectID: text('global.objectID', ObjectID),
    Remarks: list(
      'global.remarks',
      Remarks?.map(({ RemarkName, RemarkValue, Flags }) => {
        // The flags are an object of names and booleans, of which the set ones are kept. `Object`
        // makes a remark without flags give an empty list instead of an error.
        const names = Object.entries(Object(Flags)).flatMap(([name, isSet]) => (isSet ? [name] : []));
        // Without a value, the ledger deletes the remark.
        return chips([RemarkName, RemarkValue || Localize.t('global.empty'), ...names]);
      }),
    ),
  }),
};
