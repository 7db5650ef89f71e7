/**
 * Calculates how much of an asset an account can spend. Amounts are decimal texts.
 */
import { helpful } from '#/base/within';
import { AmountParser } from '#/ledger/model/amount-parser';
import type { AmountValue } from '#/ledger/model/fields';
import { getNativeAsset } from '#/ledger/model/monetary';
import { LedgerService } from '#/ledger/network/ledger-service';
import { CalculateAvailableBalance } from '#/ledger/network/reserve';
import { spendableOf } from '#/ledger/network/trust-line-record';
import { BigNumber } from '#/platform/decimal';
import type { Account } from '#/storage/models/account';
import type { TokenId } from '#/storage/models/currency';
import type { TrustLine } from '#/storage/models/trust-line';
import { AccountRepository } from '#/storage/repositories';

/** Finds the record of the account's trust line, or of what it has issued itself. */
export const findLine = ({ lines }: Pick<Account, 'lines'>, token?: Partial<TokenId>): TrustLine | undefined =>
  token &&
  lines?.find(({ currency }) => currency?.issuer === token.issuer && currency?.currencyCode === token.currency);

/** The smallest amount that people can type. */
export const LEAST_AMOUNT = 0.000_000_01;

/** An issuer can always send his own token, because sending creates it. */
export const canSend = ({ balance, obligation }: Pick<TrustLine, 'balance' | 'obligation'>): boolean =>
  obligation || Number(balance) >= LEAST_AMOUNT;

/** `true` if the account can send some of the token. Without `token`, it is the native asset. */
export function canPayWith(account: Account, token?: TokenId): boolean {
  const line = findLine(account, token);
  return token === undefined || (line !== undefined && canSend(line));
}

/** Reads the amount from the stored record. Without `token`, it is the native asset. */
export function storedAmount(account: Account, token?: TokenId): string {
  if (!token) return new BigNumber(CalculateAvailableBalance(account)).toFixed();
  return spendableOf({ balance: findLine(account, token)?.balance ?? '0' });
}

/** Asks the node, and falls back to the stored amount. */
export async function getAvailableAmount(account: Account, token?: TokenId): Promise<string> {
  // An issuer holds none of its own tokens, but it can send any amount.
  if (!token || token.issuer === account.address) return storedAmount(account, token);
  const answer = LedgerService.getFilteredAccountLine(account.address, token);
  const line = await helpful(answer).catch(() => undefined);
  return line ? spendableOf(line) : storedAmount(account, token);
}

/**
 * `true` if the payment takes everything that the account has of the asset. `percent` is the fee of the token's issuer.
 */
export function takesAll(account: Account, { value, ...asset }: AmountValue, percent?: number): boolean {
  if (asset.currency === getNativeAsset()) return new BigNumber(value).gte(CalculateAvailableBalance(account));
  const held = findLine(account, asset)?.balance;
  // This is the issuer, who can always issue more.
  if (held === undefined || Number(held) < 0) return false;
  return new AmountParser(value, false).withTransferRate(percent).amount.gte(held);
}

/** For an account that may not be stored in the app. Rejects if the node doesn't answer. */
export async function getAvailableAmountOf(address: string, token?: TokenId): Promise<string> {
  const account = AccountRepository.findOne({ address });
  if (account?.getDetails()) return getAvailableAmount(account, token);
  if (!token) return LedgerService.getAccountAvailableBalance(address);
  return spendableOf((await LedgerService.getFilteredAccountLine(address, token)) ?? { balance: '0' });
}
