/**
 * An offer to sell an NFT, or to buy one from its owner.
 */
import { Localize } from '#/base/localize';
import { amountWords, dateWords, direction, type Explanation, factor, line } from '#/ledger/model/explanation';
import { AccountID, Amount, Hash256, RippleTime, UInt64 } from '#/ledger/model/fields';
import { ledgerObject } from './ledger-object';

export class NFTokenOffer extends ledgerObject('NFTokenOffer', {
  /** The owner of the offer. In an offer to buy, the NFT belongs to somebody else. */
  Owner: AccountID,
  Amount,
  Destination: AccountID,
  Expiration: RippleTime,
  NFTokenID: Hash256,
  NFTokenOfferNode: UInt64,
}) {
  /**
   * The entry calls its owner `Owner`. This alias lets code that expects `Account` handle the
   * offer like other objects.
   */
  get Account(): string | undefined {
    return this.Owner;
  }

  /**
   * Tests the lowest bit of the raw flags: 1 is an offer to sell, 0 an offer to buy. Missing flags
   * become `NaN`, which the bit operation turns into 0, so they count as an offer to buy.
   */
  get isSellOffer(): boolean {
    return (Number(this._object.Flags) & 1) !== 0;
  }
}

export const NFTokenOfferInfo: Explanation<NFTokenOffer> = {
  // An offer to sell without a `Destination` is open to everybody, so each viewer but the owner
  // reads that it is offered to them.
  label({ isSellOffer, Owner, Destination }, viewer) {
    if (!isSellOffer) return Localize.t(viewer === Owner ? 'events.buyNFToken' : 'events.offerOnYouNFT');
    const isOfferedToViewer = viewer !== Owner && (!Destination || viewer === Destination);
    return Localize.t(isOfferedToViewer ? 'events.nftOfferedToYou' : 'events.sellNFToken');
  },

  // In an offer to buy, `Owner` is the bidder, so the line that names the NFT's owner is only for
  // offers to sell.
  lines: ({ isSellOffer, Owner: address, NFTokenID: tokenID, Amount, Destination, Expiration }) => [
    line(isSellOffer ? 'events.nftOfferSellExplain' : 'events.nftOfferBuyExplain', {
      address,
      tokenID,
      ...amountWords(Amount),
    }),
    isSellOffer ? line('events.theNftOwnerIs', { address }) : undefined,
    line('events.thisNftOfferMayOnlyBeAcceptedBy', { address: Destination }),
    line('events.theOfferExpiresAtUnlessCanceledOrAccepted', { expiration: dateWords(Expiration) }),
  ],

  end: ({ Destination }) => ({ address: Destination }),

  // The seller is paid by `Destination`, if there is one. A buyer pays, but the entry doesn't name
  // who receives it.
  factor: ({ isSellOffer, Owner, Destination, Amount }, viewer) => [
    factor(
      Amount,
      'POTENTIAL_EFFECT',
      direction(viewer, isSellOffer ? { payee: Owner, payer: Destination } : { payer: Owner }),
    ),
  ],

  assets: ({ NFTokenID }) => (NFTokenID ? [{ type: 'NFToken', nfTokenId: NFTokenID }] : []),
};
