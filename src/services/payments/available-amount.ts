/**
 * How much of an asset an account can spend, as a decimal text.
 */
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

/** Without a token, of the native asset. What the node doesn't tell is taken from the record. */
export async function getAvailableAmount(account: Account, token?: Token): Promise<string> {
  if (!token) return new BigNumber(CalculateAvailableBalance(account)).toFixed();
  // An issuer holds nothing of its own token, however much it may send.
  if (token.issuer === account.address) return '0';
  const line = await LedgerService.getFilteredAccountLine(account.address, token).catch(() => undefined);
  return spendableOf(line ?? { balance: findLine(account, token)?.balance ?? '0' });
}

/** Of whoever pays: the app may have no record of the account. Rejects when nobody can tell. */
export async function getAvailableAmountOf(address: string, token?: Token): Promise<string> {
  const account = AccountRepository.findOne({ address });
  if (account?.getDetails()) return getAvailableAmount(account, token);
  if (!token) return LedgerService.getAccountAvailableBalance(address);
  return spendableOf((await LedgerService.getFilteredAccountLine(address, token)) ?? { balance: '0' });
}
