/**
 * Transactions for offers to buy or sell NFTs.
 */
import { term } from '#/base/foreign-text';
import {
  amountWords,
  dateWords,
  direction,
  type Explanation,
  factor,
  hasFailed,
  line,
  quantity,
} from '#/ledger/model/explanation';
import { AccountID, Amount, Hash256, RippleTime, STArray } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { NFTokenOffer } from '#/ledger/model/objects/nftoken-offer';
import { transaction } from '#/ledger/model/transaction';

const SELL = 1;

export class NFTokenCreateOffer extends transaction('NFTokenCreateOffer', {
  Amount,
  NFTokenID: Hash256,
  /** The owner of the NFT, in an offer to buy it. */
  Owner: AccountID,
  Destination: AccountID,
  Expiration: RippleTime,
}) {
  get isSellOffer(): boolean {
    // Without the bit it is an offer to buy. This is also the result if `Flags` is missing,
    // because NaN counts as 0 in a bitwise test.
    return (Number(this._tx.Flags) & SELL) !== 0;
  }
}

export const NFTokenCreateOfferInfo: Explanation<NFTokenCreateOffer> = {
  label: 'events.createNFTOffer',

  lines: (item) => [
    line(item.isSellOffer ? 'events.nftOfferSellExplain' : 'events.nftOfferBuyExplain', {
      address: item.Account,
      tokenID: item.NFTokenID,
      ...amountWords(item.Amount),
    }),
    line('events.theNftOwnerIs', { address: item.Owner }),
    line('events.thisNftOfferMayOnlyBeAcceptedBy', { address: item.Destination }),
    line('events.theOfferExpiresAtUnlessCanceledOrAccepted', { expiration: dateWords(item.Expiration) }),
  ],

  // In an offer to buy, the destination is not the owner of the NFT but the only account that may
  // accept the offer. The owner appears in the lines instead.
  end: ({ Destination }) => ({ address: Destination }),

  factor(item, viewer) {
    const { isSellOffer, Account, Owner, Destination, Amount } = item;
    // Money goes the opposite way to the NFT. If A offers to sell to B for 10, B is the payer and
    // A the payee. If A offers to buy from the owner C, A is the payer and C the payee. An offer
    // to sell that is open to anybody has no payer yet.
    const sides = isSellOffer ? { payer: Destination, payee: Account } : { payer: Account, payee: Owner };
    return [factor(Amount, 'POTENTIAL_EFFECT', direction(viewer, sides))];
  },

  assets: ({ NFTokenID }) => (NFTokenID ? [{ type: 'NFToken', nfTokenId: NFTokenID }] : []),
};

/** Accepts an offer to sell or an offer to buy. A broker accepts one of each and keeps the difference. */
export class NFTokenAcceptOffer extends transaction('NFTokenAcceptOffer', {
  NFTokenSellOffer: Hash256,
  NFTokenBuyOffer: Hash256,
  NFTokenBrokerFee: Amount,
}) {
  get SellOffer(): NFTokenOffer | undefined {
    return this.accepted(this.NFTokenSellOffer);
  }

  get BuyOffer(): NFTokenOffer | undefined {
    return this.accepted(this.NFTokenBuyOffer);
  }

  /** Returns the offer with the price that the buyer pays. If there are two, that is the offer to buy. */
  get Offer(): NFTokenOffer | undefined {
    return this.BuyOffer ?? this.SellOffer;
  }

  get Buyer(): string | undefined {
    // Asks for the id and not for the offer itself. If an offer to buy is named but can't be
    // found, the buyer is unknown, and the sender must not take that place. With only an offer to
    // sell, the sender is the buyer.
    return this.NFTokenBuyOffer ? this.BuyOffer?.Owner : this.Account;
  }

  get Seller(): string | undefined {
    // Mirrors `Buyer`. If a broker B joins an offer to sell from S with an offer to buy from U,
    // the seller is S and the buyer is U, and B is neither.
    return this.NFTokenSellOffer ? this.SellOffer?.Owner : this.Account;
  }

  /** The metadata contains the offer after a success, or if the ledger removed it because it had expired. */
  private accepted(id = ''): NFTokenOffer | undefined {
    const node = this.Meta.nodes.find(({ diffType, LedgerIndex }) => diffType === 'DeletedNode' && LedgerIndex === id);
    // The deleted entry comes first. After most failures the metadata has none, and then the entry
    // is looked up by its index in `NamedEntries`. If that has none either, the result is
    // `undefined`, and callers have to expect this.
    const entry = node?.fields ?? this.NamedEntries.get(id);
    // Every read of `SellOffer`, `BuyOffer` or `Offer` builds a new object, so two reads are never
    // identical.
    return entry && new NFTokenOffer({ ...entry });
  }
}

export const NFTokenAcceptOfferInfo: Explanation<NFTokenAcceptOffer> = {
  label: 'events.acceptNFTOffer',

  lines(item) {
    const { Account, NFTokenSellOffer, NFTokenBuyOffer, SellOffer, BuyOffer, NFTokenBrokerFee } = item;
    const terms = ({ NFTokenID, Amount }: NFTokenOffer) => ({ tokenID: NFTokenID, ...amountWords(Amount) });
    const fee = line('events.nftAcceptOfferBrokerFee', {
      brokerFee: quantity(NFTokenBrokerFee?.value),
      currency: NormalizeCurrencyCode(NFTokenBrokerFee?.currency),
    });
    // A broker gets neither the NFT nor its price, and after a failure nobody does.
    if ((SellOffer && BuyOffer) || hasFailed(item)) {
      // Each offer is told from the side of its own owner and with its own price. With 90 asked
      // and 100 bid, the lines name both amounts.
      return [
        SellOffer && line('events.nftOfferSellExplain', { address: SellOffer.Owner, ...terms(SellOffer) }),
        BuyOffer && line('events.nftOfferBuyExplain', { address: BuyOffer.Owner, ...terms(BuyOffer) }),
        fee,
      ];
    }
    const accepted = { address: Account, offerID: NFTokenBuyOffer ?? NFTokenSellOffer };
    // The words describe what the sender does, so they are the opposite of the offer: whoever
    // accepts an offer to sell buys, and whoever accepts an offer to buy sells.
    return [
      SellOffer && line('events.nftAcceptOfferBuyExplanation', { ...accepted, ...terms(SellOffer) }),
      BuyOffer && line('events.nftAcceptOfferSellExplanation', { ...accepted, ...terms(BuyOffer) }),
      fee,
    ];
  },

  start: ({ Buyer }) => ({ address: Buyer }),
  end: ({ Seller }) => ({ address: Seller }),

  // The viewer is compared with the buyer and the seller, not with the sender, who may be a
  // broker. The amount is the price of `Offer`, so with 90 asked and 100 bid it is 100.
  factor: ({ Buyer, Seller, Offer }, viewer) => [
    factor(Offer?.Amount, 'IMMEDIATE_EFFECT', direction(viewer, { payer: Buyer, payee: Seller })),
  ],

  assets: ({ Offer }) => (Offer?.NFTokenID ? [{ type: 'NFToken', nfTokenId: Offer.NFTokenID }] : []),
};

export class NFTokenCancelOffer extends transaction('NFTokenCancelOffer', { NFTokenOffers: STArray }) {}

export const NFTokenCancelOfferInfo: Explanation<NFTokenCancelOffer> = {
  label: 'events.cancelNFTOffer',
  // Every offer in the list gets a line of its own after the sentence. If the list is missing,
  // only the sentence remains.
  lines: ({ Account: address, NFTokenOffers = [] }) => [
    line('events.theTransactionWillCancelNftOffer', { address }),
    ...NFTokenOffers.map(term),
  ],
};
