/**
 * Where accounts and transactions of the current network can be looked at in a browser.
 */
import { WebLinks } from '#/base/endpoints';
import { NetworkService } from './network-service';

const linkTo = (id: string) => `${WebLinks.ExplorerProxy}/${NetworkService.getNetworkId()}/${id}`;

export const GetAccountLink = (address: string): string => linkTo(address);

/** By its hash or its concise id. */
export const GetTransactionLink = (id: string): string => linkTo(id);
