/**
 * A refusal of the ledger doesn't end a signed transaction: whoever has asked for it can submit it again until it expires.
 */
import { Localize } from '#/base/localize';
import type { SignableTransaction } from '#/ledger/model/factory';
import type { Payload } from '#/services/payload/payload';
import { dateOfLedger } from './ledger-date';

/** It is no valid transaction, and will never be one. What is disabled may come. */
const malformed = /^(tem(?!DISABLED)|invalidTransaction$)/;

/** Nothing once it is in a ledger or has expired, when no ledger can take it, or when nobody else has it. */
export function heldSignature(payload: Payload, transaction: SignableTransaction): string | undefined {
  if (!payload.isSigned() || transaction.TransactionResult.code) return undefined;
  if (malformed.test(transaction.FinalResult.code ?? '')) return undefined;
  const date = dateOfLedger(transaction.LastLedgerSequence ?? 0);
  return date && Localize.t('payload.signedTransactionStaysValid', { date });
}
