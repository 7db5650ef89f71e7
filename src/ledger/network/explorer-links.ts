/**
 * The web pages that show accounts and transactions of the present network.
 */
import { WebLinks } from '#/base/endpoints';
import { NetworkService } from './network-service';

const linkTo = (id: string) => `${WebLinks.ExplorerProxy}/${NetworkService.getNetworkId()}/${id}`;

export const GetAccountLink = (address: string): string => linkTo(address);

/** `id` is the transaction's hash or its short id. */
export const GetTransactionLink = (id: string): string => linkTo(id);
