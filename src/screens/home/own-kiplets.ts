/**
 * Opens the Kiplets of the app's maker for the home screen. They run for the selected account and network. People can't
 * switch either of them there, except in the Kiplet that shows an NFT.
 */
import { AppConfig } from '#/base/constants';
import { Localize, type TranslationKey } from '#/base/localize';
import { openKiplet } from '#/services/kiplets/open-kiplet';
import { KipletOrigin } from '#/services/payload/origins';
import type { Account } from '#/storage/models/account';

const { swap, tokens, activateAccount, nftInfo } = AppConfig.kipletIdentifiers;

const origin = KipletOrigin.VORN;
const own = { origin, noSwitching: true };
const back = { icon: 'IconChevronLeft', onPress: 'onClose' } as const;
const titled = (text: TranslationKey) => ({ text: Localize.t(text), showNetworkLabel: true });

/** `params` selects a token. Without it, people choose both sides of the swap in the Kiplet. */
export const openSwapKiplet = (params?: Record<string, string>) =>
  openKiplet({
    ...own,
    identifier: swap,
    params,
    altHeader: {
      left: back,
      center: titled('global.swap'),
      right: {
        icon: 'IconTabBarSettingsSelected',
        iconSize: 25,
        onPress: 'navigateTo',
        onPressOptions: { kiplet: swap, pickSwapper: true },
      },
    },
  });

export const openTokensKiplet = () =>
  openKiplet({
    ...own,
    identifier: tokens,
    altHeader: { center: titled('global.assets'), right: { icon: 'IconX', onPress: 'onClose' } },
  });

export const openActivationKiplet = (account: Account, params: { numAccounts: number; cid?: string }) =>
  openKiplet({
    ...own,
    identifier: activateAccount,
    account,
    params,
    altHeader: { left: back, center: titled('global.activation') },
  });

export const openTokenInfoKiplet = (token: string) =>
  openKiplet({ origin, identifier: nftInfo, title: Localize.t('global.nft'), params: { token } });
