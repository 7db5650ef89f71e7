/**
 * Remembers what was submitted. Without a result, people make the same payment or exchange again, also after a restart of
 * the app, although the first one may have arrived meanwhile. When they know that it has, it is forgotten.
 */
import { Preferences } from '#/base/preferences';
import { recordOf } from '#/base/unknown';
import { helpful } from '#/base/within';
import type { SignableTransaction } from '#/ledger/model/factory';
import { readAmount } from '#/ledger/model/fields/amount';
import { Overtaken } from '#/ledger/model/sign';
import { NEVER, type Pending, resultIn, searchResult } from '#/ledger/network/ledger-result';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { ledgerNow } from '#/platform/ledger-client/ledger-clock';

/** Earlier versions of the app only stored the hash. Without a result in the ledger, such an attempt counts as failed. */
interface Attempt extends Pending {
  /** See `paymentOf`. For other transactions, this is the hash. */
  payment: string;
  /** Milliseconds since 1970, by the ledger's clock, because the clock of the device may be wrong. */
  sentAt: number;
  /** `true` if a node or the ledger has refused it, so that people have read that it has failed. */
  isRefused?: boolean;
}

/**
 * Milliseconds. People who think that a payment has failed in the evening may try again in the morning. Later, they may
 * want the same coffee again.
 */
const MEMORY = 12 * 60 * 60_000;

/**
 * Returns what people would fill in again: who pays how much to whom, or for which token. Each quote of an exchange
 * changes the least that must arrive, so that doesn't count. Other transactions aren't compared.
 */
export function paymentOf({ JsonForSigning }: SignableTransaction, payer: string): string | undefined {
  const { TransactionType, Destination, DestinationTag, Amount, TakerGets, TakerPays } = JsonForSigning;
  if (TransactionType !== 'Payment' && TransactionType !== 'OfferCreate') return undefined;
  const { currency, issuer } = recordOf(TakerPays);
  const network = NetworkService.getNetwork().key;
  // Requests and the app's own forms write the members of a token's amount in different orders.
  const amount = readAmount(Amount ?? TakerGets);
  return JSON.stringify([network, payer, Destination, DestinationTag, amount, currency, issuer]);
}

/** The disk answers from memory, so nothing else changes the list before the caller has stored it again. */
async function findAttempts(): Promise<Attempt[]> {
  const attempts: Attempt[] = JSON.parse((await Preferences.get('SENT_PAYMENTS')) ?? '[]');
  return attempts.filter(({ sentAt }) => ledgerNow() - sentAt < MEMORY);
}

const keep = (attempts: Attempt[]): Promise<void> => Preferences.set('SENT_PAYMENTS', JSON.stringify(attempts));

/**
 * Call it before the submission of any transaction. Resolves when the attempt is saved: to `true` if the identical
 * transaction was sent before and may still arrive. It is identical if people repeat it before the next ledger closes.
 */
export async function rememberAttempt(pending: Pending, payment = pending.hash): Promise<boolean> {
  const { hash } = pending;
  const attempts = await findAttempts();
  const others = attempts.filter((attempt) => attempt.hash !== hash);
  const copy = attempts.find((attempt) => attempt.hash === hash);
  // The first copy may be in an earlier ledger.
  const { firstLedger } = copy ?? pending;
  await keep([...others, { ...pending, firstLedger, payment, sentAt: ledgerNow() }]);
  return copy !== undefined && !copy.isRefused;
}

/** Call it when people learn that the attempt has failed. It is still remembered, because a node may have been wrong. */
export async function noteFailure(hash?: string): Promise<void> {
  const attempts = await findAttempts();
  await keep(attempts.map((attempt) => (attempt.hash === hash ? { ...attempt, isRefused: true } : attempt)));
}

/** Call it when people know which attempt has arrived. From then on, the same payment is a new one. */
export async function forgetAttempts(payment?: string): Promise<void> {
  if (payment) await keep((await findAttempts()).filter((attempt) => attempt.payment !== payment));
}

/**
 * Rejects if an earlier attempt has arrived, or may still arrive beside the new one. `place` resolves to the sequence
 * number or ticket of the new one. The ledger accepts only one transaction with the same number or ticket.
 */
export async function checkEarlier(place: Promise<number | undefined>, payment?: string): Promise<void> {
  const earlier = (await findAttempts()).filter((attempt) => attempt.payment === payment);
  if (earlier.length === 0) return;
  const number = await place;
  const findResult = async (attempt: Attempt) => {
    const result = resultIn(await LedgerService.getTransaction(attempt.hash));
    const isHarmless = attempt.isRefused || (attempt.ticket || attempt.sequence) === number;
    return result ?? (isHarmless ? NEVER : helpful(searchResult(attempt)).catch(() => undefined));
  };
  const results = await Promise.all(earlier.map(findResult));
  if (results.some((result) => result === undefined || result === 'tesSUCCESS')) throw new Overtaken();
}
