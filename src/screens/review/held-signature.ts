/**
 * A refusal of the ledger doesn't end a signed transaction: whoever has asked for it can submit it again until it expires.
 */
import { Localize } from '#/base/localize';
import type { SignableTransaction } from '#/ledger/model/factory';
import type { Payload } from '#/services/payload/payload';
import { dateOfLedger } from './ledger-date';

/** Nothing once it is in a ledger or has expired, or when nobody else has it. */
export function heldSignature(payload: Payload, transaction: SignableTransaction): string | undefined {
  if (payload.isGenerated() || transaction.TransactionResult.code) return undefined;
  const date = dateOfLedger(transaction.LastLedgerSequence ?? 0);
  return date && Localize.t('payload.signedTransactionStaysValid', { date });
}
