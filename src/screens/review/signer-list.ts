/**
 * Of several signers, the ledger counts only those that are on the account's list.
 */
import { recordOf, recordsOf, textOf } from '#/base/unknown';
import { objectsOf } from '#/ledger/network/pages';

/** None where the account has no list. */
export async function listedSigners(account: string): Promise<(string | undefined)[]> {
  const lists = await objectsOf(account, { type: 'signer_list' });
  const entries = lists.flatMap(({ SignerEntries }) => recordsOf(SignerEntries));
  return entries.map(({ SignerEntry }) => textOf(recordOf(SignerEntry).Account));
}
