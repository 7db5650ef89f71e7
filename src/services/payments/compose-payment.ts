/**
 * Builds the transaction for a payment that people have entered.
 */
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import { AmountParser } from '#/ledger/model/amount-parser';
import type { AmountValue } from '#/ledger/model/fields';
import { writeAmount } from '#/ledger/model/fields/amount';
import { MemoParser } from '#/ledger/model/memo-parser';
import { BigNumber } from '#/platform/decimal';

interface ComposedPayment {
  source: string;
  destination: string;
  tag?: number;
  /** 64 hexadecimal digits. */
  invoiceid?: string;
  amount: AmountValue;
  /** The fee of the token's issuer, in percent. */
  issuerFee?: number;
  memo?: string;
  /** In drops. */
  fee?: string;
}

export function composePayment(payment: ComposedPayment) {
  const { source, destination, tag, invoiceid, amount, issuerFee, memo, fee } = payment;
  const arriving = issuerFee ? withoutTransferFee(amount.value, issuerFee) : undefined;
  return {
    TransactionType: 'Payment',
    Account: source,
    Destination: destination,
    ...(tag !== undefined && { DestinationTag: tag }),
    ...(invoiceid && { InvoiceID: invoiceid }),
    Amount: writeAmount(amount),
    // People pay what they typed, and the issuer's fee is subtracted on the way. `DeliverMin` ensures that nothing else
    // is.
    ...(issuerFee && { Flags: transactionFlags.Payment.tfPartialPayment }),
    ...(arriving && { DeliverMin: { ...amount, value: arriving } }),
    ...(memo && { Memos: [{ Memo: MemoParser.Encode(memo) }] }),
    ...(fee && { Fee: fee }),
  };
}

/** Returns what arrives after the issuer's fee, or `undefined` if that is too little to be written. */
export function withoutTransferFee(value: string, percent: number): string | undefined {
  const { amount: arriving } = new AmountParser(value, false).withoutTransferRate(percent);
  // This has one digit less than the ledger, so that the ledger's rounding can't give a lower value.
  const told = arriving.decimalPlaces(8, BigNumber.ROUND_DOWN).precision(15, BigNumber.ROUND_DOWN);
  return told.isZero() ? undefined : told.toFixed();
}
