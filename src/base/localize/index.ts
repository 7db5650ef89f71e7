/**
 * Speaks the user's language: texts by key, dates and numbers. Catalogues are fetched when they are first needed.
 */
import { LoggerService } from '#/base/logger';
import { settings } from '#/base/settings';
import { BigNumber, parseDecimal } from '#/platform/decimal';
import type { DeviceLocaleSettings } from '#/platform/modules/device-utils';
import { setPageLanguage } from '#/platform/page-language';
import { type Catalogue, english, find, own, type TranslationKey } from './catalogue';
import { type DatePhrases, setDateLanguage } from './dates';
import { LocaleList, LocaleMap, nearestCode } from './languages';
import { withLoaded } from './loadable';

export type { TranslationKey };

/** A key that is written out must be in the catalogue. One that is put together at run time may be any text. */
type Key<Text extends string> = [Extract<TranslationKey, Text>] extends [never] ? TranslationKey : Text;

type Values = Record<string, string | number | undefined>;

const logger = LoggerService.createLogger('Localize');

const loaded = new Map([['en', english]]);
let current = { code: 'en', catalogue: english };
let separators: DeviceLocaleSettings | undefined;
/** The code that was last asked for. Texts that arrive after another was chosen come too late. */
let wanted = 'en';

/** Nobody counts more of them. */
const MOST_ZEROS = 20;

/** What any text may name without its caller knowing. */
const addresses: Values = { supportEmail: settings.supportEmail, webHost: settings.webHost };

/** For the user's log, and for whoever works on the app: its tests fail on what a page warns of. */
function warn(message: string): void {
  logger.warn(message);
  console.warn(message);
}

async function load(code: string): Promise<void> {
  try {
    loaded.set(code, (await LocaleMap.get(code)?.()) ?? {});
  } catch (failure) {
    logger.warn(`The texts for "${code}" could not be loaded`, failure);
  }
}

export const Localize = {
  /** The text in the user's language, else in English, else the key. Values fill the places marked `%{name}`. */
  t<Text extends string>(key: Key<Text>, values?: Values): string {
    // Keys are put together from what servers send, too.
    const name = String(key ?? '');
    const text = find(current.catalogue, name) ?? find(english, name) ?? name;
    return text.replace(/%\{(\w+)\}/g, (_, place: string) => {
      const value = own(values ?? {}, place) ?? own(addresses, place);
      // An amount that loses its currency still looks like one.
      if (value === undefined) warn(`The text "${name}" has no value for "${place}".`);
      // A tag or a count is written as it is. What has decimals is an amount.
      const isAmount = typeof value === 'number' && !Number.isInteger(value);
      return isAmount ? Localize.formatNumber(value, 0, false) : String(value ?? '');
    });
  },

  /** In capitals. Languages have their own: a Turkish "i" keeps its dot. */
  capitals: (text: string): string => text.toLocaleUpperCase(Localize.resolveLocale(current.code).replace('_', '-')),

  /** The code of the language list that fits best, else English. */
  resolveLocale: (code: string): string => nearestCode(code) ?? 'en',

  /**
   * Changes the language, and the number separators when they are given: at once, if its texts are there already.
   * Answers the code of the chosen language. If its texts can't be loaded, the app goes on in the language that it has. The
   * next start or choice loads them again.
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

  /** Texts from the backend, where they are harmless. In force until the next `setLocale`. The code goes into web addresses. */
  setLocaleBundle(code?: string, catalogue?: Catalogue): void {
    if (!code || !/^[\w-]+$/.test(code) || !catalogue) return;
    current = { code, catalogue: withLoaded(current.catalogue, catalogue) };
  },

  getCurrentLocale: (): string => current.code,

  getLocales: (): { code: string; name: string; nameLocal: string }[] =>
    [...LocaleList].map(([code, { name, nameLocal }]) => ({ code, name, nameLocal })),

  /** The separators of numbers; "," and "." without settings. */
  setSettings(numberSettings?: DeviceLocaleSettings): void {
    separators = numberSettings;
  },

  getSettings: (): DeviceLocaleSettings | undefined => separators,

  /**
   * A decimal for reading. Digits beyond `decimals` are cut off, never rounded, unless `truncate` is off or nothing would be
   * left: what isn't 0 never reads so. What is no number gives an empty text.
   */
  formatNumber(value: number | string | BigNumber | null | undefined, decimals = 8, truncate = true): string {
    const exact = BigNumber.isBigNumber(value) ? value : parseDecimal(value);
    if (!exact?.isFinite()) return '';
    const cut = truncate ? exact.decimalPlaces(decimals, BigNumber.ROUND_DOWN) : exact;
    const shown = cut.isZero() ? exact.precision(2, BigNumber.ROUND_DOWN) : cut;
    const power = Math.abs(shown.e ?? 0) > MOST_ZEROS ? shown.e : null;
    // 0 has no sign.
    const text = (shown.isZero() ? shown.abs() : shown).shiftedBy(-(power ?? 0)).toFormat({
      groupSize: 3,
      groupSeparator: separators?.delimiter ?? ',',
      decimalSeparator: separators?.separator ?? '.',
    });
    return power === null ? text : `${text} × 10^${power}`;
  },
};
