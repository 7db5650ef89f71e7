/**
 * Finds out who gets something by the signature of a transaction: money, tokens and things, or a right over the account.
 * People are warned of them before they sign, and read beside the passcode who it is.
 */
import { numberOf, recordOf } from '#/base/unknown';
import { needed } from '#/base/within';
import { LedgerService } from '#/ledger/network/ledger-service';
import type { BaseTransaction } from './transaction';
import { outlayOf, type Receiver } from './transactions/outlay';

/**
 * Lists the receivers, the most important one first. Whoever is only named by an entry that wasn't loaded is left out:
 * `findReceivers` loads them.
 */
export function receiversOf(transaction: BaseTransaction): Receiver[] {
  const { receivers = [] } = outlayOf(transaction);
  return receivers.flatMap((found): Receiver[] => {
    if ('address' in found) return [found];
    const entry = transaction.NamedEntries.get(found.index ?? '');
    const address = entry?.[found.member];
    const tag = found.member === 'Destination' ? numberOf(entry?.DestinationTag) : undefined;
    return address ? [{ address: String(address), gets: found.gets, tag }] : [];
  });
}

/** Does the same, after it has loaded what the transaction only names. Rejects if the node doesn't answer. */
export async function findReceivers(transaction: BaseTransaction): Promise<Receiver[]> {
  const { NamedEntries } = transaction;
  const { receivers = [] } = outlayOf(transaction);
  const named = receivers.flatMap((found) => ('index' in found && found.index) || []);
  // If the ledger has no such entry, it refuses the transaction, and nobody gets anything.
  const load = async (index: string) =>
    NamedEntries.set(index, recordOf((await LedgerService.getLedgerEntry({ index })).node));
  await needed(Promise.all(named.filter((index) => !NamedEntries.has(index)).map(load)));
  return receiversOf(transaction);
}
