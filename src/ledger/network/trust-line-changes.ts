/**
 * Prepares the transactions that add a token, repair its trust line or remove it. They lack only the fields that every
 * signature adds.
 */
import { recordOf } from '#/base/unknown';
import { helpful } from '#/base/within';
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import { type BigNumber, parseDecimal } from '#/platform/decimal';
import type { TokenId } from '#/storage/models/currency';
import { LedgerService } from './ledger-service';

const USUAL_LIMIT = '1000000000';

const { tfSetNoRipple, tfClearNoRipple, tfClearFreeze } = transactionFlags.TrustSet;

/** Returns the limit for the trust line. If more of the token exists, the limit is the whole amount in circulation. */
export async function usualLimitOf({ issuer, currency }: TokenId): Promise<string> {
  const answer = LedgerService.getGatewayBalances(issuer);
  const reply = await helpful(answer).catch(() => undefined);
  const issued = parseDecimal(recordOf(reply?.obligations)[currency]);
  return issued?.gt(USUAL_LIMIT) ? issued.toFixed() : USUAL_LIMIT;
}

/** Opens the trust line or changes its limit. It also stops payments of others from passing through the line. */
export function setLimit(address: string, token: TokenId, limit: string, Flags: number = tfSetNoRipple) {
  return {
    TransactionType: 'TrustSet',
    Account: address,
    Flags,
    LimitAmount: { currency: token.currency, issuer: token.issuer, value: limit },
  };
}

/**
 * The ledger deletes a trust line that is empty and has only default settings. `ripplesByDefault` is the account's
 * default for rippling.
 */
export function closeLine(address: string, token: TokenId, ripplesByDefault: boolean) {
  return setLimit(address, token, '0', tfClearFreeze | (ripplesByDefault ? tfClearNoRipple : tfSetNoRipple));
}

/** An amount from this value on is too much to be given up. */
const DUST_LIMIT = '0.0001';

/** `true` if the balance is small enough to be given up. If it is negative, the account owes it. */
export const isRest = (balance: BigNumber): boolean => balance.gte(0) && balance.lt(DUST_LIMIT);

/** Rejects if the issuer's account can't be read. */
export async function returnToIssuer(address: string, { issuer, currency }: TokenId, value: string) {
  const { account_data } = await LedgerService.getAccountInfo(issuer);
  const takesFee = 'TransferRate' in recordOf(account_data);
  return {
    TransactionType: 'Payment',
    Account: address,
    Destination: issuer,
    DestinationTag: 0,
    Amount: { currency, issuer, value },
    ...(takesFee && { Flags: transactionFlags.Payment.tfPartialPayment }),
  };
}
