/**
 * Computes the fee that an issuer has kept from a payment in its token.
 */
import type { BalanceChanges, BaseTransaction } from '#/ledger/model/transaction';
import { Payment } from '#/ledger/model/transactions/payment';
import { BigNumber } from '#/platform/decimal';

/**
 * Returns the fee in percent of what the account has paid or received, such as "0.2". With several tokens, the highest
 * fee counts. A fee that rounds to 0 is ignored, because the ledger's own rounding causes tiny differences.
 */
export function calculateTransferFee(item: BaseTransaction, address: string): string | undefined {
  if (!(item instanceof Payment)) return undefined;
  const tokens = [item.Amount, item.DeliveredAmount, item.SendMax].filter((amount) => amount?.issuer !== undefined);
  const issuers = new Set(tokens.flatMap((token) => token?.issuer ?? []));
  // Issuers pay no fee to themselves, and payments to them have no fee.
  for (const party of [address, item.Account, item.Destination]) issuers.delete(party ?? '');
  // An issuer who has paid something has bought the tokens with an offer.
  const changes = [...issuers].map((issuer) => item.BalanceChange(issuer)).filter((change) => !hasPaid(change));
  const shares = tokens.flatMap((token) => {
    const currency = token?.currency ?? '';
    const moved = netChange(item.BalanceChange(address), currency).abs();
    const kept = BigNumber.max(0, ...changes.map((change) => netChange(change, currency)));
    return moved.isZero() ? [] : [percentOf(kept, moved)];
  });
  const percent = BigNumber.max(0, ...shares);
  return percent.isZero() ? undefined : percent.toFixed();
}

const percentOf = (part: BigNumber, whole: BigNumber): BigNumber =>
  part.dividedBy(whole).times(100).decimalPlaces(2, BigNumber.ROUND_HALF_UP);

/** Tokens that only pass through their issuer leave him with no loss, apart from the ledger's own rounding. */
const hasPaid = (changes: BalanceChanges): boolean =>
  changes.DEC.some(({ currency, value }) => percentOf(netChange(changes, currency), new BigNumber(value)).lt(0));

/** If an issuer owes less than before, this is a gain. */
function netChange({ INC, DEC }: BalanceChanges, code: string): BigNumber {
  const sum = (changes: { currency: string; value: string }[]) =>
    changes
      .filter(({ currency }) => currency === code)
      .reduce((total, { value }) => total.plus(value), new BigNumber(0));
  return sum(INC).minus(sum(DEC));
}
