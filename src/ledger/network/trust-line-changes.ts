/**
 * The transactions by which an account takes up a token, repairs its trust line and gives the token up again. They are
 * complete but for what every signature adds.
 */
import { recordOf } from '#/base/unknown';
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import { type BigNumber, parseDecimal } from '#/platform/decimal';
import { LedgerService } from './ledger-service';

/** The currency is the ledger's code. */
export interface TokenId {
  issuer: string;
  currency: string;
}

const USUAL_LIMIT = '1000000000';

const { tfSetNoRipple, tfClearNoRipple, tfClearFreeze } = transactionFlags.TrustSet;

/** How much of the token an account is ready to hold: of one with a larger issue, all there is. */
export async function usualLimitOf({ issuer, currency }: TokenId): Promise<string> {
  const reply = await LedgerService.getGatewayBalances(issuer).catch(() => undefined);
  const issued = parseDecimal(recordOf(reply?.obligations)[currency]);
  return issued?.gt(USUAL_LIMIT) ? issued.toFixed() : USUAL_LIMIT;
}

/** Opens the line, or changes its limit. Nobody's payments ripple through it from then on. */
export function setLimit(address: string, token: TokenId, limit: string, Flags: number = tfSetNoRipple) {
  return {
    TransactionType: 'TrustSet',
    Account: address,
    Flags,
    LimitAmount: { currency: token.currency, issuer: token.issuer, value: limit },
  };
}

/** The ledger deletes a line that is empty and says nothing: for rippling that means what the account has by default. */
export function closeLine(address: string, token: TokenId, ripplesByDefault: boolean) {
  return setLimit(address, token, '0', tfClearFreeze | (ripplesByDefault ? tfClearNoRipple : tfSetNoRipple));
}

/** From here on it is an amount, not a rest. */
const DUST_LIMIT = '0.0001';

/** Whether it is little enough to be given up. Below zero the account owes it. */
export const isRest = (balance: BigNumber): boolean => balance.gte(0) && balance.lt(DUST_LIMIT);

/** Rejects when the issuer's account can't be read. */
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
