/**
 * Looks for secrets in everything that the browser stores, logs, shows or sends. Call `watchForLeaks` before the page
 * loads. `find` returns the places where it finds one of the secrets.
 */
import type { Page } from 'playwright-core';

/**
 * A text, or a list of words or rows of digits. A list is found where two neighbouring parts stand one after the other.
 */
export type Secret = string | readonly string[];

/** Removes everything but letters and digits, because people and programs write different signs between the parts. */
const plain = (text: string): string => text.replace(/[^a-z0-9]+/gi, '').toLowerCase();

const tracesOf = (secret: Secret): string[] =>
  typeof secret === 'string' ? [secret] : secret.slice(1).map((part, index) => `${secret[index]}${part}`);

export function watchForLeaks(page: Page) {
  const sent: string[] = [];
  const logged: string[] = [];
  page.on('request', (request) => {
    sent.push(request.url(), JSON.stringify(request.headers()), request.postData() ?? '');
  });
  page.on('websocket', (socket) => {
    sent.push(socket.url());
    socket.on('framesent', ({ payload }) => sent.push(String(payload)));
  });
  page.on('console', (message) => logged.push(message.text()));

  return {
    async find(secrets: readonly Secret[]): Promise<string[]> {
      const places = { ...(await placesIn(page)), requests: sent.join('\n'), 'the console': logged.join('\n') };
      const traces = secrets.flatMap(tracesOf).map(plain);
      return Object.entries(places).flatMap(([place, text]) => {
        const content = plain(text);
        return traces.some((trace) => content.includes(trace)) ? place : [];
      });
    },
  };
}

/** Returns everything that scripts in the page can read, as text. */
function placesIn(page: Page): Promise<Record<string, string>> {
  return page.evaluate(async () => {
    const settled = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    /** Turns bytes into the letters that they may stand for. */
    const textOf = (value: unknown): string => {
      if (value instanceof ArrayBuffer) return textOf(new Uint8Array(value));
      if (value instanceof Uint8Array) return new TextDecoder('latin1').decode(value.filter((byte) => byte !== 0));
      if (typeof value !== 'object' || value === null || value instanceof CryptoKey) return String(value);
      return Object.entries(value)
        .map(([name, member]) => `${name} ${textOf(member)}`)
        .join('\n');
    };
    const contentOf = async (name: string) => {
      const database = await settled(indexedDB.open(name));
      const tables = [...database.objectStoreNames];
      const reading = tables.length > 0 ? database.transaction(tables) : undefined;
      const content = tables.flatMap((table) => {
        const store = reading?.objectStore(table);
        return store ? [settled(store.getAllKeys()), settled(store.getAll())] : [];
      });
      const text = textOf(await Promise.all<unknown>(content));
      database.close();
      return text;
    };
    const databases = await indexedDB.databases();
    const { LoggerService } = window.inside;
    return {
      'the databases': (await Promise.all(databases.map(({ name = '' }) => contentOf(name)))).join('\n'),
      'the local storage': textOf({ ...localStorage }),
      'the session storage': textOf({ ...sessionStorage }),
      cookies: document.cookie,
      'the history': textOf(navigation.entries().map((entry) => [entry.url, entry.getState()])) + textOf(history.state),
      'the address': location.href,
      'the markup': document.documentElement.outerHTML,
      'the session log': JSON.stringify(LoggerService.getLogs()),
      'the clipboard': await navigator.clipboard.readText(),
    };
  });
}
