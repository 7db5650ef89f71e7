/**
 * Opens the Kiplets for one token. That of the app's maker swaps the token. That of the token's issuer takes deposits
 * and pays them out.
 */
import { openSwapKiplet } from '#/screens/home/own-kiplets';
import { openKiplet } from '#/services/kiplets/open-kiplet';
import { KipletOrigin } from '#/services/payload/origins';
import type { Currency } from '#/storage/models/currency';

const paramsOf = ({ issuer, currencyCode }: Currency, action: string) => ({ issuer, asset: currencyCode, action });

export const openTokenSwap = (currency: Currency) => openSwapKiplet(paramsOf(currency, 'SWAP'));

export const openIssuersKiplet = (currency: Currency, action: 'DEPOSIT' | 'WITHDRAW') =>
  openKiplet({
    identifier: currency.kipletIdentifier ?? '',
    origin: KipletOrigin.VORN,
    params: paramsOf(currency, action),
  });
