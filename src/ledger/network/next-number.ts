/**
 * Finds the sequence number for an account's next transaction.
 *
 * The payment of a service fee is submitted right after its transaction and uses the next number. Later transactions
 * wait until a validated ledger has that payment. If they took the number after it and the payment got lost, there
 * would be a gap: they could not be processed before the gap is filled, and people might pay a second time.
 */
import { LedgerService } from './ledger-service';
import { NetworkService } from './network-service';

/** The latest payment of each account. The promise settles when a ledger has the payment or it is lost. */
const serviceFees = new Map<string, Promise<unknown>>();

/** Networks have separate numbers. */
const keyOf = (account: string) => `${NetworkService.network?.key} ${account}`;

/** Milliseconds. A payment that isn't in a ledger by then is probably lost. */
const PATIENCE = 20_000;

/** Call it when a ledger has the transaction that the service fee is for. */
export function submitServiceFee(account: string, blob: string, hash: string): void {
  const refusal = new Promise<void>((resolve) => {
    void LedgerService.submitTransaction(blob, hash).then(({ outcome }) => outcome === 'refused' && resolve());
  });
  // Doesn't wait for the node's answer, because that may get lost.
  serviceFees.set(keyOf(account), Promise.race([refusal, LedgerService.verifyTransaction(hash, PATIENCE)]));
}

/** Resolves when the account's last service fee is in a ledger or counts as lost. */
export async function whenServiceFeeIsSettled(account: string): Promise<void> {
  await serviceFees.get(keyOf(account));
}

/** After an unconfirmed payment, this returns the same number again, so the ledger can accept only one of the two. */
export async function getNextNumber(account: string): Promise<number> {
  await whenServiceFeeIsSettled(account);
  return LedgerService.getAccountSequence(account);
}
