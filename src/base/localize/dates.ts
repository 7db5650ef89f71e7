/**
 * The app's one date library, which speaks the user's language. Dates show in the device's time zone, as they do by
 * themselves: there is no zone to set. A year is "YYYY"; the library has no shorter sign for it.
 */
import dayjs from 'dayjs';
import localizedFormat from 'dayjs/plugin/localizedFormat';

dayjs.extend(localizedFormat);

export { dayjs };

/** Some languages bend a name when it stands inside a date. */
type Names = string[] | { format: string[]; standalone: string[] };

/** What a catalogue's `moment` group tells of its language. Whatever is missing stays English. */
export interface DatePhrases {
  months?: Names;
  monthsShort?: Names;
  /** From Sunday. */
  weekdays?: Names;
  /** Patterns by their names "LT", "LTS", "L" to "LLLL" and "l" to "llll". */
  longDateFormat?: Record<string, string>;
  /** Shown for a date that can't be read. */
  invalidDate?: string;
}

/** Which form the app's own formats need: a month's name always follows its day, a weekday's stands alone. */
const choose = (form: 'format' | 'standalone', names?: Names) => (Array.isArray(names) ? names : names?.[form]);

/** Every date shown from now on speaks this language: English without phrases. */
export function setDateLanguage(code: string, phrases?: DatePhrases): void {
  if (!phrases) {
    dayjs.locale('en');
    return;
  }
  const english = dayjs.Ls.en;
  dayjs.locale(code, {
    months: choose('format', phrases.months) ?? english?.months,
    monthsShort: choose('format', phrases.monthsShort) ?? english?.months?.map((name) => name.slice(0, 3)),
    weekdays: choose('standalone', phrases.weekdays) ?? english?.weekdays,
    formats: { ...english?.formats, ...phrases.longDateFormat },
    ...(phrases.invalidDate && { invalidDate: phrases.invalidDate }),
  });
}
