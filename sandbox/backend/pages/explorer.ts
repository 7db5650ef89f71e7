/**
 * Shows the ledger's data for an address, the hash of a transaction, or its short id.
 */
import { networks } from '../../ledger/network-rules';
import type { State } from '../call';
import { escapeText, type Page } from './frame';

export function renderLedgerEntry({ ledger }: State, networkId: number, id: string): Page {
  // An unknown network leaves `key` undefined. The next two lines pass that on, so the page says
  // that there is nothing instead of failing.
  const key = networks.find((network) => network.id === networkId)?.key;
  const known = key && ledger?.node.ledger(key);
  const found = known ? (transaction(known, id) ?? account(known, id)) : undefined;
  const content = found
    ? `<pre>${escapeText(JSON.stringify(found, null, 2))}</pre>`
    : '<p>There is nothing under this name. If it has just been sent, try again in a few seconds.</p>';
  // The title stays unescaped here because renderPage escapes it; doing it twice would show
  // "&amp;" for "&". The body gets no such treatment there.
  return { title: id, body: `<main><h1>${escapeText(id)}</h1>${content}</main>` };
}

type Ledger = ReturnType<NonNullable<State['ledger']>['node']['ledger']>;

function transaction({ transactions }: Ledger, id: string): object | undefined {
  // The hash is the map's key. A short id needs a walk through all transactions.
  const found = transactions.get(id) ?? [...transactions.values()].find(({ ctid }) => ctid === id);
  return found && { ledger: found.ledger.index, transaction: found.tx, metadata: found.meta };
}

function account({ entries }: Ledger, address: string): object | undefined {
  const found = [...entries.values()].filter((entry) => 'Account' in entry && entry.Account === address);
  // An empty array is truthy, so it would be shown as "[]" instead of the message.
  return found.length > 0 ? found : undefined;
}
