/**
 * The table of all ledger objects that the app shows.
 */
import { type Families, family } from '#/ledger/model/family';
import type { LedgerObjectTypes } from '#/ledger/model/types';
import { Check, CheckInfo } from './check';
import { Escrow, EscrowInfo } from './escrow';
import { type BaseLedgerObject, LedgerObjectValidation } from './ledger-object';
import { NFTokenOffer, NFTokenOfferInfo } from './nftoken-offer';
import { Offer, OfferInfo } from './offer';
import { PayChannel, PayChannelInfo } from './pay-channel';
import { Ticket, TicketInfo } from './ticket';
import { URIToken, URITokenInfo } from './uri-token';

/**
 * Joins each class with its explanation and its validation, under the key that is also the `Type`
 * of its instances. A caller can thus go from an object's type to `explain` or `validate` without
 * knowing the class. The validation is the same for each entry and rejects whenever it is called,
 * so it must not be used as a check that can pass.
 */
export const LedgerObjects: Families<LedgerObjectTypes, BaseLedgerObject> = {
  Check: family(Check, CheckInfo, LedgerObjectValidation),
  Escrow: family(Escrow, EscrowInfo, LedgerObjectValidation),
  NFTokenOffer: family(NFTokenOffer, NFTokenOfferInfo, LedgerObjectValidation),
  Offer: family(Offer, OfferInfo, LedgerObjectValidation),
  PayChannel: family(PayChannel, PayChannelInfo, LedgerObjectValidation),
  Ticket: family(Ticket, TicketInfo, LedgerObjectValidation),
  URIToken: family(URIToken, URITokenInfo, LedgerObjectValidation),
};
