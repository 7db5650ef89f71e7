/**
 * Warns that a signed transaction isn't over when the ledger refuses it: the requester can submit it again until it
 * expires.
 */
import { Localize } from '#/base/localize';
import type { SignableTransaction } from '#/ledger/model/factory';
import type { Payload } from '#/services/payload/payload';
import { dateOfLedger } from './ledger-date';

/**
 * After these results, the transaction can never succeed: it is malformed, or its number or time is used up.
 * `temDISABLED` is different, because the network may enable the feature later.
 */
const useless = /^(tem(?!DISABLED)|invalidTransaction$|tef(PAST_SEQ|NO_TICKET|MAX_LEDGER)$)/;

/**
 * Returns `undefined` if the transaction is in a ledger, has expired or can never succeed, and if the requester hasn't
 * got the signature.
 */
export function heldSignature(payload: Payload, transaction: SignableTransaction): string | undefined {
  if (!payload.isSigned() || transaction.TransactionResult.code) return undefined;
  if (useless.test(transaction.FinalResult.code ?? '')) return undefined;
  const date = dateOfLedger(transaction.LastLedgerSequence ?? 0);
  return date && Localize.t('payload.signedTransactionStaysValid', { date });
}
