/**
 * What there is to know of the phone, as far as a browser tells.
 */

export interface DeviceLocaleSettings {
  /** Between groups of digits. */
  delimiter: string;
  languageCode: string;
  locale: string;
  /** Between whole and fraction. */
  separator: string;
}

/** The first part of the browser's description of itself that the pattern finds. */
function described(pattern: RegExp): string {
  return navigator.userAgent.match(pattern)?.[0].replace('/', ' ') ?? 'unknown';
}

/** Where the system has no language set, some browsers name "C", with which they can do nothing themselves. */
function browserLanguage(): string {
  try {
    return Intl.getCanonicalLocales(navigator.language)[0] ?? 'en-US';
  } catch {
    return 'en-US';
  }
}

const known = new Map<string, Record<string, string>>();

/** The app writes Latin digits in every language. */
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

  /** A page can't look at the system beneath it. */
  isRooted: async () => false,
  isJailBroken: async () => false,

  getTimeZone: async () => Intl.DateTimeFormat().resolvedOptions().timeZone,

  async getLocalSetting(): Promise<DeviceLocaleSettings> {
    const language = browserLanguage();
    return {
      languageCode: language.split('-')[0] ?? '',
      locale: language.replaceAll('-', '_'),
      // Only the first number needs them: the browser takes several milliseconds to find out.
      get delimiter() {
        return separatorsOf(language).group ?? '';
      },
      get separator() {
        return separatorsOf(language).decimal ?? '.';
      },
    };
  },

  /**
   * Whole seconds on a clock that runs on while the app is closed or the device sleeps. A browser doesn't tell when the
   * device was started, so this one counts from 1970. Setting the device's clock back doesn't stop it: the page has one of
   * its own, which nobody can set, but which may rest while the device sleeps.
   */
  getElapsedRealtime: async () => Math.floor(Math.max(Date.now(), performance.timeOrigin + performance.now()) / 1000),
};
