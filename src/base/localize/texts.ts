/**
 * The texts in the user's language, as far as the first screen needs them. Its modules import this file. All others
 * import `Localize` from the index, which adds the other English texts, numbers and dates.
 *
 * Except for English, the texts of a language are loaded when they are first needed.
 */
import { LoggerService } from '#/base/logger';
import { settings } from '#/base/settings';
import { loadPart } from '#/platform/late-parts';
import type { DeviceLocaleSettings } from '#/platform/modules/device-utils';
import { setPageLanguage } from '#/platform/page-language';
import { english, find, own, type TranslationCatalog, type TranslationKey } from './catalogue';
import { LocaleMap, nearestCode } from './languages';

type Values = Record<string, string | number | undefined>;

interface Language {
  code: string;
  catalogue: TranslationCatalog;
}

const logger = LoggerService.createLogger('Localize');

const loaded = new Map([['en', english]]);
let current: Language = { code: 'en', catalogue: english };
let separators: DeviceLocaleSettings | undefined;
/** The code of the language that was asked for last. Texts of other languages that arrive later aren't used. */
let wanted = 'en';

/** Values that every text may contain. Callers don't pass them. */
const addresses: Values = { supportEmail: settings.supportEmail, webHost: settings.webHost };

const followers: ((language: Language) => void)[] = [];

/** Calls the function with the present language, and again after each change. */
export function followLanguage(follow: (language: Language) => void): void {
  followers.push(follow);
  follow(current);
}

let writeAmount: (value: number) => string = String;

/** Sets the function that writes a number with decimals into a text. The first screen has no such numbers. */
export function writeAmountsWith(write: typeof writeAmount): void {
  writeAmount = write;
}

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

export const Texts = {
  /** The text in the user's language, else in English, else the key. Values fill the places marked `%{name}`. */
  t(key: TranslationKey, values?: Values): string {
    const text = find(current.catalogue, key) ?? find(english, key) ?? key;
    return text.replace(/%\{(\w+)\}/g, (_, place: string) => {
      const value = own(values ?? {}, place) ?? own(addresses, place);
      // A missing value must be reported, because an amount without its currency still looks complete.
      if (value === undefined) warn(`The text "${key}" has no value for "${place}".`);
      // Whole numbers are tags and counts, which are written as they are. Numbers with decimals are amounts.
      const isAmount = typeof value === 'number' && !Number.isInteger(value);
      return isAmount ? writeAmount(value) : String(value ?? '');
    });
  },

  /** Returns the code of the supported language that fits best, or "en". */
  resolveLocale: (code: string): string => nearestCode(code) ?? 'en',

  /**
   * Changes the language, and the number separators if they are given. Texts that are loaded already are used at once.
   * Returns the code of the chosen language. If its texts can't be loaded, the app keeps its present texts, and the
   * next start or choice tries again.
   */
  async setLocale(code: string, numberSettings?: DeviceLocaleSettings): Promise<string> {
    if (numberSettings) separators = numberSettings;
    const resolved = Texts.resolveLocale(code);
    wanted = resolved;
    if (!loaded.has(resolved)) await load(resolved);
    const catalogue = loaded.get(resolved);
    if (wanted !== resolved || !catalogue) return resolved;
    current = { code: resolved, catalogue };
    for (const follow of followers) follow(current);
    setPageLanguage(resolved);
    return resolved;
  },

  getCurrentLocale: (): string => current.code,

  /** Uses other texts until the next `setLocale`. `change` gets the present ones. */
  replace(code: string, change: (catalogue: TranslationCatalog) => TranslationCatalog): void {
    current = { code, catalogue: change(current.catalogue) };
  },

  /** Sets the number separators. Without settings, they are "," for thousands and "." for decimals. */
  setSettings(numberSettings?: DeviceLocaleSettings): void {
    separators = numberSettings;
  },

  getSettings: (): DeviceLocaleSettings | undefined => separators,
};
