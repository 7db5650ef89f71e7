/**
 * Loads and shows an offer that the transaction only names.
 */
import type { ReactNode } from 'react';
import { Localize } from '#/base/localize';
import type { Json } from '#/ledger/model/fields';
import { DecodeNFTokenID } from '#/ledger/model/identifiers';
import { NFTokenOffer } from '#/ledger/model/objects/nftoken-offer';
import { URIToken } from '#/ledger/model/objects/uri-token';
import { LoadFailure } from '#/screens/components/load-failure';
import { ExpandableView, LoadingIndicator } from '#/ui/kit';
import { OnTint } from '#/ui/kit/on-tint';
import { useHold } from './holds';
import { account, amount, date, notice, type OfferRow, type Rows } from './rows';
import { TemplateStyles } from './styles';
import type { TemplateProps } from './template-props';
import { transferFee } from './types/things';
import { useNamedEntry } from './use-named-entry';

/**
 * Tested with `&`, so that other flags in the id don't matter: 9 & 1 is 1, but 8 & 1 is 0.
 */
const BURNABLE = 1;

/**
 * Has one builder for each `type` of an `OfferRow`, and the compiler demands an entry when a type
 * is added. The rows come back as a list, not under member names, because they describe the
 * ledger's entry. `RowList` thus doesn't count them as told members of the transaction.
 */
const offerRows: Record<OfferRow['type'], (entry: Json, offer: OfferRow, signer?: string) => Rows> = {
  // The fee row is left out for sell offers and for the signer's own offers, so it appears only
  // when the signer looks at somebody else's offer to buy.
  NFTokenOffer(entry, { direction = 'global.amount' }, signer) {
    const { Destination, Owner, Amount, NFTokenID: id, Expiration, isSellOffer } = new NFTokenOffer(entry);
    // An entry without an id skips the decoding, and then gets neither the token nor the notice.
    const isBurnable = id && DecodeNFTokenID(id).Flags & BURNABLE;
    return [
      account('global.destination', Destination),
      account('global.owner', Owner),
      amount(direction, Amount),
      isSellOffer || Owner === signer ? undefined : transferFee(id, signer),
      id ? { kind: 'nft', caption: Localize.t('global.nft'), id } : undefined,
      date('global.expireAfter', Expiration),
      isBurnable ? notice('info', Localize.t('payload.theIssuerCanBurnThisToken')) : undefined,
    ];
  },

  // Here the named entry is the token itself, so the whole object goes into the row and no id is
  // needed.
  URIToken(entry) {
    const object = new URIToken(entry);
    return [
      account('global.destination', object.Destination),
      account('global.owner', object.Owner),
      amount('global.amount', object.Amount),
      { kind: 'uriToken', caption: Localize.t('global.uritoken'), object },
    ];
  },
};

interface OfferViewerProps {
  offer: OfferRow;
  review: TemplateProps;
  /** Draws the rows. */
  children: (rows: Rows) => ReactNode;
}

/**
 * The rows are drawn by `children`, because `RowList` imports this component, and importing it
 * here would make a circle.
 */
export function OfferViewer({ offer, review, children }: OfferViewerProps) {
  const { state, entry, retry } = useNamedEntry(review, offer.type, offer.id);
  // If the offer must be seen, the slide stays held while it loads and also after a failure, until
  // a retry brings the entry. Other offers never hold it here.
  useHold(Boolean(offer.mustBeSeen) && !entry);
  return (
    <ExpandableView
      contentContainerStyle={entry && TemplateStyles.objectTemplateChildContainer}
      expanded={offer.isOpen}
      title={offer.id}
      titleStyle={TemplateStyles.value}
    >
      {state === 'loading' ? <LoadingIndicator /> : null}
      {entry ? (
        <OnTint value>{children(offerRows[offer.type](entry, offer, review.transaction.Account))}</OnTint>
      ) : null}
      {state === 'missing' || state === 'failed' ? (
        <LoadFailure flat label={Localize.t('payload.unableToFindTheOfferObject')} onRetry={retry} />
      ) : null}
    </ExpandableView>
  );
}
