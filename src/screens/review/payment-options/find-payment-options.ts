/**
 * The ways in which an account can pay an amount: out of its own balance, or by an exchange on the ledger.
 */
import { recordsOf } from '#/base/unknown';
import type { AmountValue } from '#/ledger/model/fields';
import { readAmount } from '#/ledger/model/fields/amount';
import { getNativeAsset, TOKEN_DIGITS } from '#/ledger/model/monetary';
import type { LedgerPathFinding } from '#/ledger/network/ledger-path-finding';
import { LedgerService } from '#/ledger/network/ledger-service';
import { spendableOf } from '#/ledger/network/trust-line-record';
import { BigNumber } from '#/platform/decimal';

export interface PaymentOption {
  /** The most that is spent: in units of the native asset, or of a token. */
  source_amount: string | AmountValue;
  /** Empty when nothing is exchanged. */
  paths_computed: unknown[];
}

/** Nodes name the payer where any issuer will do. The first step of a path tells whose token is spent. */
export function issuerInPaths(paths: unknown[]): string | undefined {
  const first = paths.flatMap(recordsOf).find(({ type }) => type === 1);
  return typeof first?.account === 'string' ? first.account : undefined;
}

/** Rejects when it can't be found out. */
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
  if (line?.freeze_peer || available.lt(value)) return undefined;
  // Issuers take nothing of what they get back.
  const percent = issuer === destination ? 0 : ((await LedgerService.getAccountTransferRate(issuer)) ?? 0);
  const fee = new BigNumber(value).times(percent).div(100);
  const gross = fee.plus(value).precision(TOKEN_DIGITS, BigNumber.ROUND_UP);
  return available.gte(gross)
    ? { source_amount: { ...amount, value: gross.toFixed() }, paths_computed: [] }
    : undefined;
}

/** Rejects too. */
export async function findLedgerOptions(
  finding: LedgerPathFinding,
  amount: AmountValue,
  source: string,
  destination: string,
): Promise<PaymentOption[]> {
  const alternatives = await finding.request(amount, source, destination);
  return alternatives.flatMap(({ source_amount, paths_computed }) => {
    const spent = readAmount(source_amount);
    // Without a path it is the payer's own balance again.
    if (!spent || paths_computed.length === 0) return [];
    return { source_amount: typeof source_amount === 'string' ? spent.value : spent, paths_computed };
  });
}
