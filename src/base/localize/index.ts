/**
 * Everything that depends on the user's language: texts, dates and numbers.
 */
import { BigNumber, parseDecimal } from '#/platform/decimal';
import { english, type TranslationCatalog, type TranslationKey } from './catalogue';
import { LocaleList } from './languages';
import { withLoaded } from './loadable';
import { Texts, writeAmountsWith } from './texts';

export type { TranslationKey };

/** As text, because the first screen has a part of the same file. */
const files = import.meta.glob<string>('/locale/en.json', { query: '?raw', import: 'default', eager: true });
Object.assign(english, JSON.parse(files['/locale/en.json'] ?? ''));

/** Numbers with more zeros are written with a power of ten, because nobody would count the zeros. */
const MOST_ZEROS = 20;

const { replace, ...texts } = Texts;

export const Localize = {
  ...texts,

  /** Writes a text in capitals, by the rules of the user's language: a Turkish "i" keeps its dot. */
  capitals: (text: string): string =>
    text.toLocaleUpperCase(Texts.resolveLocale(Texts.getCurrentLocale()).replace('_', '-')),

  /**
   * Uses texts from the backend until the next `setLocale`, but only where they can do no harm. `code` becomes part of
   * web addresses, so other characters are refused.
   */
  setLocaleBundle(code?: string, catalogue?: TranslationCatalog): void {
    if (!code || !/^[\w-]+$/.test(code) || !catalogue) return;
    replace(code, (present) => withLoaded(present, catalogue));
  },

  getLocales: (): { code: string; name: string; nameLocal: string }[] =>
    [...LocaleList].map(([code, { name, nameLocal }]) => ({ code, name, nameLocal })),

  /**
   * Writes a number for people. Digits after the first `decimals` are cut off, never rounded. With `truncate` off, all
   * digits stay. A small number keeps its first two digits, so that it never looks like 0. Returns an empty text for
   * anything that isn't a number.
   */
  formatNumber(value: number | string | BigNumber | null | undefined, decimals = 8, truncate = true): string {
    const exact = BigNumber.isBigNumber(value) ? value : parseDecimal(value);
    if (!exact?.isFinite()) return '';
    const cut = truncate ? exact.decimalPlaces(decimals, BigNumber.ROUND_DOWN) : exact;
    const shown = cut.isZero() ? exact.precision(2, BigNumber.ROUND_DOWN) : cut;
    const power = Math.abs(shown.e ?? 0) > MOST_ZEROS ? shown.e : null;
    const separators = Texts.getSettings();
    // Without this, -0 would have a minus sign.
    const text = (shown.isZero() ? shown.abs() : shown).shiftedBy(-(power ?? 0)).toFormat({
      groupSize: 3,
      groupSeparator: separators?.delimiter ?? ',',
      decimalSeparator: separators?.separator ?? '.',
    });
    return power === null ? text : `${text} × 10^${power}`;
  },
};

writeAmountsWith((value) => Localize.formatNumber(value, 0, false));
