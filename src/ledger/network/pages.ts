/**
 * Lists of the ledger that come in pages.
 */
import { recordOf } from '#/base/unknown';
import type { Message, SendOptions } from '#/platform/ledger-client';
import { NetworkService } from './network-service';
import { NodeRefusal } from './node-refusal';

export const PAGE = 200;
/** The rest of a list that is only refreshed leaves the node time for other questions. */
const MOST_IN_ROW = 20;

/**
 * All pages, each in front of those before, of the ledger that was the latest when the first one was told. Rejects unless all
 * of them are known; an unknown account has none.
 */
export async function pagesOf(
  request: Message,
  member: string,
  sending?: SendOptions,
  isAnew = false,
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
      // Another node may have come in between, to which the marker says nothing, or the ledger has grown too old.
      const isRefused = failure instanceof NodeRefusal && (!failure.isPassing || failure.code === 'lgrNotFound');
      if (isFirst || isAnew || !isRefused) throw failure;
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
