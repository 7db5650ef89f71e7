/*
 * Compares each translated catalogue with the English one, then formats real dates through
 * `Localize`. The first part reads the JSON files directly from the `locale` folder, relative to
 * the working directory, so a mistake shows up even in a text that no screen loads. The second
 * part switches the language of the whole module, which is why English is restored at the end.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { afterAll, expect, test } from 'vitest';
import { Localize } from '.';
import type { TranslationCatalog } from './catalogue';
import { type DatePhrases, dayjs } from './dates';
import { LocaleList } from './languages';

const files = readdirSync('locale').filter((name) => name !== 'en.json');

/** Texts that don't mention the currency or address of the English text, because they are more general. */
const general = ['home.whatAreOtherAssets', 'home.youDonNotHaveOtherAssets', 'account.accountAlreadyExist'];

/** Texts with their own line breaks. */
const ownLines = ['ja events.andValidatedInLedger', 'ja events.onDate', 'zh onboarding.slideOne_title'];

/** Languages with another script, and a letter of that script. */
const scripts: Record<string, RegExp | undefined> = {
  Arab: /\p{sc=Arab}/u,
  Beng: /\p{sc=Beng}/u,
  Cyrl: /\p{sc=Cyrl}/u,
  Deva: /\p{sc=Deva}/u,
  Geor: /\p{sc=Geor}/u,
  Grek: /\p{sc=Grek}/u,
  Gujr: /\p{sc=Gujr}/u,
  Guru: /\p{sc=Guru}/u,
  Hans: /\p{sc=Han}/u,
  Hant: /\p{sc=Han}/u,
  Hebr: /\p{sc=Hebr}/u,
  Jpan: /[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}]/u,
  Knda: /\p{sc=Knda}/u,
  Kore: /\p{sc=Hang}/u,
  Mlym: /\p{sc=Mlym}/u,
  Taml: /\p{sc=Taml}/u,
  Telu: /\p{sc=Telu}/u,
};

/**
 * Flattens a catalogue to entries such as "home.title", in the order of the file, which the
 * comparison of keys relies on. The group `moment` is left out because it holds lists and formats
 * instead of plain texts.
 */
function textsOf(catalogue: TranslationCatalog): Map<string, string> {
  const groups = Object.entries(catalogue).filter(([group]) => group !== 'moment');
  return new Map(
    groups.flatMap(([group, texts]) => Object.entries(texts).map(([key, text]) => [`${group}.${key}`, text])),
  );
}

const inEnglish = textsOf(JSON.parse(readFileSync('locale/en.json', 'utf8')));
/**
 * Sorted and without duplicates, so a translation may move or repeat a placeholder: "%{b} %{a}
 * %{b}" equals "%{a} %{b}".
 */
const placeholders = (text: string) => [...new Set(text.match(/%\{\w+\}/g))].sort();
/**
 * Keeps the breaks themselves, so "\r\n" in place of "\n" counts as a difference too.
 */
const lineBreaks = (text: string) => text.match(/\r?\n/g) ?? [];

/** Lists everything that is wrong with a translation. */
function faultsOf(language: string, key: string, text: string, original: string): string[] {
  const wanted = placeholders(original);
  const found = placeholders(text);
  const hasOwnLines = ownLines.includes(`${language} ${key}`);
  // A more general text may drop placeholders of the English one, but it may not bring in new
  // ones.
  const leftOut = general.includes(key) && found.every((name) => wanted.includes(name));
  // Each entry is either `false` or a message, and the filter keeps the messages. Correct
  // placeholders are removed before the search for broken ones: "%{na me}" isn't removed, so its
  // brace gives it away.
  return [
    !text.trim() && 'is empty',
    text === original && 'is the English one: leave it out',
    text !== text.normalize() && 'has letters that are put together from parts',
    String(found) !== String(wanted) && !leftOut && `has ${found} for ${wanted}`,
    /%\s*\{|[^%]\{|\}/.test(text.replace(/%\{\w+\}/g, '')) && 'has a broken placeholder',
    !hasOwnLines && String(lineBreaks(text)) !== String(lineBreaks(original)) && 'breaks its lines elsewhere',
    !hasOwnLines && text.trim() !== text && original.trim() === original && 'has blanks at an end',
    /[^\S\r\n]{2}/.test(text) && 'has two blanks in a row',
    // These characters would also change the direction of an address.
    /[\u200e\u200f\u202a-\u202e\u2066-\u2069]/.test(text) && 'turns the direction',
  ].filter((fault) => fault !== false);
}

test('each language has a catalogue, and each catalogue belongs to a language', () => {
  // A set, so a file that several languages share counts once.
  const sources = new Set([...LocaleList.values()].map(({ source }) => source));
  expect([...files, 'en.json'].sort()).toEqual([...sources].sort());
});

test.each(files)('%s says the same as the English texts', (file) => {
  const language = file.replace('.json', '');
  const raw = readFileSync(`locale/${file}`, 'utf8');
  const catalogue: TranslationCatalog = JSON.parse(raw);
  const texts = textsOf(catalogue);
  // If a file had a key twice, reading it would drop one of the texts.
  expect(`${JSON.stringify(catalogue, null, 2)}\n`).toBe(raw);
  // Keys may be missing, but the rest must stand in the English order. A key that English doesn't
  // have fails here as well.
  expect([...texts.keys()]).toEqual([...inEnglish.keys()].filter((key) => texts.has(key)));
  // Collects the faults of the whole file first, so that one run reports them together.
  const faults = [...texts].flatMap(([key, text]) =>
    faultsOf(language, key, text, inEnglish.get(key) ?? '').map((fault) => `${key} ${fault}: ${text}`),
  );
  expect(faults).toEqual([]);

  // `maximize` adds the likely script, so "ja" becomes "ja-Jpan-JP". A script that isn't in the
  // table, such as Latin, gives no pattern, and the check below is skipped.
  const letter = scripts[new Intl.Locale(language).maximize().script ?? ''];
  const written = [...texts.values()].filter((text) => letter?.test(text));
  // Some texts stay English, or are abbreviations.
  if (letter) expect(written.length / texts.size).toBeGreaterThan(0.95);

  // Short month names may be missing, since the date code then falls back to shortened English
  // ones. Full months and weekdays must be complete.
  const { months, monthsShort, weekdays, longDateFormat, invalidDate } = catalogue.moment as DatePhrases;
  const count = (names: DatePhrases['months']) => (Array.isArray(names) ? names : names?.format)?.length;
  expect([count(months), count(monthsShort) ?? 12, count(weekdays)]).toEqual([12, 12, 7]);
  // The lowercase formats aren't required, because dayjs derives them from the uppercase ones.
  expect(Object.keys(longDateFormat ?? {})).toEqual(expect.arrayContaining(['LT', 'LTS', 'L', 'LL', 'LLL', 'LLLL']));
  expect(invalidDate).toBeTruthy();
});

afterAll(() => Localize.setLocale('en'));

// The last column uses a fixed format with the day first, so Japanese gives "05 3月" there,
// although its own formats begin with the year.
test.each([
  ['nl', 'dinsdag 5 maart 2024 14:07', '5 Mar 2024 14:07', '05 Mar'],
  ['fr', 'mardi 5 mars 2024 14:07', '5 mars 2024 14:07', '05 mars'],
  ['ja', '2024年3月5日 火曜日 14:07', '2024年3月5日 14:07', '05 3月'],
  ['ko', '2024년 3월 5일 화요일 PM 2:07', '2024년 3월 5일 PM 2:07', '05 3월'],
  ['de', 'Dienstag, 5. März 2024 14:07', '5. März 2024 14:07', '05 März'],
  ['es', 'martes, 5 de marzo de 2024 14:07', '5 de Mar de 2024 14:07', '05 Mar'],
  ['ru', 'вторник, 5 марта 2024 г., 14:07', '5 мар. 2024 г., 14:07', '05 мар.'],
  ['pl', 'wtorek, 5 marca 2024 14:07', '5 mar 2024 14:07', '05 mar'],
])('dates in %s', async (code, ...dates) => {
  // Must be awaited: dates follow the language only once it has been set.
  await Localize.setLocale(code);
  // Without an offset, the text is read as local time, so 14:07 is expected in whatever time zone
  // the test runs.
  const date = dayjs('2024-03-05T14:07:00');
  expect([date.format('LLLL'), date.format('lll'), date.format('DD MMM')]).toEqual(dates);
});
