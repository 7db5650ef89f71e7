/*
 * Checks for which results of a refused submission `heldSignature` warns. Everything else is
 * fixed, so only the result code decides.
 */
import { expect, test, vi } from 'vitest';
import { Localize } from '#/base/localize';
import { TransactionFactory } from '#/ledger/model/factory';
import { LedgerService } from '#/ledger/network/ledger-service';
import type { Payload } from '#/services/payload/payload';
import { heldSignature } from './held-signature';

/**
 * Without a signature there would be no warning for any code.
 */
const payload = { isSigned: () => true } as Payload;

test.each([
  ['telINSUF_FEE_P', true],
  ['temDISABLED', true],
  ['temBAD_AMOUNT', false],
  // The sequence number, the ticket or the time is used up.
  ['tefPAST_SEQ', false],
  ['tefNO_TICKET', false],
  ['tefMAX_LEDGER', false],
])('after %s, warns that the signature can still be used: %s', async (engineResult, isUseful) => {
  await Localize.setLocale('en');
  // The transaction expires 20 ledgers later, about 80 seconds at 4 seconds each, so
  // `dateOfLedger` has a date to return.
  vi.spyOn(LedgerService, 'getLedgerStatus').mockReturnValue({ Fee: 12, LastLedger: 90_000_000 });
  const transaction = TransactionFactory.getTransaction({ TransactionType: 'Payment', LastLedgerSequence: 90_000_020 });
  transaction.SubmitResult = { outcome: 'refused', success: false, engineResult, message: '', hash: '' };
  // `undefined` counts as no warning.
  expect(heldSignature(payload, transaction)?.includes('can still submit it') ?? false).toBe(isUseful);
});
