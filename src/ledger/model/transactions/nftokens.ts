/**
 * Transactions for NFTs, which are unique tokens.
 */
import { Localize } from '#/base/localize';
import { numberOf } from '#/base/unknown';
import {
  amountWords,
  dateWords,
  direction,
  type Explanation,
  factor,
  line,
  phrase,
  quantity,
} from '#/ledger/model/explanation';
import { AccountID, Amount, Blob, Hash256, type Json, RippleTime, TransferFee, UInt32 } from '#/ledger/model/fields';
import { EncodeNFTokenID } from '#/ledger/model/identifiers';
import { transaction } from '#/ledger/model/transaction';
import { readableHex } from './words';

export class NFTokenMint extends transaction('NFTokenMint', {
  NFTokenTaxon: UInt32,
  Issuer: AccountID,
  TransferFee,
  URI: Blob,
  /** If this is set, the new NFT is offered for sale at once. */
  Amount,
  Destination: AccountID,
  Expiration: RippleTime,
}) {
  /** `undefined` until the NFT exists. Some nodes don't send it, so it is calculated then. */
  get NFTokenID(): string | undefined {
    const { nftoken_id } = this._meta;
    if (typeof nftoken_id === 'string' && nftoken_id) return nftoken_id;
    const issuer = this.Issuer || this.Account;
    const sequence = issuer && this.TransactionResult.success ? this.mintedBefore(issuer) : undefined;
    if (!issuer || sequence === undefined) return undefined;
    const [flags, fee] = [numberOf(this._tx.Flags), numberOf(this._tx.TransferFee)];
    return EncodeNFTokenID(issuer, sequence, flags, fee, this.NFTokenTaxon);
  }

  /** The number of NFTs that the issuer had made before. The new id contains it. */
  private mintedBefore(issuer: string): number | undefined {
    const account = this.Meta.nodes.find(
      ({ LedgerEntryType, fields }) => LedgerEntryType === 'AccountRoot' && fields.Account === issuer,
    );
    if (!account) return undefined;
    const { fields, PreviousFields } = account;
    // For the issuer's first NFT, there is no former value.
    const before = numberOf(PreviousFields.MintedNFTokens) ?? (fields.MintedNFTokens === 1 ? 0 : undefined);
    const first = numberOf(PreviousFields.FirstNFTokenSequence) || numberOf(fields.FirstNFTokenSequence) || 0;
    return before === undefined ? undefined : before + first;
  }
}

export const NFTokenMintInfo: Explanation<NFTokenMint> = {
  label: 'events.mintNFT',

  lines: ({ Account, NFTokenID: tokenID, TransferFee, NFTokenTaxon, Amount, Destination, Expiration }) => [
    line('events.theTokenIdIs', { tokenID }),
    line('events.theTokenHasATransferFee', { transferFee: quantity(TransferFee) }),
    line('events.theTokenTaxonForThisTokenIs', { taxon: NFTokenTaxon }),
    line('events.nftOfferSellExplain', {
      address: Account,
      tokenID,
      ...amountWords(Amount),
    }),
    line('events.thisNftOfferMayOnlyBeAcceptedBy', { address: Destination }),
    line('events.theOfferExpiresAtUnlessCanceledOrAccepted', { expiration: dateWords(Expiration) }),
  ],

  through: ({ Account, Issuer }) => (Issuer && Issuer !== Account ? { address: Issuer } : undefined),
  end: ({ Destination }) => ({ address: Destination }),

  factor(item, viewer) {
    const { Account: payee, Destination: payer, Issuer, Amount } = item;
    // The artist doesn't pay when his minter offers the token to anybody.
    const isArtist = viewer === Issuer && viewer !== payee && viewer !== payer;
    const action = isArtist ? undefined : direction(viewer, { payer, payee });
    return [factor(Amount, 'POTENTIAL_EFFECT', action)];
  },

  assets: ({ NFTokenID }) => (NFTokenID ? [{ type: 'NFToken', nfTokenId: NFTokenID }] : []),
};

export class NFTokenModify extends transaction('NFTokenModify', { NFTokenID: Hash256, Owner: AccountID, URI: Blob }) {
  /** If the owner is the sender, the ledger refuses the member. */
  override get JsonForSigning(): Json {
    const { Owner, ...others } = super.JsonForSigning;
    return Owner === undefined || Owner === this.Account ? others : { ...others, Owner };
  }
}

export const NFTokenModifyInfo: Explanation<NFTokenModify> = {
  label: 'events.modifyNFT',
  lines: ({ NFTokenID: tokenID, URI }) => [
    // Without a new URI, the ledger deletes the old one.
    line('events.nfTokenModifyExplain', { tokenID, uri: URI ? readableHex(URI) : phrase(Localize.t('global.empty')) }),
  ],
  end: ({ Owner }) => ({ address: Owner }),
};

export class NFTokenBurn extends transaction('NFTokenBurn', { NFTokenID: Hash256, Owner: AccountID }) {}

export const NFTokenBurnInfo: Explanation<NFTokenBurn> = {
  label: 'events.burnNFT',
  lines: ({ NFTokenID: tokenID }) => [line('events.nfTokenBurnExplain', { tokenID })],
};
