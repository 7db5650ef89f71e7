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
    // The app writes Latin digits in every language.
    const parts = new Intl.NumberFormat(navigator.language, { numberingSystem: 'latn' }).formatToParts(1234567.8);
    const sign = (type: string) => parts.find((part) => part.type === type)?.value ?? '';
    return {
      delimiter: sign('group'),
      languageCode: navigator.language.split('-')[0] ?? '',
      locale: navigator.language.replaceAll('-', '_'),
      separator: sign('decimal'),
    };
  },

  /**
   * Whole seconds on a clock that runs on while the app is closed or the device sleeps. A browser doesn't tell when the
   * device was started, so this one counts from 1970. Whoever sets the device's clock back makes it look restarted,
   * which locks the app.
   */
  getElapsedRealtime: async () => Math.floor(Date.now() / 1000),
};
