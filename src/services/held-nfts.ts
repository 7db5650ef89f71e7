/**
 * The NFTs that the user's accounts hold. An answer of the ledger is reused until an NFT may have moved.
 */
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import type { Message } from '#/platform/ledger-client';
import { AccountService } from './account-service';

const answers = new Map<string, Promise<Message[]>>();

/** Asks the ledger. Rejects unless all could be loaded. */
export function loadHeldNFTs(address: string): Promise<Message[]> {
  const answer = LedgerService.getAccountNFTs(address);
  answers.set(address, answer);
  answer.catch(() => answers.get(address) === answer && answers.delete(address));
  return answer;
}

/** Asks the ledger only if there is no answer that still holds. */
export const findHeldNFTs = (address: string): Promise<Message[]> => answers.get(address) ?? loadHeldNFTs(address);

AccountService.on('transaction', (_, addresses, changes) => {
  if (changes.hasTouchedNFTs()) for (const address of addresses) answers.delete(address);
});
const forget = () => answers.clear();
AccountService.on('gap', forget);
NetworkService.on('networkChange', forget);
