/**
 * The number of an account's next transaction.
 *
 * The payment of a service fee follows its transaction at once and takes the next number, so others wait until a validated
 * ledger has it. To count on it would leave a gap if it got lost: what stands behind a gap may be paid later, beside what
 * the user has paid in its place.
 */
import { LedgerService } from './ledger-service';
import { NetworkService } from './network-service';

/** The latest of each account, settled once it has arrived or got lost. Another network has others. */
const serviceFees = new WeakMap<object, Map<string, Promise<unknown>>>();

function feesOfNetwork(): Map<string, Promise<unknown>> {
  const { connection = {} } = NetworkService;
  const fees = serviceFees.get(connection) ?? new Map<string, Promise<unknown>>();
  serviceFees.set(connection, fees);
  return fees;
}

/** Its transaction is in the ledger. */
export function submitServiceFee(account: string, blob: string, hash: string): void {
  const refusal = new Promise<void>((resolve) => {
    void LedgerService.submitTransaction(blob, hash).then(({ outcome }) => outcome === 'refused' && resolve());
  });
  // Not after the answer: that may get lost.
  feesOfNetwork().set(account, Promise.race([refusal, LedgerService.verifyTransaction(hash)]));
}

/** After an unconfirmed payment, the same number again: of the two, the ledger takes one. */
export async function getNextNumber(account: string): Promise<number> {
  await feesOfNetwork().get(account);
  return LedgerService.getAccountSequence(account);
}
