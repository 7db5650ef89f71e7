/**
 * Loads lists that the ledger returns in pages.
 */
import { recordOf } from '#/base/unknown';
import type { Message, SendOptions } from '#/platform/ledger-client';
import { NetworkService } from './network-service';
import { NodeRefusal } from './node-refusal';

export const PAGE = 200;
/** The number of pages without a pause. Lists that are only refreshed then give way to other requests. */
const MOST_IN_ROW = 20;

/**
 * Loads all pages from the same ledger. Later pages come first in the result. Rejects unless all pages could be loaded.
 * The list of an unknown account is empty.
 */
export async function pagesOf(
  request: Message,
  member: string,
  sending?: SendOptions,
  isSecondTry = false,
): Promise<Message[]> {
  const network = NetworkService.getNetwork();
  const seen = new Set<string>();
  let entries: Message[] = [];
  let marker: unknown;
  let ledger_index: unknown = 'validated';
  const canWait = () => seen.size >= MOST_IN_ROW || sending?.canWait?.() === true;
  while (true) {
    const isFirst = marker === undefined;
    const question = { ...request, ledger_index, ...(!isFirst && { marker }) };
    const reply = await NetworkService.ask(question, undefined, sending && { ...sending, canWait }).catch((failure) => {
      // The connection may have changed to another node, which doesn't know the marker, or the ledger may be too old by
      // now.
      const isRefused = failure instanceof NodeRefusal && (!failure.isPassing || failure.code === 'lgrNotFound');
      if (isFirst || isSecondTry || !isRefused) throw failure;
    });
    if (!reply) return pagesOf(request, member, sending, true);
    if ('error' in reply && isFirst) return [];
    const page = reply[member];
    if (!Array.isArray(page)) throw new Error(`The node told no ${member}.`);
    entries = [...page.map(recordOf), ...entries];
    marker = reply.marker;
    ledger_index = reply.ledger_index ?? ledger_index;
    const key = JSON.stringify(marker);
    if (!marker || seen.has(key)) return entries;
    seen.add(key);
    if (NetworkService.getNetwork() !== network) throw new Error('The network was switched.');
  }
}

export function objectsOf(account: string, options: Message, sending?: SendOptions): Promise<Message[]> {
  const request = { command: 'account_objects', account, limit: PAGE };
  return pagesOf({ ...request, ...options }, 'account_objects', sending);
}
