/**
 * The Kiplets that do something with one token: the maker's own exchanges it, that of the token's issuer takes deposits and
 * pays out.
 */
import { AppConfig } from '#/base/constants';
import { Localize } from '#/base/localize';
import { openKiplet } from '#/services/kiplets/open-kiplet';
import { KipletOrigin } from '#/services/payload/origins';
import type { Currency } from '#/storage/models/currency';

const paramsOf = ({ issuer, currencyCode }: Currency, action: string) => ({ issuer, asset: currencyCode, action });

export function openTokenSwap(currency: Currency): Promise<boolean> {
  const { swap } = AppConfig.kipletIdentifiers;
  return openKiplet({
    identifier: swap,
    origin: KipletOrigin.VORN,
    noSwitching: true,
    params: paramsOf(currency, 'SWAP'),
    altHeader: {
      left: { icon: 'IconChevronLeft', onPress: 'onClose' },
      center: { text: Localize.t('global.swap'), showNetworkLabel: true },
      right: {
        icon: 'IconTabBarSettingsSelected',
        iconSize: 25,
        onPress: 'navigateTo',
        onPressOptions: { kiplet: swap, pickSwapper: true },
      },
    },
  });
}

export const openIssuersKiplet = (currency: Currency, action: 'DEPOSIT' | 'WITHDRAW') =>
  openKiplet({
    identifier: currency.kipletIdentifier,
    origin: KipletOrigin.VORN,
    params: paramsOf(currency, action),
  });
