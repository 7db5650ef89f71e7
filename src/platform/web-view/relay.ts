/**
 * Asks the relay for a page. A browser can't add headers to the request of a frame, and can't tell when it has failed.
 *
 * The relay runs on another origin than the app, and offers:
 * - `POST {relayUrl}` with the JSON `{ uri, headers, userAgent }`: `headers` is a record of texts, `userAgent` may be
 *   missing. The relay makes this one request. It answers 200 with the JSON `{ address }`, from where the page can be
 *   loaded, or with `{ error }`, a text for the user. It only fetches from hosts that it knows.
 * - `GET {address}`: the page, as HTML with `<script>${bridgeScript}</script>` at the start of its head, and without a
 *   policy that would stop the script. Other requests of the page pass through without the headers. Each further HTML
 *   page needs the script as well: the app treats a page without it as not loaded.
 * - CORS for the origin of the app on the first of these. The second is loaded by a frame whose own origin is "null".
 */
type PageRequest = { uri: string; headers?: Record<string, string>; userAgent?: string };

let relayUrl = '';

export function configureWebView(options: { relayUrl: string }): void {
  relayUrl = options.relayUrl;
}

/** Returns the address at which the frame can load the page. */
export async function requestPage(page: PageRequest, signal: AbortSignal): Promise<string> {
  const body = JSON.stringify({ uri: page.uri, headers: page.headers ?? {}, userAgent: page.userAgent });
  const response = await fetch(relayUrl, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    credentials: 'omit',
    // The page may contain data of one user.
    cache: 'no-store',
    body,
    signal,
  }).catch((cause: unknown) => {
    const advice = 'Check your connection. Your browser may also block the page.';
    throw new Error(`The page could not be loaded. ${advice}`, { cause });
  });
  // A server in front of the relay may answer in its place, with an HTML page.
  return readAnswer(await response.json().catch(() => undefined));
}

export function readAnswer(answer: unknown): string {
  const { address, error } = Object(answer) as { address?: unknown; error?: unknown };
  if (typeof error === 'string') throw new Error(error);
  // Only the origin of the relay is isolated from everything else.
  if (typeof address !== 'string' || !URL.canParse(address) || new URL(address).origin !== new URL(relayUrl).origin) {
    throw new Error('The page could not be loaded.');
  }
  return address;
}
