/**
 * What an offer on the order book trades, and at which rate: the same words for the entry and for the transaction that
 * places it.
 */
import { parseDecimal } from '#/platform/decimal';
import { line } from './explanation';
import type { AmountValue } from './fields';
import { getNativeAsset, NormalizeCurrencyCode } from './monetary';

interface Trade {
  Account?: string;
  TakerGets?: AmountValue;
  TakerPays?: AmountValue;
}

/** With the native asset on one side: units of the other for one of it. Between tokens: what is given for one. */
function ratio({ TakerGets, TakerPays }: Trade): [AmountValue | undefined, AmountValue | undefined] {
  return TakerGets?.currency === getNativeAsset() ? [TakerPays, TakerGets] : [TakerGets, TakerPays];
}

/** Nothing when a side is missing or zero. */
export function exchangeRate(trade: Trade): number | undefined {
  const [units, each] = ratio(trade).map((amount) => parseDecimal(amount?.value));
  return units && each && !units.isZero() && !each.isZero() ? units.dividedBy(each).toNumber() : undefined;
}

export function tradeLines(trade: Trade): (string | undefined)[] {
  const { Account: address, TakerGets, TakerPays } = trade;
  const [units, each] = ratio(trade);
  return [
    line('events.offerTransactionExplain', {
      address,
      takerGetsValue: TakerGets?.value,
      takerGetsCurrency: NormalizeCurrencyCode(TakerGets?.currency),
      takerPaysValue: TakerPays?.value,
      takerPaysCurrency: NormalizeCurrencyCode(TakerPays?.currency),
    }),
    line('events.theExchangeRateForThisOfferIs', {
      // Small rates would otherwise show an exponent.
      rate: parseDecimal(exchangeRate(trade))?.toFixed(),
      takerPaysCurrency: NormalizeCurrencyCode(units?.currency),
      takerGetsCurrency: NormalizeCurrencyCode(each?.currency),
    }),
  ];
}
