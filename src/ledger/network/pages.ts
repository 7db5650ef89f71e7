/**
 * Lists of the ledger that come in pages.
 */
import type { Message } from '#/platform/ledger-client';
import { NetworkService } from './network-service';
import { errorOf, recordOf } from './reply';

export const PAGE = 200;

interface Pages {
  entries: Message[];
  /** Why entries are missing. */
  failure?: string;
}

/** All pages, each in front of those before. */
export async function pagesOf(request: Message, member: string): Promise<Pages> {
  const network = NetworkService.getNetwork();
  const seen = new Set<string>();
  let entries: Message[] = [];
  let marker: unknown;
  while (true) {
    const reply = await NetworkService.send(marker === undefined ? request : { ...request, marker });
    const page = reply[member];
    const failure = errorOf(reply) ?? (Array.isArray(page) ? undefined : `no ${member}`);
    if (failure || !Array.isArray(page)) return { entries, failure };
    entries = [...page.map(recordOf), ...entries];
    marker = reply.marker;
    const key = JSON.stringify(marker);
    if (!marker || seen.has(key)) return { entries };
    seen.add(key);
    if (NetworkService.getNetwork() !== network) throw new Error('The network was switched.');
  }
}

export function objectsOf(account: string, options: Message) {
  const request = { command: 'account_objects', account, ledger_index: 'validated', limit: PAGE };
  return pagesOf({ ...request, ...options }, 'account_objects');
}
