/**
 * Describes what an offer of the order book trades, and its exchange rate. The ledger's entry and the transaction that
 * makes it use the same texts.
 */
import { parseDecimal } from '#/platform/decimal';
import { line, quantity } from './explanation';
import type { AmountValue } from './fields';
import { getNativeAsset, NormalizeCurrencyCode } from './monetary';

interface Trade {
  Account?: string;
  TakerGets?: AmountValue;
  TakerPays?: AmountValue;
}

/**
 * If one side is the native asset, the rate is for one unit of it. Between two tokens, it is what the owner gives for
 * one unit.
 */
function ratio({ TakerGets, TakerPays }: Trade): [AmountValue | undefined, AmountValue | undefined] {
  return TakerGets?.currency === getNativeAsset() ? [TakerPays, TakerGets] : [TakerGets, TakerPays];
}

/** Returns `undefined` if a side is missing or zero. */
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
      takerGetsValue: quantity(TakerGets?.value),
      takerGetsCurrency: NormalizeCurrencyCode(TakerGets?.currency),
      takerPaysValue: quantity(TakerPays?.value),
      takerPaysCurrency: NormalizeCurrencyCode(TakerPays?.currency),
    }),
    line('events.theExchangeRateForThisOfferIs', {
      // `toFixed()` avoids exponents for small rates.
      rate: quantity(parseDecimal(exchangeRate(trade))?.toFixed()),
      takerPaysCurrency: NormalizeCurrencyCode(units?.currency),
      takerGetsCurrency: NormalizeCurrencyCode(each?.currency),
    }),
  ];
}
