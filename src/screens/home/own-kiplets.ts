/**
 * The maker's own Kiplets that the home screen opens. They run for the account and the network in use, and all but the page
 * of an NFT offer to change neither.
 */
import { AppConfig } from '#/base/constants';
import { Localize } from '#/base/localize';
import { openKiplet } from '#/services/kiplets/open-kiplet';
import { KipletOrigin } from '#/services/payload/origins';
import type { Account } from '#/storage/models/account';

const { swap, tokens, activateAccount, nftInfo } = AppConfig.kipletIdentifiers;

const origin = KipletOrigin.VORN;
const own = { origin, noSwitching: true };
const back = { icon: 'IconChevronLeft', onPress: 'onClose' } as const;
const titled = (text: string) => ({ text: Localize.t(text), showNetworkLabel: true });

/** For a token, or to choose both sides there. */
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
