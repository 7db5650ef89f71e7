/**
 * A refusal of the ledger doesn't end a signed transaction: whoever has asked for it can submit it again until it expires.
 */
import { Localize } from '#/base/localize';
import type { SignableTransaction } from '#/ledger/model/factory';
import type { Payload } from '#/services/payload/payload';
import { dateOfLedger } from './ledger-date';

/** It will never be a valid transaction, or its number or time is over. What is disabled may come. */
const useless = /^(tem(?!DISABLED)|invalidTransaction$|tef(PAST_SEQ|NO_TICKET|MAX_LEDGER)$)/;

/** Nothing once it is in a ledger or has expired, when no ledger can take it, or when nobody else has it. */
export function heldSignature(payload: Payload, transaction: SignableTransaction): string | undefined {
  if (!payload.isSigned() || transaction.TransactionResult.code) return undefined;
  if (useless.test(transaction.FinalResult.code ?? '')) return undefined;
  const date = dateOfLedger(transaction.LastLedgerSequence ?? 0);
  return date && Localize.t('payload.signedTransactionStaysValid', { date });
}
