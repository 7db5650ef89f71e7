/**
 * A URI token. It is for sale if it has an amount.
 */
import { Localize } from '#/base/localize';
import { type AssetDetails, amountWords, direction, type Explanation, factor, line } from '#/ledger/model/explanation';
import { AccountID, Amount, Blob, Hash256, RippleTime } from '#/ledger/model/fields';
import { ledgerObject } from './ledger-object';

/**
 * There is no `Expiration` field, so `Expiry` is `undefined` and `isExpired` stays false.
 */
export class URIToken extends ledgerObject('URIToken', {
  Owner: AccountID,
  Destination: AccountID,
  Amount,
  Issuer: AccountID,
  URI: Blob,
  Digest: Hash256,
  /** Added by the backend: when the offer was first seen. */
  LedgerCloseTime: RippleTime,
}) {
  /**
   * `salePrice` and `tokenOf` read `Account`, so this alias lets them take the object as it is.
   */
  get Account(): string | undefined {
    return this.Owner;
  }

  /**
   * Without an expiry, the inherited date would be `undefined`, and the token would have no date
   * to be sorted by.
   */
  override get Date(): string | undefined {
    return this.LedgerCloseTime;
  }

  /**
   * The token's id is the index of its ledger entry, not a field of it.
   */
  get URITokenID(): string | undefined {
    return this.Index;
  }
}

export const URITokenInfo: Explanation<URIToken> = {
  // Without a `Destination` the token is shown under its plain name, even if it has an amount.
  // Otherwise the text depends on whether the viewer is the one who may buy.
  label({ Destination }, viewer) {
    if (!Destination) return Localize.t('global.uritoken');
    return Localize.t(viewer === Destination ? 'events.uriTokenOfferedToYou' : 'events.sellURIToken');
  },

  lines: ({ Owner: address, URITokenID: uriToken, Amount, Destination }) => [
    line('events.uriTokenSellOfferExplain', {
      address,
      uriToken,
      ...amountWords(Amount),
    }),
    line('events.theUriTokenOwnerIs', { address }),
    line('events.thisUriTokenOfferCanOnlyBeAcceptedBy', { address: Destination }),
  ],

  end: ({ Destination }) => ({ address: Destination }),

  factor: salePrice,
  assets: tokenOf,
};

/**
 * Asks for just three members, so anything that has them can be passed to `salePrice`.
 */
type Sale = Pick<URIToken, 'Account' | 'Destination' | 'Amount'>;

/** If the offer has failed, nobody will pay. */
export function salePrice({ Account: payee, Destination: payer, Amount }: Sale, viewer: string) {
  // The owner is paid and `Destination` pays. It is a potential effect, because the sale still has
  // to be accepted.
  return [factor(Amount, 'POTENTIAL_EFFECT', direction(viewer, { payer, payee }))];
}

/**
 * Both parts are needed to identify the token. If one is missing, the list is empty instead of
 * holding half an asset.
 */
export function tokenOf({ Account: owner, URITokenID }: { Account?: string; URITokenID?: string }): AssetDetails[] {
  return owner && URITokenID ? [{ type: 'URIToken', owner, uriTokenId: URITokenID }] : [];
}
