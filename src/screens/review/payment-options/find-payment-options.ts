/**
 * Finds the ways in which an account can pay an amount: from its own balance, or through an exchange on the ledger.
 */
import { AmountParser } from '#/ledger/model/amount-parser';
import type { AmountValue } from '#/ledger/model/fields';
import { readAmount } from '#/ledger/model/fields/amount';
import { getNativeAsset, TOKEN_DIGITS } from '#/ledger/model/monetary';
import type { LedgerPathFinding } from '#/ledger/network/ledger-path-finding';
import { LedgerService } from '#/ledger/network/ledger-service';
import { spendableOf } from '#/ledger/network/trust-line-record';
import { BigNumber } from '#/platform/decimal';

export interface PaymentOption {
  /** The highest amount that is spent. A `string` is in units of the native asset. */
  source_amount: string | AmountValue;
  /** Empty if nothing is exchanged. */
  paths_computed: unknown[];
}

/** Returns `undefined` if the balance isn't enough. Rejects if the node doesn't answer. */
export async function findLocalOption(
  amount: AmountValue,
  source: string,
  destination: string,
): Promise<PaymentOption | undefined> {
  const { currency, issuer, value } = amount;
  if (currency === getNativeAsset() && !issuer) {
    const available = await LedgerService.getAccountAvailableBalance(source);
    return new BigNumber(available).gte(value) ? { source_amount: value, paths_computed: [] } : undefined;
  }
  if (!issuer || issuer === source) return { source_amount: amount, paths_computed: [] };

  const line = await LedgerService.getFilteredAccountLine(source, { issuer, currency });
  const available = new BigNumber(line ? spendableOf(line) : 0);
  // Tokens can always go back to their issuer, even if they are frozen, and he takes no fee then.
  const isReturn = issuer === destination;
  if ((line?.freeze_peer && !isReturn) || available.lt(value)) return undefined;
  const percent = isReturn ? 0 : ((await LedgerService.getAccountTransferRate(issuer)) ?? 0);
  const { amount: outlay } = new AmountParser(value, false).withTransferRate(percent);
  const gross = outlay.precision(TOKEN_DIGITS, BigNumber.ROUND_UP);
  return available.gte(gross)
    ? { source_amount: { ...amount, value: gross.toFixed() }, paths_computed: [] }
    : undefined;
}

/** Rejects if the node refuses the search or doesn't answer. */
export async function findLedgerOptions(
  finding: LedgerPathFinding,
  amount: AmountValue,
  source: string,
  destination: string,
): Promise<PaymentOption[]> {
  const alternatives = await finding.request(amount, source, destination);
  return alternatives.flatMap(({ source_amount, paths_computed }) => {
    const spent = readAmount(source_amount);
    // Without a path, this is the payer's own balance, which `findLocalOption` has found already.
    if (!spent || paths_computed.length === 0) return [];
    return { source_amount: typeof source_amount === 'string' ? spent.value : spent, paths_computed };
  });
}
