/**
 * A payment as the user has composed it, in the ledger's own form.
 */
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import type { AmountValue } from '#/ledger/model/fields';
import { writeAmount } from '#/ledger/model/fields/amount';
import { MemoParser } from '#/ledger/model/memo-parser';
import { BigNumber } from '#/platform/decimal';

interface ComposedPayment {
  source: string;
  destination: string;
  tag?: number;
  amount: AmountValue;
  /** What the token's issuer takes of it, in percent. */
  issuerFee?: number;
  memo?: string;
  /** In drops. */
  fee?: string;
}

export function composePayment({ source, destination, tag, amount, issuerFee, memo, fee }: ComposedPayment) {
  const arriving = issuerFee ? withoutFee(amount.value, issuerFee) : undefined;
  return {
    TransactionType: 'Payment',
    Account: source,
    Destination: destination,
    ...(tag !== undefined && { DestinationTag: tag }),
    Amount: writeAmount(amount),
    // The user pays what was typed, and the issuer's part comes off on the way. Nothing else may.
    ...(issuerFee && { Flags: transactionFlags.Payment.tfPartialPayment }),
    ...(arriving && { DeliverMin: { ...amount, value: arriving } }),
    ...(memo && { Memos: [{ Memo: MemoParser.Encode(memo) }] }),
    ...(fee && { Fee: fee }),
  };
}

/** What of it arrives, when the token's issuer takes its percentage. Nothing where it is too little to be told. */
export function withoutFee(value: string, percent: number): string | undefined {
  const arriving = new BigNumber(value).div(new BigNumber(percent).div(100).plus(1));
  // One digit fewer than the ledger keeps: its own rounding must not fall below.
  const told = arriving.decimalPlaces(8, BigNumber.ROUND_DOWN).precision(15, BigNumber.ROUND_DOWN);
  return told.isZero() ? undefined : told.toFixed();
}
