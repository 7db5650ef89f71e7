/**
 * How much of an asset an account can spend, as a decimal text.
 */
import { within } from '#/base/within';
import type { AmountValue } from '#/ledger/model/fields';
import { getNativeAsset } from '#/ledger/model/monetary';
import { LedgerService } from '#/ledger/network/ledger-service';
import { CalculateAvailableBalance } from '#/ledger/network/reserve';
import { spendableOf } from '#/ledger/network/trust-line-record';
import { BigNumber } from '#/platform/decimal';
import type { Account } from '#/storage/models/account';
import type { TrustLine } from '#/storage/models/trust-line';
import { AccountRepository } from '#/storage/repositories';

/** What a token is on the ledger, whatever becomes of the record of its line. */
export interface Token {
  /** The ledger's code. */
  currency: string;
  issuer: string;
}

/** The account's record of its line, or of what it has issued itself. */
export const findLine = ({ lines }: Pick<Account, 'lines'>, token?: Partial<Token>): TrustLine | undefined =>
  token &&
  lines?.find(({ currency }) => currency?.issuer === token.issuer && currency?.currencyCode === token.currency);

/** By the app's own record. Without a token, of the native asset. */
export function storedAmount(account: Account, token?: Token): string {
  if (!token) return new BigNumber(CalculateAvailableBalance(account)).toFixed();
  return spendableOf({ balance: findLine(account, token)?.balance ?? '0' });
}

/** Seconds. After them the record is good enough. */
const patience = 5;

/** What the node doesn't tell in time is taken from the record. */
export async function getAvailableAmount(account: Account, token?: Token): Promise<string> {
  // An issuer holds nothing of its own token, however much it may send.
  if (!token || token.issuer === account.address) return storedAmount(account, token);
  const answer = LedgerService.getFilteredAccountLine(account.address, token);
  const line = await within(patience, answer, 'No line in time').catch(() => undefined);
  return line ? spendableOf(line) : storedAmount(account, token);
}

/** Whether nothing of the asset would be left to the account. The issuer of a token takes its percentage beside it. */
export function takesAll(account: Account, { value, ...asset }: AmountValue, percent = 0): boolean {
  if (asset.currency === getNativeAsset()) return new BigNumber(value).gte(CalculateAvailableBalance(account));
  const held = findLine(account, asset)?.balance;
  // Whoever has issued it has none, and can issue more.
  if (held === undefined || Number(held) < 0) return false;
  return new BigNumber(percent).div(100).plus(1).times(value).gte(held);
}

/** Of whoever pays: the app may have no record of the account. Rejects when nobody can tell. */
export async function getAvailableAmountOf(address: string, token?: Token): Promise<string> {
  const account = AccountRepository.findOne({ address });
  if (account?.getDetails()) return getAvailableAmount(account, token);
  if (!token) return LedgerService.getAccountAvailableBalance(address);
  return spendableOf((await LedgerService.getFilteredAccountLine(address, token)) ?? { balance: '0' });
}
