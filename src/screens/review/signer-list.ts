/**
 * Loads the signer list of an account. If several people sign, the ledger only counts those on this list.
 */
import { recordOf, recordsOf, textOf } from '#/base/unknown';
import { objectsOf } from '#/ledger/network/pages';

/** Returns an empty array if the account has no signer list. */
export async function listedSigners(account: string): Promise<(string | undefined)[]> {
  const lists = await objectsOf(account, { type: 'signer_list' });
  const entries = lists.flatMap(({ SignerEntries }) => recordsOf(SignerEntries));
  return entries.map(({ SignerEntry }) => textOf(recordOf(SignerEntry).Account));
}
