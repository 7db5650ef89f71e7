/**
 * The number of an account's next transaction.
 *
 * The payment of a service fee follows its transaction at once and takes the next number, so others wait until a validated
 * ledger has it. To count on it would leave a gap if it got lost: what stands behind a gap may be paid later, beside what
 * the user has paid in its place.
 */
import { LedgerService } from './ledger-service';
import { NetworkService } from './network-service';

interface ServiceFee {
  submission: ReturnType<typeof LedgerService.submitTransaction>;
  /** When it has either arrived or got lost, in milliseconds since 1970. */
  end: number;
}

const PATIENCE = 30_000;

/** The latest of each account, as long as the app stays with the network. */
const serviceFees = new WeakMap<object, Map<string, ServiceFee>>();

function feesOfNetwork(): Map<string, ServiceFee> {
  const { connection = {} } = NetworkService;
  const fees = serviceFees.get(connection) ?? new Map<string, ServiceFee>();
  serviceFees.set(connection, fees);
  return fees;
}

/** Its transaction is in the ledger. */
export function submitServiceFee(account: string, blob: string, hash?: string): void {
  const submission = LedgerService.submitTransaction(blob, hash);
  feesOfNetwork().set(account, { submission, end: Date.now() + PATIENCE });
}

async function isValidated(hash: string): Promise<boolean> {
  const transaction = await LedgerService.getTransaction(hash).catch(() => undefined);
  return transaction?.validated === true;
}

/** After an unconfirmed payment, the same number again: of the two, the ledger takes one. */
export async function getNextNumber(account: string): Promise<number> {
  const fee = feesOfNetwork().get(account);
  if (fee && Date.now() < fee.end) {
    const { outcome, hash } = await fee.submission;
    if (outcome !== 'refused' && !(await isValidated(hash))) await LedgerService.verifyTransaction(hash);
  }
  return LedgerService.getAccountSequence(account);
}
