/**
 * The languages of the app, and the files of their catalogues.
 */
import type { TranslationCatalog } from './catalogue';

/** Code, English name, native name, and other codes that get the same catalogue. In the order of the list. */
const languages: [code: string, name: string, nameLocal: string, ...aliases: string[]][] = [
  ['nl', 'Dutch', 'Nederlands'],
  ['en', 'English', 'English'],
  ['fr', 'French', 'Français'],
  ['ja', 'Japanese', '日本語'],
  ['ko', 'Korean', '한국어'],
  ['de', 'German', 'Deutsch'],
  ['es', 'Spanish (Spain)', 'Español (España)'],
  ['ru', 'Russian', 'русский'],
  ['tr', 'Turkish', 'Türkçe'],
  ['it', 'Italian', 'Italiano'],
  ['el', 'Greek', 'Ελληνικά'],
  ['he', 'Hebrew', 'עברית', 'iw-IL'],
  ['eu', 'Basque', 'Euskara'],
  ['ca', 'Catalan', 'Català'],
  ['pl', 'Polish', 'Polski'],
  ['pt-BR', 'Portuguese (Brazil)', 'Português (Brasileiro)', 'br'],
  ['pt', 'Portuguese (Portugal)', 'Português (Portugal)'],
  ['zh', 'Chinese (Simplified)', '简体中文', 'zh-CN'],
  ['es-419', 'Spanish (Latin America)', 'Español (Latinoamericanos)', 'es_MX'],
  ['kn', 'Kannada', 'ಕನ್ನಡ'],
  ['vi', 'Vietnamese', 'Tiếng Việt'],
  ['ro', 'Romanian', 'Română'],
  ['ar', 'Arabic', 'العربية'],
  ['cs', 'Czech', 'Čeština'],
  ['sk', 'Slovak', 'Slovenský'],
  ['sv', 'Swedish', 'Svenska'],
  ['no-NO', 'Norwegian', 'Norsk', 'nn'],
  ['hr', 'Croatian', 'Hrvatski'],
  ['gl-ES', 'Galician', 'Galego', 'gl'],
  ['sl', 'Slovenian', 'Slovenian'],
  ['bg', 'Bulgarian', 'Български'],
  ['et', 'Estonian', 'Eesti keel'],
  ['da', 'Danish', 'Dansk'],
  ['uk', 'Ukrainian', 'Українська'],
  ['te-IN', 'Telugu', 'తెలుగు', 'te'],
  ['hi-IN', 'Hindi', 'हिन्दी Hindī', 'hi'],
  ['ht', 'Creole', 'Creole', 'fr-HT'],
  ['id', 'Indonesian (Bahasa)', 'Bahasa'],
  ['lv', 'Latvian', 'Latviešu valoda'],
  ['fi', 'Finnish', 'Suomi'],
  ['ka', 'Georgian', 'ქართული ენა (Kartuli ena)'],
  ['af', 'Afrikaans', 'Afrikaans'],
  ['bn-BD', 'Bengali', 'বাংলা Bangla', 'bn'],
  ['ta-IN', 'Tamil', 'தமிழ் Tamiḻ', 'ta'],
  ['en-AU', 'English (Australian)', 'English (Australian)'],
  ['fil', 'Filipino', 'Wikang Filipino'],
  ['sr', 'Serbian', 'српски'],
  ['gu', 'Gujarati', 'ગુજરાતી'],
  ['ml', 'Malayalam', 'മലയാളം'],
  ['hu', 'Hungarian', 'magyar nyelv'],
  ['lt', 'Lithuanian', 'lietuvių kalba'],
  ['zh-TW', 'Chinese (Traditional)', '漢語'],
  ['mr', 'Marathi', 'Marāṭhī, मराठी, 𑘦𑘨𑘰𑘙𑘲'],
  ['pa', 'Punjabi', 'ਪੰਜਾਬੀ'],
  ['kk', 'Kazakh', 'Kazakh'],
  ['uz', 'Uzbek', 'Uzbek'],
  ['ur', 'Urdu', 'اُردُو'],
  ['sd', 'Sindhi', 'سنڌي, सिन्धी, ਸਿੰਧੀ, 𑈩𑈭𑈴𑈝𑈮, 𑋝𑋡𑋟𑋐𑋢'],
  ['sw', 'Swahili', 'Kiswahili'],
];

interface Language {
  name: string;
  nameLocal: string;
  /** File name of the catalogue. */
  source: string;
}

/** Every supported code. An alias stands right behind the code whose names it shares. */
export const LocaleList: ReadonlyMap<string, Language> = new Map(
  languages.flatMap(([code, name, nameLocal, ...aliases]) =>
    [code, ...aliases].map((own) => [own, { name, nameLocal, source: `${code}.json` }] as const),
  ),
);

/** The regions whose Spanish is that of "es-419". Browsers also name all of them together, as 419. */
const latinAmerica = '419 AR BO BR BZ CL CO CR CU DO EC GT HN MX NI PA PE PR PY SV US UY VE'.split(' ');

/** Returns the code whose texts fit best for a device whose language is, for example, "zh_Hant_HK" or "es-MX". */
export function nearestCode(language: string): string | undefined {
  if (LocaleList.has(language)) return language;
  let locale: Intl.Locale;
  try {
    locale = new Intl.Locale(language.replaceAll('_', '-'));
  } catch {
    return undefined;
  }
  const { language: spoken, region = '' } = locale;
  // The browser takes long to find out the script, so it only does that for Chinese.
  const isTraditional = spoken === 'zh' && locale.maximize().script === 'Hant';
  const varieties: Record<string, string> = {
    // The Australian texts use a former name of the app, so only people who choose them get them.
    en: 'en',
    es: latinAmerica.includes(region) ? 'es-419' : 'es',
    // A device with "fr_HT" speaks French, but "fr-HT" in the list is Creole.
    fr: 'fr',
    nb: 'no-NO',
    no: 'no-NO',
    // Hong Kong and Macau write as Taiwan does.
    zh: isTraditional ? 'zh-TW' : 'zh',
  };
  return [varieties[spoken], `${spoken}-${region}`, spoken].find((code) => code && LocaleList.has(code));
}

const files = import.meta.glob<TranslationCatalog>(['/locale/*.json', '!/locale/en.json'], { import: 'default' });

/** For each code, the function that loads its catalogue. English needs none, because its texts are part of the app. */
export const LocaleMap: ReadonlyMap<string, (() => Promise<TranslationCatalog>) | undefined> = new Map(
  [...LocaleList].filter(([code]) => code !== 'en').map(([code, { source }]) => [code, files[`/locale/${source}`]]),
);
