/**
 * Fonts for other scripts. They use the names of the app's own fonts, so that styles don't have to know them, and each
 * file is loaded when a text needs it.
 */

type Faces = () => Promise<{ default: string }>;

const general: Faces = () => import('@fontsource-variable/noto-sans/index.css?inline');
const arabic: Faces = () => import('@fontsource-variable/noto-sans-arabic/index.css?inline');
const hebrew: Faces = () => import('@fontsource-variable/noto-sans-hebrew/index.css?inline');
const devanagari: Faces = () => import('@fontsource-variable/noto-sans-devanagari/index.css?inline');

const facesOf: Record<string, Faces | undefined> = {
  ar: arabic,
  bg: general,
  bn: () => import('@fontsource-variable/noto-sans-bengali/index.css?inline'),
  el: general,
  gu: () => import('@fontsource-variable/noto-sans-gujarati/index.css?inline'),
  he: hebrew,
  hi: devanagari,
  iw: hebrew,
  ja: () => import('@fontsource-variable/noto-sans-jp/index.css?inline'),
  ka: () => import('@fontsource-variable/noto-sans-georgian/index.css?inline'),
  kk: general,
  kn: () => import('@fontsource-variable/noto-sans-kannada/index.css?inline'),
  ko: () => import('@fontsource-variable/noto-sans-kr/index.css?inline'),
  ml: () => import('@fontsource-variable/noto-sans-malayalam/index.css?inline'),
  mr: devanagari,
  pa: () => import('@fontsource-variable/noto-sans-gurmukhi/index.css?inline'),
  ru: general,
  sd: arabic,
  sr: general,
  ta: () => import('@fontsource-variable/noto-sans-tamil/index.css?inline'),
  te: () => import('@fontsource-variable/noto-sans-telugu/index.css?inline'),
  uk: general,
  ur: arabic,
  vi: general,
  zh: () => import('@fontsource-variable/noto-sans-sc/index.css?inline'),
  'zh-TW': () => import('@fontsource-variable/noto-sans-tc/index.css?inline'),
};

const families = [
  ['Proxima Nova Regular', 400, '105%', '35%'],
  ['Proxima Nova Bold', 700, '105%', '35%'],
  ['Proxima Nova Extrabold', 800, '95%', '25%'],
] as const;

/** The style sheets in the page. Each has the fonts of one script. */
const sheets = new Map<Faces, HTMLStyleElement>();

const facesFor = (language: string) => facesOf[language] ?? facesOf[language.split(/[-_]/)[0] ?? ''];

/** Adds the fonts that this language needs. Until they are loaded, the device's own fonts are used. */
export function addLetters(language: string): void {
  const faces = facesFor(language);
  if (!faces) return;
  const own = sheetOf(faces);
  // If two fonts have the same letter, the later one is used. The order is: other languages, this language, the app's
  // own fonts.
  document.head.prepend(own);
  for (const sheet of sheets.values()) if (sheet !== own) document.head.prepend(sheet);
  // The app's fonts have only half of the Vietnamese letters. All letters should come from the same font.
  if (language === 'vi') document.head.append(own);
}

/** For the list of languages, where each name is in its own script. */
export function addLettersOfAllLanguages(): void {
  for (const faces of Object.values(facesOf)) {
    if (faces && !sheets.has(faces)) document.head.prepend(sheetOf(faces));
  }
}

function sheetOf(faces: Faces): HTMLStyleElement {
  const sheet = sheets.get(faces) ?? document.createElement('style');
  if (!sheets.has(faces)) {
    sheets.set(faces, sheet);
    faces().then(
      ({ default: css }) => {
        sheet.textContent = underOwnNames(css);
      },
      () => sheets.delete(faces),
    );
  }
  return sheet;
}

const underOwnNames = (css: string): string =>
  families
    .map(([family, weight, ascent, descent]) =>
      css
        .replaceAll(/font-family:[^;]+/g, `font-family:"${family}"`)
        .replaceAll(
          /font-weight:[^;]+/g,
          `font-weight:${weight};ascent-override:${ascent};descent-override:${descent};line-gap-override:0%`,
        ),
    )
    .join('');
