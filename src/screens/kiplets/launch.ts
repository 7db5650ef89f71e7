/**
 * Builds the request with which the backend launches a Kiplet, and the address of the Kiplet's page.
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

/** Where people have opened the Kiplet, and the data that it gets from there. */
export interface KipletOpening {
  origin?: KipletOrigin;
  originData?: object;
  /** Additional members of the request. */
  params?: object;
}

export interface Launch extends KipletOpening {
  identifier: string;
  account?: Account;
  network: Network;
  /** Data from the Kiplet or link that has opened this one. */
  navigateData?: object;
  /** The token of the first launch in this browser. It tells the backend that this launch belongs to the same visit. */
  firstToken?: string;
}

function requestOf({ origin, originData, params, account, network, navigateData, firstToken }: Launch): object {
  return {
    version: GetAppVersionCode(),
    locale: Localize.getCurrentLocale(),
    currency: CoreRepository.getAppCurrency(),
    style: StyleService.getCurrentTheme(),
    ...(origin && { origin: { type: origin, data: originData } }),
    ...params,
    // A link may have any parameters. With another node, a stranger would see the account and invent its balance.
    nodetype: network.key,
    nodewss: network.defaultNode?.endpoint,
    ...(account && {
      account: account.address,
      accounttype: account.type,
      accountaccess: AccountRepository.isSignable(account) ? 'Full' : 'Readonly',
    }),
    ...(navigateData && { kipletNavigateData: navigateData }),
    ...(firstToken && { kipletNavigateData: { ...navigateData, __ott: firstToken } }),
  };
}

/** Finds the networks on which the Kiplet runs. Throws if the backend doesn't say. */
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

/** Each launch has its own address, because a token is only valid for one page. */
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
