/**
 * Reads the amount in a link or code. Shops write it as their language does, and some add its currency. With another
 * currency, it would be another amount of money, so such a text isn't read.
 */
import { NetworkConfig } from '#/base/constants';
import { readingsOf } from '#/base/written-number';
import { type BigNumber, parseDecimal } from '#/platform/decimal';

interface WrittenAmount {
  value: BigNumber;
  /** Set if the text names a native asset: "5 XRP". */
  currency?: string;
}

const nativeAssets: string[] = NetworkConfig.networks.map(({ nativeAsset }) => nativeAsset.asset);

/** What people write beside a number in place of a code. Names of four letters or more may have an ending. */
const names = `
    usd eur gbp chf jpy sek nok dkk pln czk huf ron cad aud inr brl btc eth us kr zł kč ft lei km rs rp rm tl fr yen
    лв дин ден грн сом р руб 円 元 원 欧元 歐元 美元 ユーロ ドル 유로 달러 שקל
    euro евро євро ευρώ יורו يورو dollar dolar dólar доллар долар δολάρι דולר دولار pound libra franc frank kron korun
    złot forint рубл гривн гривен лева lira lire rupi rupee рупі रुपय yuan peso reais baht đồng dirham درهم dinar دينار ريال shekel
    ringgit rand тенге cent usdt usdc rlusd drops`
  .trim()
  .split(/\s+/);

/** The codes of all national currencies. Some are usual words, too, so they only count in capitals. */
const codes = Intl.supportedValuesOf('currency');

export function isCurrency(word: string): boolean {
  const written = word.toLowerCase();
  const isName = (name: string) => written === name || (name.length > 3 && written.startsWith(name));
  return (
    /\p{Sc}/u.test(word) || codes.includes(word) || nativeAssets.includes(word.toUpperCase()) || names.some(isName)
  );
}

/** The largest number of digits before or after the decimal point. No ledger has more. */
const farthestDigit = 96;

/** Programs write a decimal point. Other notations are accepted if they have only one meaning. */
function readNumber(text: string): BigNumber | undefined {
  // On the next line, another number begins.
  if (/[\r\n]/.test(text)) return undefined;
  const [reading, other] = readingsOf(text, '.');
  const value = parseDecimal(text) ?? (other === undefined ? parseDecimal(reading) : undefined);
  const isPossible = value?.isPositive() && Math.abs(value.e ?? Number.POSITIVE_INFINITY) <= farthestDigit;
  return isPossible ? value : undefined;
}

/** `named` is the currency that the link names beside the amount. The amount may repeat it. */
export function readAmount(text: string, named?: string): WrittenAmount | undefined {
  const [, number = text, unit] = /^(\P{L}*[^\p{L}\s(])[\s(]*(\p{L}+)$/u.exec(text) ?? [];
  const value = readNumber(number);
  if (!value || !unit) return value && { value };
  const possible = named ? [named.toUpperCase()] : nativeAssets;
  return possible.includes(unit.toUpperCase()) ? { value, currency: unit } : undefined;
}
