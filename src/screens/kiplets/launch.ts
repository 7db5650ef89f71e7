/**
 * What the backend learns when a Kiplet is opened, and the page that it opens for that.
 */
import { StyleService } from '#/app/theme';
import { GetAppVersionCode } from '#/base/app-utils';
import { HOSTNAME } from '#/base/endpoints';
import { Localize } from '#/base/localize';
import { StringTypeCheck } from '#/base/strings';
import { BackendService } from '#/services/backend-service';
import type { KipletOrigin } from '#/services/payload/origins';
import type { Account } from '#/storage/models/account';
import type { Network } from '#/storage/models/network';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import type { WebViewProps } from '#/ui/kit';

/** Where the Kiplet was opened, and what it is to know from there. */
export interface Opening {
  origin?: KipletOrigin;
  originData?: object;
  /** Go into the request as they are. */
  params?: object;
}

export interface Launch extends Opening {
  identifier: string;
  account?: Account;
  network: Network;
  /** For this Kiplet alone, from whoever has led to it. */
  navigateData?: object;
  /** Of the first launch in this browser: by it the backend knows that this is the same visit. */
  firstToken?: string;
}

function requestOf({ origin, originData, params, account, network, navigateData, firstToken }: Launch): object {
  return {
    version: GetAppVersionCode(),
    locale: Localize.getCurrentLocale(),
    currency: CoreRepository.getAppCurrency(),
    style: StyleService.getCurrentTheme(),
    nodetype: network.key,
    nodewss: network.defaultNode?.endpoint,
    ...(origin && { origin: { type: origin, data: originData } }),
    ...params,
    ...(account && {
      account: account.address,
      accounttype: account.type,
      accountaccess: AccountRepository.isSignable(account) ? 'Full' : 'Readonly',
    }),
    ...(navigateData && { kipletNavigateData: navigateData }),
    ...(firstToken && { kipletNavigateData: { ...navigateData, __ott: firstToken } }),
  };
}

/** Without the list of networks nobody knows whether it can run. */
export async function findNetworks(identifier: string): Promise<string[]> {
  if (!StringTypeCheck.isValidKipletIdentifier(identifier)) throw new Error('Provided Kiplet identifier is not valid!');
  const { networks } = await BackendService.getKipletInfo(identifier);
  if (!networks) throw new Error('Unable to check for the Kiplet supported networks!');
  return networks;
}

export async function requestLaunch(launch: Launch) {
  const { ott, ...kiplet } = await BackendService.getKipletLaunchToken(launch.identifier, requestOf(launch));
  if (!StringTypeCheck.isValidUUID(ott)) throw new Error('Provided ott is not valid from response!');
  return { ...kiplet, ott };
}

/** The token is good for one page: another launch has another address. */
export function pageOf(id: string, ott: string): Pick<WebViewProps, 'source' | 'userAgent'> {
  const style = StyleService.getCurrentTheme().toUpperCase();
  return {
    source: {
      uri: `https://${HOSTNAME}/detect/kiplet:${id}?kipletToken=${ott}&kipletStyle=${style}`,
      headers: { 'X-OTT': ott },
    },
    userAgent: `vorn/kiplet:${GetAppVersionCode()} (ott:${ott})`,
  };
}
