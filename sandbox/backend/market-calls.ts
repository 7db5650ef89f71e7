/**
 * Calls about currencies, prices, fees, networks and translations.
 */
import { NetworkConfig } from '#/base/constants/network-config';
import { NetworkType } from '#/base/enums';
import english from '../../locale/en.json';
import type { Call } from './call';

/** The value of one dollar. Currencies that aren't listed have the value of the dollar. */
const perDollar: Record<string, number> = {
  ...{ AUD: 1.52, BRL: 5.4, CAD: 1.37, CHF: 0.81, CNY: 7.2, CZK: 21.3, DKK: 6.5, EUR: 0.87, GBP: 0.75, HKD: 7.8 },
  ...{ HUF: 343, IDR: 16300, ILS: 3.4, INR: 86, JPY: 148, KRW: 1390, MXN: 18.7, MYR: 4.2, NOK: 10.2, NZD: 1.67 },
  ...{ PHP: 57, PLN: 3.7, RON: 4.4, RUB: 80, SEK: 9.7, SGD: 1.28, THB: 32.5, TRY: 40.5, VND: 26100, ZAR: 17.8 },
};
/**
 * The price of one unit of each native asset in dollars. Its keys become the keys of the answer to
 * `/rates`.
 */
const dollars = { XRP: 0.52, XAH: 0.49 };

/**
 * The order counts, because `/currencies` returns them in this order. They appear in its full list
 * as well.
 */
const popular = ['USD', 'EUR', 'GBP', 'JPY', 'CHF', 'AUD', 'CAD'];

/** Language codes may contain "_" instead of "-". */
const localeOf = (text = 'en') => {
  // "pt_BR" becomes "pt-BR". A text that doesn't have the shape of a language code, such as
  // "english", falls back to "en", because `Intl` throws an error for malformed codes.
  const locale = text.replace('_', '-');
  return Intl.getCanonicalLocales(/^[a-z]{2,3}(-\w{2,8})*$/i.test(locale) ? locale : 'en');
};

const symbolOf = (currency: string) => {
  // The narrow form gives "$" for CAD, where the usual one gives "CA$".
  const style = { style: 'currency', currency, currencyDisplay: 'narrowSymbol' } as const;
  // Formats a zero only to pick the symbol out of its parts, such as "€" for EUR.
  return new Intl.NumberFormat('en', style).formatToParts(0).find(({ type }) => type === 'currency')?.value;
};

/**
 * The id of a translation that people can scan. It puts all English texts in brackets, so that people see which texts a
 * translation can change.
 */
export const sampleTranslation = 'b7c1f8a0-3d52-4e6b-9a41-5f0c2d7e8a96';

/**
 * Handles one group of texts: "Cancel" becomes "[Cancel]", and anything that isn't a text stays as
 * it is.
 */
const inBrackets = (texts: object) =>
  Object.fromEntries(Object.entries(texts).map(([key, text]) => [key, typeof text === 'string' ? `[${text}]` : text]));

export const marketCalls: Call[] = [
  {
    method: 'GET',
    path: '/currencies/{locale}',
    answer({ path }) {
      // The names are in the language of the path, while the codes come from what the JavaScript
      // runtime supports.
      const names = new Intl.DisplayNames(localeOf(path.locale), { type: 'currency' });
      const describe = (code: string) => ({ code, name: names.of(code) });
      const all = Intl.supportedValuesOf('currency');
      return { currencies: { popular: popular.map(describe), all: all.map(describe) } };
    },
  },
  {
    method: 'GET',
    path: '/rates/{currency}',
    answer({ path: { currency = '' } }) {
      const rate = perDollar[currency] ?? 1;
      // For EUR, XRP costs 0.52 × 0.87 = 0.4524, which operations.test.ts expects. Six significant
      // digits cut off the noise of floating-point multiplication, and `Number` removes the zeros
      // that `toPrecision` adds.
      const prices = Object.entries(dollars).map(([asset, price]) => [asset, Number((price * rate).toPrecision(6))]);
      return { ...Object.fromEntries(prices), __meta: { currency: { symbol: symbolOf(currency) } } };
    },
  },
  {
    method: 'GET',
    path: '/liquidity-boundaries/{issuer}/{currency}',
    // The issuer and the currency aren't looked at, so all pairs have the same limits.
    answer: () => ({
      options: {
        rates: 'to',
        timeoutSeconds: 10,
        maxSpreadPercentage: 4,
        maxSlippagePercentage: 3,
        maxSlippagePercentageReverse: 3,
      },
    }),
  },
  {
    method: 'POST',
    path: '/get-service-fee',
    // The amount comes from the state, so it can differ from one sandbox to another. `suggested`
    // names the type of the only fee on offer.
    answer: ({ state }) => ({
      availableFees: [{ type: 'LOW', value: state.serviceFee }],
      suggested: 'LOW',
      feePercentage: 0,
    }),
  },
  {
    method: 'GET',
    path: '/rails',
    answer({ state }) {
      // Built from the app's own configuration, so a network added there appears here too.
      // `state.nodes` needs a list for each of these keys, or the call fails.
      const rails = NetworkConfig.networks.map(({ key, name, networkId, type, color, nativeAsset }) => [
        key,
        {
          name,
          chain_id: networkId,
          is_livenet: type === NetworkType.Main,
          native_asset: nativeAsset.asset,
          color,
          icons: { icon_asset: nativeAsset.icon, icon_square: nativeAsset.iconSquare },
          endpoints: state.nodes[key].map((url) => ({ url })),
        },
      ]);
      return Object.fromEntries(rails);
    },
  },
  {
    method: 'GET',
    path: '/translation/{uuid}',
    answer({ path }) {
      // An unknown translation is a normal answer with `valid: false`, not an error.
      if (path.uuid !== sampleTranslation) return { meta: { valid: false } };
      // Goes through the groups of the app's English file, so new texts are included without a
      // change here.
      const translation = Object.entries(english).map(([group, texts]) => [group, inBrackets(texts)]);
      return { meta: { valid: true, language: 'en' }, translation: Object.fromEntries(translation) };
    },
  },
];
