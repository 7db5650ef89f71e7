/**
 * Transactions for URI tokens. Each of them has the address of its content, and is traded without an order book.
 */
import { Localize } from '#/base/localize';
import { amountWords, type Explanation, factor, hasFailed, line } from '#/ledger/model/explanation';
import { AccountID, Amount, Blob, Hash256 } from '#/ledger/model/fields';
import { salePrice, tokenOf } from '#/ledger/model/objects/uri-token';
import { transaction } from '#/ledger/model/transaction';
import { readableHex } from './words';

/**
 * Each class declares the fields of one transaction type, and the constant after it turns an
 * instance into what people read: a label, sentences, the other party if there is one, amounts and
 * tokens. All five get their tokens from `tokenOf`. Minting and offering share `salePrice` for the
 * amount, while buying builds its own factor, and burning and cancelling have none.
 */
export class URITokenMint extends transaction('URITokenMint', {
  URI: Blob,
  Digest: Hash256,
  Destination: AccountID,
  Amount,
}) {
  /** Only the metadata of a successful transaction contains it. */
  get URITokenID(): string | undefined {
    // A transaction without metadata has no nodes, so the search finds nothing and the result is
    // `undefined`.
    const token = this.Meta.nodes.findLast(
      ({ diffType, LedgerEntryType }) => diffType === 'CreatedNode' && LedgerEntryType === 'URIToken',
    );
    // The check of the type also covers the case that no token was found.
    return typeof token?.LedgerIndex === 'string' ? token.LedgerIndex : undefined;
  }
}

export const URITokenMintInfo: Explanation<URITokenMint> = {
  // A failed mint offers nothing to anybody, so its destination then gets the same label as other
  // viewers.
  label: (item, viewer) =>
    Localize.t(viewer === item.Destination && !hasFailed(item) ? 'events.uriTokenOfferedToYou' : 'events.mintURIToken'),
  // `readableHex` needs a text, so a token without a URI passes `undefined` on instead of calling
  // it.
  lines: ({ Amount, Destination: address, Digest: digest, URI }) => [
    line('events.uriTokenMintAmount', amountWords(Amount)),
    line('events.uriTokenDestinationExplain', { address }),
    line('events.theTokenHasADigest', { digest }),
    line('events.theURIForThisTokenIs', { uri: URI && readableHex(URI) }),
  ],
  end: ({ Destination }) => ({ address: Destination }),
  factor: salePrice,
  assets: tokenOf,
};

export class URITokenBurn extends transaction('URITokenBurn', { URITokenID: Hash256 }) {}

export const URITokenBurnInfo: Explanation<URITokenBurn> = {
  label: 'events.burnURIToken',
  lines: ({ URITokenID: tokenID }) => [line('events.uriTokenBurnExplain', { tokenID })],
  assets: tokenOf,
};

export class URITokenBuy extends transaction('URITokenBuy', { URITokenID: Hash256, Amount }) {}

export const URITokenBuyInfo: Explanation<URITokenBuy> = {
  label: 'events.buyURIToken',
  lines: (item) => [
    // If the transaction isn't in a ledger or has failed, nothing was paid.
    line(item.TransactionResult.success ? 'events.uriTokenBuyExplain' : 'events.uriTokenOfferBuyExplain', {
      address: item.Account,
      ...amountWords(item.Amount),
      tokenID: item.URITokenID,
    }),
  ],
  // The buyer pays within this transaction, so the price counts at once and doesn't depend on a
  // later sale.
  factor: ({ Amount }) => [factor(Amount, 'IMMEDIATE_EFFECT')],
  assets: tokenOf,
};

export class URITokenCreateSellOffer extends transaction('URITokenCreateSellOffer', {
  URITokenID: Hash256,
  Amount,
  Destination: AccountID,
}) {}

export const URITokenCreateSellOfferInfo: Explanation<URITokenCreateSellOffer> = {
  label: 'events.createURITokenSellOffer',
  // The key of the token differs between the sentences: `uriToken` here, `tokenID` for burning and
  // buying, `tokenId` for cancelling. Whoever copies a line has to adapt it.
  lines: ({ Account: address, URITokenID: uriToken, Amount, Destination }) => [
    line('events.uriTokenSellOfferExplain', {
      address,
      uriToken,
      ...amountWords(Amount),
    }),
    line('events.thisURITokenOfferMayOnlyBeAcceptedBy', { address: Destination }),
  ],
  // An offer that names no destination gives an `undefined` address here.
  end: ({ Destination }) => ({ address: Destination }),
  factor: salePrice,
  assets: tokenOf,
};

export class URITokenCancelSellOffer extends transaction('URITokenCancelSellOffer', { URITokenID: Hash256 }) {}

export const URITokenCancelSellOfferInfo: Explanation<URITokenCancelSellOffer> = {
  label: 'events.cancelURITokenSellOffer',
  lines: ({ Account: address, URITokenID: tokenId }) => [
    line('events.theTransactionWillCancelURITokenOffer', { address, tokenId }),
  ],
  assets: tokenOf,
};
