/**
 * Asks the relay for a page. A browser can neither add headers to a frame's request nor see it fail.
 *
 * The relay serves the following on an origin that isn't the app's:
 * - `POST {relayUrl}` with the JSON `{ uri, headers, userAgent }`: `headers` is a record of texts, `userAgent` may be
 *   missing. It makes that one request and answers 200 with the JSON `{ address }`, where the page it got can be
 *   loaded, or `{ error }`, a text for the user. It fetches from the hosts that it knows, and from no others.
 * - `GET {address}`: the page, as HTML with `<script>${bridgeScript}</script>` at the start of its head, and without a
 *   policy that would stop the script. Whatever else the page asks for passes through without the headers. Each further
 *   HTML page needs the script as well: one without it counts as not loaded.
 * - CORS for the app's origin on the first; the second is loaded by a frame whose own origin is "null".
 */
type PageRequest = { uri: string; headers?: Record<string, string>; userAgent?: string };

let relayUrl = '';

export function configureWebView(options: { relayUrl: string }): void {
  relayUrl = options.relayUrl;
}

/** The address at which the frame finds the page. */
export async function requestPage(page: PageRequest, signal: AbortSignal): Promise<string> {
  const body = JSON.stringify({ uri: page.uri, headers: page.headers ?? {}, userAgent: page.userAgent });
  const response = await fetch(relayUrl, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    credentials: 'omit',
    // The page may have been made for one user.
    cache: 'no-store',
    body,
    signal,
  }).catch((cause: unknown) => {
    throw new Error('The page could not be loaded.', { cause });
  });
  // Whatever stands before a relay may answer in its place, with a page of its own.
  return readAnswer(await response.json().catch(() => undefined));
}

export function readAnswer(answer: unknown): string {
  const { address, error } = Object(answer) as { address?: unknown; error?: unknown };
  if (typeof error === 'string') throw new Error(error);
  // Only the relay's own origin is kept apart from everything else.
  if (typeof address !== 'string' || !URL.canParse(address) || new URL(address).origin !== new URL(relayUrl).origin) {
    throw new Error('The page could not be loaded.');
  }
  return address;
}
