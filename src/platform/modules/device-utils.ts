/**
 * Facts about the phone, as far as browsers reveal them.
 */

export interface DeviceLocaleSettings {
  /** Between groups of digits. */
  delimiter: string;
  languageCode: string;
  locale: string;
  /** Between the whole number and its fraction. */
  separator: string;
}

/** Returns the first match of the pattern in the browser's description of itself. */
function described(pattern: RegExp): string {
  return navigator.userAgent.match(pattern)?.[0].replace('/', ' ') ?? 'unknown';
}

/** If the system has no language, some browsers report "C", which is invalid everywhere else. */
function browserLanguage(): string {
  try {
    return Intl.getCanonicalLocales(navigator.language)[0] ?? 'en-US';
  } catch {
    return 'en-US';
  }
}

const known = new Map<string, Record<string, string>>();

/** The app writes numbers with Latin digits in every language. */
function separatorsOf(language: string): Record<string, string> {
  let signs = known.get(language);
  if (!signs) {
    const parts = new Intl.NumberFormat(language, { numberingSystem: 'latn' }).formatToParts(1234567.8);
    signs = Object.fromEntries(parts.map(({ type, value }) => [type, value]));
    known.set(language, signs);
  }
  return signs;
}

export const DeviceUtilsModule = {
  brand: 'Browser',
  get model(): string {
    return described(/(Firefox|Chrome|Safari)\/\d+/);
  },
  get osVersion(): string {
    return described(/(Android|Windows NT|Mac OS X|iPhone OS) [\d._]+|CrOS|Linux/);
  },
  layoutInsets: { top: 0, bottom: 0 },

  /** A page can't check this. */
  isRooted: async () => false,
  isJailBroken: async () => false,

  getTimeZone: async () => Intl.DateTimeFormat().resolvedOptions().timeZone,

  async getLocalSetting(): Promise<DeviceLocaleSettings> {
    const language = browserLanguage();
    return {
      languageCode: language.split('-')[0] ?? '',
      locale: language.replaceAll('-', '_'),
      // Calculated on first use, because it takes the browser several milliseconds.
      get delimiter() {
        return separatorsOf(language).group ?? '';
      },
      get separator() {
        return separatorsOf(language).decimal ?? '.';
      },
    };
  },

  /**
   * Whole seconds on a clock that continues while the app is closed or the device sleeps. Browsers don't reveal when
   * the device was started, so this counts from 1970. Setting the device's clock back doesn't stop it, because the page
   * also has a clock that nobody can set, although that one may stop while the device sleeps.
   */
  getElapsedRealtime: async () => Math.floor(Math.max(Date.now(), performance.timeOrigin + performance.now()) / 1000),
};
