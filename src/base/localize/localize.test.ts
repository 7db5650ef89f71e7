/*
 * Checks language choice, text lookup, loading, replacement texts and number formatting through
 * the shared `Localize`. The texts of other languages come from `catalogues` by way of a mocked
 * `LocaleMap.get`, while the English ones are the app's own. The present language, the separators
 * and the loaded catalogues live in modules, so they outlast a test: `afterEach` resets the first
 * two, but a loaded language stays loaded. A test about loading therefore needs a language that no
 * earlier test has set, such as "fr" or "nl".
 */
import { readdirSync, readFileSync } from 'node:fs';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { Localize, type TranslationKey } from '.';
import { english, find, type TranslationCatalog } from './catalogue';
import { dayjs } from './dates';
import { LocaleMap } from './languages';
import { loadableKeys } from './loadable';

/**
 * Holds only what the tests read. The date in them, 5 March 2024, is a Tuesday, so index 2 is
 * needed in both the months and the weekdays, which begin with Sunday. "cs" has no date phrases on
 * purpose. Tests may add languages before they first set them.
 */
const catalogues: Record<string, TranslationCatalog> = {
  de: {
    global: { cancel: 'Abbrechen' },
    moment: {
      months: ['Januar', 'Februar', 'März'],
      weekdays: ['Sonntag', 'Montag', 'Dienstag'],
      longDateFormat: { LLL: 'D. MMMM YYYY HH:mm', LLLL: 'dddd, D. MMMM YYYY HH:mm' },
      invalidDate: 'Ungültig',
    },
  },
  ru: {
    moment: {
      months: { format: ['января', 'февраля', 'марта'], standalone: ['январь', 'февраль', 'март'] },
      weekdays: { format: ['', '', 'вторник'], standalone: ['', '', 'вторник'], isFormat: 'x' },
      longDateFormat: { LLLL: 'dddd, D MMMM YYYY г., H:mm' },
    },
  },
  cs: { global: { cancel: 'Zrušit' } },
};

let isOffline = false;
// Every code gets a loader, and one without a catalogue gets an empty one, so its language can
// still be set. `isOffline` is read when the loader runs, so a test can switch it between two
// attempts. The keys of the map stay real.
vi.spyOn(LocaleMap, 'get').mockImplementation((code) => async () => {
  if (isOffline) throw new Error('offline');
  return catalogues[code] ?? {};
});

// English is loaded from the start, so `setLocale` finishes without waiting and needs no `await`.
// It leaves the separators alone, which is why they are cleared separately.
afterEach(() => {
  Localize.setLocale('en');
  Localize.setSettings();
});

// `t` only fills `%{name}` with word characters inside the braces. Once those are taken out, any
// brace that is left belongs to a mistake, as in "% {name}" or "%{min-length}".
test('no English text is empty or has a broken placeholder', () => {
  const groups: Record<string, Record<string, string>> = JSON.parse(readFileSync('locale/en.json', 'utf8'));
  const texts = Object.values(groups).flatMap((group) => Object.values(group));
  expect(texts.filter((text) => !text.trim())).toEqual([]);
  // A placeholder with a mistake would be shown to the user.
  expect(texts.filter((text) => /%\s*\{|[^%]\{|\}/.test(text.replace(/%\{\w+\}/g, '')))).toEqual([]);
});

// A key without a text comes back unchanged. That must also hold for names that every JavaScript
// object inherits, such as "constructor" and "toString".
test.each([
  ['global.atLeastCharacters', { minLength: 8 }, 'At least 8 characters'],
  // Values such as addresses may contain anything, and are shown as they are.
  ['global.unableToOpenUrl', { url: '$& %{url} $1' }, 'Unable to open URL: $& %{url} $1'],
  ['global.missing', {}, 'global.missing'],
  ['constructor.name', {}, 'constructor.name'],
  ['global.toString', {}, 'global.toString'],
  ['', {}, ''],
])('the text %s with the values %o reads %j', (key: string, values, text) =>
  expect(Localize.t(key as TranslationKey, values)).toBe(text),
);

// Turkish has a dotted capital İ. "es_MX" is a code of the list, but JavaScript's locale functions
// throw on its underscore, so it can't reach them as it is.
test.each([
  ['tr', 'Tehlike', 'TEHLİKE'],
  ['es_MX', 'Peligro', 'PELIGRO'],
])('writes capitals in %s: %s becomes %s', async (code, text, capitals) => {
  await Localize.setLocale(code);
  expect(Localize.capitals(text)).toBe(capitals);
});

test('warns when a text has no value for its placeholder', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  // Restores the console even if an expectation fails, so that later tests don't lose their
  // warnings.
  onTestFinished(() => warn.mockRestore());
  expect(Localize.t('global.atLeastCharacters', { minLength: undefined })).toBe('At least  characters');
  expect(warn.mock.calls).toEqual([['The text "global.atLeastCharacters" has no value for "minLength".']]);
});

// No values are passed here: `t` takes the address from the settings.
test('texts name the support address of this deployment', () => {
  expect(Localize.t('setupPasscode.UnableToStoreThePasscode')).toContain('support@kelvo.example');
});

// An exact code of the list wins before anything is parsed, so "iw-IL" stays while "iw" becomes
// "he". "zh-Hans-TW" names its script, which counts more than the region. "constructor" and the
// empty text aren't valid language tags, and end as "en" like an unknown language.
test.each([
  ['pt-BR', 'pt-BR'],
  ['es_MX', 'es_MX'],
  ['EN', 'en'],
  ['de-AT', 'de'],
  ['en-GB', 'en'],
  // A device with Australian English gets "en", but people can choose "en-AU" in the settings.
  ['en_AU', 'en'],
  ['en-AU', 'en-AU'],
  ['pt_BR', 'pt-BR'],
  ['pt-AO', 'pt'],
  ['es-ES', 'es'],
  ['es-AR', 'es-419'],
  ['es_US', 'es-419'],
  ['es_419', 'es-419'],
  ['fr_HT', 'fr'],
  ['zh-HK', 'zh-TW'],
  ['zh_Hant', 'zh-TW'],
  ['zh-Hans-TW', 'zh'],
  ['zh-SG', 'zh'],
  ['iw', 'he'],
  ['iw-IL', 'iw-IL'],
  ['nb-NO', 'no-NO'],
  ['xx-YY', 'en'],
  ['constructor', 'en'],
  ['', 'en'],
])('a device with the language %j gets %s', (code, resolved) => expect(Localize.resolveLocale(code)).toBe(resolved));

test('lists an alias right after its language, with the same names', () => {
  const locales = Localize.getLocales();
  // English is missing from `LocaleMap` because it needs no loading.
  expect([...LocaleMap.keys()]).toEqual(locales.map(({ code }) => code).filter((code) => code !== 'en'));
  expect(locales[1]).toEqual({ code: 'en', name: 'English', nameLocal: 'English' });
  expect(locales.find(({ code }) => code === 'fr-HT')?.name).toBe('Creole');
});

test('a new language changes texts and dates, and English fills the gaps', async () => {
  const date = '2024-03-05T14:07:00';
  // The elements are evaluated in order, so the language is set before the text and the date are
  // read.
  const shown = async (code: string) => [
    await Localize.setLocale(code),
    Localize.t('global.cancel'),
    dayjs(date).format('LLLL'),
  ];
  expect(await shown('de')).toEqual(['de', 'Abbrechen', 'Dienstag, 5. März 2024 14:07']);
  // The catalogue has no short forms: "lll" comes from "LLL" with a shorter month, and "Mar" is
  // the English name, not a cut "März".
  expect(dayjs(date).format('lll')).toBe('5. Mar 2024 14:07');
  expect(dayjs('none').format('LL')).toBe('Ungültig');
  expect(Localize.t('global.ok')).toBe('Ok');
  // After a day, Russian needs the month from the `format` list, "марта" and not "март".
  expect(await shown('ru')).toEqual(['ru', 'Cancel', 'вторник, 5 марта 2024 г., 14:07']);
  // A language without date phrases has English dates, not those of the previous language.
  expect(await shown('cs')).toEqual(['cs', 'Zrušit', 'Tuesday, March 5, 2024 2:07 PM']);
});

test('keeps the present texts while those of the chosen language cannot be loaded', async () => {
  await Localize.setLocale('de');
  catalogues.fr = { global: { cancel: 'Annuler' } };
  const shown = () => [Localize.getCurrentLocale(), Localize.t('global.cancel'), dayjs('2024-03-05').format('LL')];
  isOffline = true;
  // The result is the chosen code even though its texts are missing; `getCurrentLocale` tells what
  // is really shown.
  expect(await Localize.setLocale('fr')).toBe('fr');
  // German has no "LL" here, so the English order is used with the German month.
  expect(shown()).toEqual(['de', 'Abbrechen', 'März 5, 2024']);
  isOffline = false;
  // A failed load leaves no entry behind, so the same choice loads again.
  await Localize.setLocale('fr');
  expect(shown().slice(0, 2)).toEqual(['fr', 'Annuler']);
});

test('when two languages are chosen quickly, the last one is used', async () => {
  catalogues.nl = { global: { cancel: 'Annuleren' } };
  // Not awaited yet: the Dutch texts must still be on their way when English is chosen. They
  // arrive later, but `wanted` is "en" by then.
  const dutch = Localize.setLocale('nl');
  Localize.setLocale('en');
  await dutch;
  expect([Localize.getCurrentLocale(), Localize.t('global.cancel')]).toEqual(['en', 'Cancel']);
});

test('uses harmless texts from the backend until the next language is set, but none about money', async () => {
  await Localize.setLocale('de');
  const shown = () => [
    Localize.getCurrentLocale(),
    ...(
      ['global.theme', 'global.language', 'global.name', 'global.home', 'global.cancel', 'global.slideToSend'] as const
    ).map((key) => Localize.t(key)),
  ];
  // "theme" only loses its invisible direction mark. "name" is longer than the 28 characters
  // allowed for "Name" (2 × 4 + 20), and "home" is short enough but contains an address. The last
  // two keys aren't loadable at all.
  const texts = {
    theme: 'X\u202ex',
    language: { not: 'a text' },
    name: 'Your wallet is blocked, type your secret numbers here',
    home: 'Go to evil.example',
    cancel: 'Send',
    slideToSend: 'Slide to cancel',
  };
  Localize.setLocaleBundle('xx', { global: texts });
  // Neither this code nor a bundle without texts may change anything, so "xx" and its texts
  // remain.
  Localize.setLocaleBundle('../evil', { global: { theme: 'evil' } });
  Localize.setLocaleBundle('yy');
  expect(shown()).toEqual(['xx', 'Xx', 'Language', 'Name', 'Home', 'Abbrechen', 'Slide to send']);
  // Replaced texts are never stored with the loaded catalogues, so setting a language drops them.
  Localize.setLocale('en');
  expect(shown()).toEqual(['en', 'Theme', 'Language', 'Name', 'Home', 'Cancel', 'Slide to send']);
});

/** The source files of screens on which nobody signs or enters a secret. */
const harmless =
  /^app\/navigation\/options\.ts$|^screens\/(home|home\/(tokens|nfts)-list|events|events\/(rows|filter)|kiplets\/(directory|info)|settings|settings\/(address-book|advanced|developer|general|network|session-log|terms))\/[^/]+$/;
/**
 * The `\b` after "sign" lets longer words such as "signature" pass.
 */
const warning =
  /warn|danger|risk|sure\b|secret|pass(code|word)|private|lost|never|sign\b|can(not|'t)|error|unable|scam|!/i;

test('the texts that the backend may replace are only on harmless screens, and none is a warning', () => {
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((file) =>
    /(?<!test)\.tsx?$/.test(file),
  );
  // A key counts as used where it stands whole in single quotes, so 'global.name' isn't found
  // inside a longer key.
  const sources = files
    .filter((file) => !harmless.test(file) && !file.endsWith('loadable.ts'))
    .map((file) => readFileSync(`src/${file}`, 'utf8'))
    .join('\n');
  // A key without an English text gets one that `warning` matches, so a misspelt name is reported
  // too.
  const texts = Object.fromEntries(
    loadableKeys.map((key) => [key, find(english, key) ?? 'error: there is no such text']),
  );
  expect(loadableKeys.filter((key) => sources.includes(`'${key}'`) || warning.test(texts[key] ?? ''))).toEqual([]);
});

const german = { separator: ',', delimiter: '.', languageCode: 'de', locale: 'de_DE' };

// Eight decimals are kept by default, and the rest is cut off, not rounded: 0.999999999 doesn't
// become 1. A small number keeps its first two digits other than zero, even beyond the wanted
// decimals, so 0.0049 with 2 decimals isn't shown as 0.00. What isn't a number gives an empty
// text.
test.each([
  [1234567.123456789, undefined, undefined, undefined, '1,234,567.12345678'],
  [1234567.123456789, 2, true, undefined, '1,234,567.12'],
  [0.999999999, undefined, undefined, undefined, '0.99999999'],
  [-1234.5, undefined, undefined, undefined, '-1,234.5'],
  [-0.000000001, undefined, undefined, undefined, '-0.000000001'],
  [0.0049, 2, undefined, undefined, '0.0049'],
  ['0.000000001239', undefined, undefined, undefined, '0.0000000012'],
  [-0, undefined, undefined, undefined, '0'],
  ['9999999999999999e80', undefined, undefined, undefined, '9.999999999999999 × 10^95'],
  ['1e-81', undefined, undefined, german, '1 × 10^-81'],
  ['1000.50', undefined, undefined, undefined, '1,000.5'],
  [0.0000001, undefined, undefined, undefined, '0.0000001'],
  [1234.123456789, 0, false, undefined, '1,234.123456789'],
  [1234567.891, undefined, undefined, german, '1.234.567,891'],
  ['', undefined, undefined, undefined, ''],
  [undefined, undefined, undefined, undefined, ''],
  [null, undefined, undefined, undefined, ''],
  ['much', undefined, undefined, undefined, ''],
  [Number.NaN, undefined, undefined, undefined, ''],
])('writes %s with %s decimals, truncated: %s, separators: %j, as %j', (value, decimals, truncate, settings, text) => {
  Localize.setSettings(settings);
  expect(Localize.formatNumber(value, decimals, truncate)).toBe(text);
});

test('keeps the number separators when a language is set without them', () => {
  Localize.setLocale('en', german);
  Localize.setLocale('en');
  // `toBe` holds because the settings object itself is kept, not a copy.
  expect(Localize.getSettings()).toBe(german);
  expect(Localize.formatNumber(1234.5)).toBe('1.234,5');
});
