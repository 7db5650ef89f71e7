/**
 * Lists of the ledger that come in pages.
 */
import type { Message } from '#/platform/ledger-client';
import { NetworkService } from './network-service';
import { recordOf } from './reply';

export const PAGE = 200;

/** All pages, each in front of those before. Rejects unless all of them are known; an unknown account has none. */
export async function pagesOf(request: Message, member: string): Promise<Message[]> {
  const network = NetworkService.getNetwork();
  const seen = new Set<string>();
  let entries: Message[] = [];
  let marker: unknown;
  while (true) {
    const reply = await NetworkService.ask(marker === undefined ? request : { ...request, marker });
    if ('error' in reply) return [];
    const page = reply[member];
    if (!Array.isArray(page)) throw new Error(`The node told no ${member}.`);
    entries = [...page.map(recordOf), ...entries];
    marker = reply.marker;
    const key = JSON.stringify(marker);
    if (!marker || seen.has(key)) return entries;
    seen.add(key);
    if (NetworkService.getNetwork() !== network) throw new Error('The network was switched.');
  }
}

export function objectsOf(account: string, options: Message): Promise<Message[]> {
  const request = { command: 'account_objects', account, ledger_index: 'validated', limit: PAGE };
  return pagesOf({ ...request, ...options }, 'account_objects');
}
