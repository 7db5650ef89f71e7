/**
 * The web pages that the wallet shows in a web view. Each is a function of its path and of the request's headers.
 */
import { bridgeScript } from '#/platform/web-view/bridge-script';
import type { State } from './calls';

type Headers = Record<string, string>;

/** Background, text and quiet text of each of the app's themes. */
const inks: Record<string, [string, string, string]> = {
  light: ['#ffffff', '#000000', '#606885'],
  dark: ['#000000', '#ffffff', '#a6a9b8'],
  moonlight: ['#181a21', '#ffffff', '#a6a9b8'],
  royal: ['#030b36', '#ffffff', '#a6a9b8'],
};

/**
 * The patterns are anchored at both ends, so a path must match as a whole. Each render returns
 * finished HTML and script text, which renderPage inserts without escaping.
 */
const pages: { path: RegExp; render(state: State): { title: string; body: string; script?: string } }[] = [
  {
    path: /^\/app\/webviews\/tos-privacy\/[\w-]+$/,
    // The const `terms` is declared further down. That works because this function reads it only
    // when a page is asked for, after the module has loaded. `termsVersion` goes into the script
    // as source text, so it must form a valid JavaScript expression: 3 makes the page post
    // {"version":3}.
    render: ({ termsVersion }) => ({
      title: 'Terms of use and privacy',
      body: terms,
      script: `ReactNativeWebView.postMessage(JSON.stringify({ version: ${termsVersion} }));`,
    }),
  },
];

/** The page at that path as HTML, or nothing when there is none. */
export function renderPage(path: string, headers: Headers, state: State): string | undefined {
  // The path must come without its query: "/app/webviews/tos-privacy/en" matches, but with "?x=1"
  // behind it the end anchor fails.
  const page = pages.find((candidate) => candidate.path.test(path));
  if (!page) return undefined;
  const { title, body, script = '' } = page.render(state);
  // Header name and theme name are both matched by exact case. A missing header becomes an empty
  // text, which is no key of `inks`, so the light colours apply. "Royal" ends there too, while
  // "royal" gives the background #030b36.
  const [background, ink, quiet] = inks[headers['X-Kelvo-Style'] ?? ''] ?? inks.light ?? [];
  // The bridge script comes first in the head, so it runs before the page's own script. That one
  // stands behind the body, whose elements exist by then.
  return `<!doctype html>
<html lang="en">
<head>
<script>${bridgeScript}</script>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${title}</title>
<style>
  body { margin: 0; padding: 4px 20px 32px; background: ${background}; color: ${ink}; font: 15px/1.55 system-ui, sans-serif }
  h1 { font-size: 22px; line-height: 1.25; margin: 12px 0 }
  h2 { font-size: 16px; margin: 24px 0 4px }
  p { margin: 0 0 10px; color: ${quiet} }
</style>
</head>
<body>
${body}
<script>${script}</script>
</body>
</html>`;
}

const terms = `<h1>Terms of use and privacy</h1>
<p>These are the terms of the sandbox that runs on your own machine. They stand in for the real ones while you try Kelvo.</p>
<h2>Your keys are yours</h2>
<p>Kelvo keeps your keys on this device, encrypted with your passcode. Nobody else has a copy: not us, not anyone. If you lose
your keys and your passcode, nobody can bring your accounts back.</p>
<h2>Transactions are final</h2>
<p>What you sign and send can't be taken back. Read what Kelvo shows you before you slide to accept.</p>
<h2>What we know about you</h2>
<p>The backend knows an identifier of this device, the language and currency that you chose, and the addresses that you ask it
about. It never sees a key or a passcode.</p>
<h2>No advice</h2>
<p>Prices and names of tokens are shown as they reach us. They are no recommendation to buy or sell.</p>
<h2>Changes</h2>
<p>When these terms change, Kelvo asks you again.</p>`;
