/**
 * Speaks the user's language: texts by key, dates and numbers. Catalogues are fetched when they are first needed:
 * await `load` before `setLocale`.
 */
import { LoggerService } from '#/base/logger';
import { settings } from '#/base/settings';
import { BigNumber } from '#/platform/decimal';
import type { DeviceLocaleSettings } from '#/platform/modules/device-utils';
import { type Catalogue, english, find, own, type TranslationKey } from './catalogue';
import { type DatePhrases, setDateLanguage } from './dates';
import { LocaleList, LocaleMap } from './languages';

export type { TranslationKey };

/** A key that is written out must be in the catalogue. One that is put together at run time may be any text. */
type Key<Text extends string> = [Extract<TranslationKey, Text>] extends [never] ? TranslationKey : Text;

type Values = Record<string, string | number | undefined>;

const logger = LoggerService.createLogger('Localize');

const loaded = new Map([['en', english]]);
let current = { code: 'en', catalogue: english };
let separators: DeviceLocaleSettings | undefined;

/** What any text may name without its caller knowing. */
const addresses: Values = { supportEmail: settings.supportEmail, webHost: settings.webHost };

export const Localize = {
  /** The text in the user's language, else in English, else the key. Values fill the places marked `%{name}`. */
  t<Text extends string>(key: Key<Text>, values: Values = {}): string {
    const text = find(current.catalogue, key) ?? find(english, key) ?? key;
    return text.replace(/%\{(\w+)\}/g, (_, name: string) => String(own(values, name) ?? own(addresses, name) ?? ''));
  },

  /** The code of the language list that fits best: the same code, else the same language, else English. */
  resolveLocale(code: string): string {
    if (LocaleList.has(code)) return code;
    const language = code.toLowerCase().split(/[-_]/)[0] ?? '';
    return LocaleList.has(language) ? language : 'en';
  },

  /** Fetches the texts that `setLocale` needs for the code. Where that fails, the language shows in English for now. */
  async load(code: string): Promise<void> {
    const resolved = Localize.resolveLocale(code);
    if (loaded.has(resolved)) return;
    try {
      loaded.set(resolved, (await LocaleMap.get(resolved)?.()) ?? {});
    } catch (failure) {
      logger.warn(`The texts for "${resolved}" could not be loaded`, failure);
    }
  },

  /** Changes the language, and the number separators when they are given. Answers the code now in force. */
  setLocale(code: string, numberSettings?: DeviceLocaleSettings): string {
    if (numberSettings) separators = numberSettings;
    const resolved = Localize.resolveLocale(code);
    current = { code: resolved, catalogue: loaded.get(resolved) ?? {} };
    setDateLanguage(resolved, current.catalogue.moment as DatePhrases | undefined);
    return resolved;
  },

  /** Texts from the backend, in force until the next `setLocale`. The code goes into web addresses. */
  setLocaleBundle(code?: string, catalogue?: Catalogue): void {
    if (code && /^[\w-]+$/.test(code) && catalogue) current = { code, catalogue };
  },

  getCurrentLocale: (): string => current.code,

  getLocales: (): { code: string; name: string; nameLocal: string }[] =>
    [...LocaleList].map(([code, { name, nameLocal }]) => ({ code, name, nameLocal })),

  /** The separators of numbers; "," and "." without settings. */
  setSettings(numberSettings?: DeviceLocaleSettings): void {
    separators = numberSettings;
  },

  getSettings: (): DeviceLocaleSettings | undefined => separators,

  /** A decimal for reading. Digits beyond `decimals` are cut off, never rounded, unless `truncate` is off. */
  formatNumber(value: number | string | BigNumber, decimals = 8, truncate = true): string {
    const exact = new BigNumber(value);
    const shown = truncate ? exact.decimalPlaces(decimals, BigNumber.ROUND_DOWN) : exact;
    // What was cut down to nothing has no sign.
    return (shown.isZero() ? shown.abs() : shown).toFormat({
      groupSize: 3,
      groupSeparator: separators?.delimiter ?? ',',
      decimalSeparator: separators?.separator ?? '.',
    });
  },
};
