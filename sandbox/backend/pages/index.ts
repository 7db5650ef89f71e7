/**
 * Finds the web pages of the backend by their path.
 */
import type { State } from '../call';
import { renderKiplet } from '../kiplets/page';
import { renderShop } from '../shop';
import { renderLedgerEntry } from './explorer';
import { type Page, renderPage } from './frame';
import hooksStyle from './hooks.css?raw';
import hooksScript from './hooks.js?raw';
import { allQuestions, changes, credits, questions, terms } from './texts';

type Headers = Record<string, unknown>;
/**
 * `parts` holds the groups that the path's pattern captured. A function may still return
 * `undefined` after its pattern has matched.
 */
type Find = (state: State, url: URL, parts: string[]) => Page | undefined;

const read = (title: string, content: string): Page => ({ title, body: `<main>${content}</main>` });

/**
 * For "/explorer/1/ABC" the last entry gets ["1", "ABC"]. An optional group that matched nothing
 * arrives as `undefined`, so "/redir/faq" takes the default topic, finds no question under it and
 * shows them all.
 */
const pages: [path: RegExp, find: Find][] = [
  [/^\/$/, renderShop],
  [
    /^\/app\/webviews\/tos-privacy\/[\w-]+$/,
    ({ termsVersion }) => ({
      ...read('Terms of use and privacy', terms),
      style: ':root { scrollbar-width: none }',
      script: `ReactNativeWebView.postMessage(JSON.stringify({ version: ${termsVersion} }));`,
    }),
  ],
  [/^\/app\/webviews\/update\/[\w-]+\/?$/, () => read("What's new", changes)],
  [/^\/app\/webviews\/credits\/[\w-]+$/, () => read('Credits', credits)],
  [/^\/app\/webviews\/hooks\/[\w-]+$/, () => ({ ...read('Hooks', ''), style: hooksStyle, script: hooksScript })],
  [/^\/detect\/kiplet:[\w.-]+$/, (state, { searchParams }) => renderKiplet(searchParams.get('kipletToken'), state)],
  [/^\/redir\/faq(?:\/([\w-]+))?/, (_, __, [topic = '']) => read('Questions', questions[topic] ?? allQuestions)],
  [/^\/explorer\/(\d+)\/(\w+)$/, (state, _, [network = '', id = '']) => renderLedgerEntry(state, Number(network), id)],
];

/** Returns the page as HTML, or `undefined` if there is none. */
export function findPage(url: URL, headers: Headers, state: State): string | undefined {
  for (const [path, find] of pages) {
    const match = url.pathname.match(path);
    const page = match && find(state, url, match.slice(1));
    // A matching path without a page doesn't end the search. If no later entry has one either, the
    // result is `undefined`.
    if (!page) continue;
    const { searchParams } = url;
    // The header wins over both parameters. Only a missing value passes the choice on: an empty
    // "theme=" still beats "kipletStyle". With an empty or unknown name, renderPage uses the
    // system's colours.
    const theme = headers['X-Kelvo-Style'] ?? searchParams.get('theme') ?? searchParams.get('kipletStyle');
    return renderPage(page, String(theme ?? ''));
  }
  return undefined;
}
