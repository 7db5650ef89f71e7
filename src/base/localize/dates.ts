/**
 * Formats dates in the user's language and in the time zone of the device. All dates use this library. In formats,
 * write the year as "YYYY", because there is no shorter form.
 */
import dayjs from 'dayjs';
import localizedFormat from 'dayjs/plugin/localizedFormat';
import { followLanguage } from './texts';

dayjs.extend(localizedFormat);

export { dayjs };

/** Weekday, date and time. */
export const longDate = (date: string): string => dayjs(date).format('LLLL');

/** The short date, with the time. `date` is ISO 8601 text, or milliseconds since 1970. */
export const FormatDate = (date: string | number): string => dayjs(date).format('lll');

/** Writes a time in seconds since 1970 like `FormatDate`. */
export const FormatTimestamp = (seconds: number): string => FormatDate(seconds * 1000);

/** The time of day, with seconds. */
export const FormatTime = (date: string | number): string => dayjs(date).format('LTS');

/** In some languages, a name changes its form inside a date. */
type Names = string[] | { format: string[]; standalone: string[] };

/** The `moment` group of a catalogue. Missing texts stay English. */
export interface DatePhrases {
  months?: Names;
  monthsShort?: Names;
  /** Begins with Sunday. */
  weekdays?: Names;
  /** Formats with the names "LT", "LTS", "L" to "LLLL" and "l" to "llll". */
  longDateFormat?: Record<string, string>;
  /** Shown for an invalid date. */
  invalidDate?: string;
}

/** Chooses the form of a name that the app's formats need. A month follows its day, and a weekday stands alone. */
const choose = (form: 'format' | 'standalone', names?: Names) => (Array.isArray(names) ? names : names?.[form]);

/** Sets the language of all dates. Without `phrases`, it is English. */
function setDateLanguage(code: string, phrases?: DatePhrases): void {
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

followLanguage(({ code, catalogue }) => setDateLanguage(code, catalogue.moment as DatePhrases | undefined));
