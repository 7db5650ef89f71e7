/**
 * Everything that depends on the user's language: texts, dates and numbers. Except for English, the texts of a language
 * are loaded when they are first needed.
 */
import { LoggerService } from '#/base/logger';
import { settings } from '#/base/settings';
import { BigNumber, parseDecimal } from '#/platform/decimal';
import { loadPart } from '#/platform/late-parts';
import type { DeviceLocaleSettings } from '#/platform/modules/device-utils';
import { setPageLanguage } from '#/platform/page-language';
import { english, find, own, type TranslationCatalog, type TranslationKey } from './catalogue';
import { type DatePhrases, setDateLanguage } from './dates';
import { LocaleList, LocaleMap, nearestCode } from './languages';
import { withLoaded } from './loadable';

export type { TranslationKey };

type Values = Record<string, string | number | undefined>;

const logger = LoggerService.createLogger('Localize');

const loaded = new Map([['en', english]]);
let current = { code: 'en', catalogue: english };
let separators: DeviceLocaleSettings | undefined;
/** The code of the language that was asked for last. Texts of other languages that arrive later aren't used. */
let wanted = 'en';

/** Numbers with more zeros are written with a power of ten, because nobody would count the zeros. */
const MOST_ZEROS = 20;

/** Values that every text may contain. Callers don't pass them. */
const addresses: Values = { supportEmail: settings.supportEmail, webHost: settings.webHost };

/**
 * Writes to the session log for users, and to the browser's console for developers. The browser tests fail on such
 * warnings.
 */
function warn(message: string): void {
  logger.warn(message);
  console.warn(message);
}

async function load(code: string): Promise<void> {
  const fetchTexts = LocaleMap.get(code);
  try {
    loaded.set(code, fetchTexts ? await loadPart(fetchTexts) : {});
  } catch (failure) {
    logger.warn(`The texts for "${code}" could not be loaded`, failure);
  }
}

export const Localize = {
  /** The text in the user's language, else in English, else the key. Values fill the places marked `%{name}`. */
  t(key: TranslationKey, values?: Values): string {
    const text = find(current.catalogue, key) ?? find(english, key) ?? key;
    return text.replace(/%\{(\w+)\}/g, (_, place: string) => {
      const value = own(values ?? {}, place) ?? own(addresses, place);
      // A missing value must be reported, because an amount without its currency still looks complete.
      if (value === undefined) warn(`The text "${key}" has no value for "${place}".`);
      // Whole numbers are tags and counts, which are written as they are. Numbers with decimals are amounts.
      const isAmount = typeof value === 'number' && !Number.isInteger(value);
      return isAmount ? Localize.formatNumber(value, 0, false) : String(value ?? '');
    });
  },

  /** Writes a text in capitals, by the rules of the user's language: a Turkish "i" keeps its dot. */
  capitals: (text: string): string => text.toLocaleUpperCase(Localize.resolveLocale(current.code).replace('_', '-')),

  /** Returns the code of the supported language that fits best, or "en". */
  resolveLocale: (code: string): string => nearestCode(code) ?? 'en',

  /**
   * Changes the language, and the number separators if they are given. Texts that are loaded already are used at once.
   * Returns the code of the chosen language. If its texts can't be loaded, the app keeps its present texts, and the
   * next start or choice tries again.
   */
  async setLocale(code: string, numberSettings?: DeviceLocaleSettings): Promise<string> {
    if (numberSettings) separators = numberSettings;
    const resolved = Localize.resolveLocale(code);
    wanted = resolved;
    if (!loaded.has(resolved)) await load(resolved);
    const catalogue = loaded.get(resolved);
    if (wanted !== resolved || !catalogue) return resolved;
    current = { code: resolved, catalogue };
    setDateLanguage(current.code, current.catalogue.moment as DatePhrases | undefined);
    setPageLanguage(current.code);
    return resolved;
  },

  /**
   * Uses texts from the backend until the next `setLocale`, but only where they can do no harm. `code` becomes part of
   * web addresses, so other characters are refused.
   */
  setLocaleBundle(code?: string, catalogue?: TranslationCatalog): void {
    if (!code || !/^[\w-]+$/.test(code) || !catalogue) return;
    current = { code, catalogue: withLoaded(current.catalogue, catalogue) };
  },

  getCurrentLocale: (): string => current.code,

  getLocales: (): { code: string; name: string; nameLocal: string }[] =>
    [...LocaleList].map(([code, { name, nameLocal }]) => ({ code, name, nameLocal })),

  /** Sets the number separators. Without settings, they are "," for thousands and "." for decimals. */
  setSettings(numberSettings?: DeviceLocaleSettings): void {
    separators = numberSettings;
  },

  getSettings: (): DeviceLocaleSettings | undefined => separators,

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
    // Without this, -0 would have a minus sign.
    const text = (shown.isZero() ? shown.abs() : shown).shiftedBy(-(power ?? 0)).toFormat({
      groupSize: 3,
      groupSeparator: separators?.delimiter ?? ',',
      decimalSeparator: separators?.separator ?? '.',
    });
    return power === null ? text : `${text} × 10^${power}`;
  },
};
