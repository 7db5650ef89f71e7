/**
 * Warns that a signed transaction isn't over when the ledger refuses it: the requester can submit it again until it
 * expires.
 */
import { Localize } from '#/base/localize';
import type { SignableTransaction } from '#/ledger/model/factory';
import { isUseless } from '#/ledger/network/submit-verdict';
import type { Payload } from '#/services/payload/payload';
import { dateOfLedger } from './ledger-date';

/**
 * Returns `undefined` if the transaction is in a ledger, has expired or can never succeed, and if the requester hasn't
 * got the signature.
 */
export function heldSignature(payload: Payload, transaction: SignableTransaction): string | undefined {
  if (!payload.isSigned() || transaction.TransactionResult.code) return undefined;
  if (isUseless(transaction.FinalResult.code)) return undefined;
  const date = dateOfLedger(transaction.LastLedgerSequence ?? 0);
  return date && Localize.t('payload.signedTransactionStaysValid', { date });
}
