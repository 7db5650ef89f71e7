/**
 * Copies and restores the app's storage, from an empty page of the same address. The copy stays in the browser, because
 * some keys can't be exported.
 */
import type { Page } from 'playwright-core';

interface Copy {
  names: string[];
  values: unknown[];
  texts: Record<string, string>;
}

/**
 * Returns the address of an empty page on the same server. A server that only has the app answers "Not found" there.
 */
export const emptyPage = (url: string) => new URL('/tests/pages/empty.html', url).href;

export const keepStorage = (page: Page) => page.evaluate(copyStorage, 'keep' as const);
export const restoreStorage = (page: Page) => page.evaluate(copyStorage, 'restore' as const);

/** Changes one entry of the app's storage. `page` must be an empty page with the address of the app. */
export async function storeText(page: Page, name: string, text: string): Promise<void> {
  await page.evaluate(
    async ([name, text]) => {
      const opening = indexedDB.open('kelvo');
      await new Promise<void>((resolve, reject) => {
        opening.onerror = () => reject(opening.error);
        opening.onsuccess = () => {
          const transaction = opening.result.transaction('entries', 'readwrite');
          transaction.objectStore('entries').put(text, name);
          transaction.oncomplete = () => resolve();
          transaction.onabort = () => reject(transaction.error);
        };
      });
    },
    [name, text] as const,
  );
}

/** Runs in the page, so it can't use anything outside this function. */
async function copyStorage(way: 'keep' | 'restore'): Promise<void> {
  const settled = <Result>(request: IDBRequest<Result>) =>
    new Promise<Result>((resolve, reject) => {
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });
  /** Opens the table of the app, or the table for the copy. */
  const open = async (name: 'kelvo' | 'copy') => {
    const opening = indexedDB.open(name, 1);
    opening.onupgradeneeded = () => opening.result.createObjectStore('entries');
    return (await settled(opening)).transaction('entries', 'readwrite').objectStore('entries');
  };

  if (way === 'keep') {
    const entries = await open('kelvo');
    const [names, values] = await Promise.all([settled(entries.getAllKeys()), settled(entries.getAll())]);
    await settled((await open('copy')).put({ names, values, texts: { ...localStorage } }, 'copy'));
    return;
  }
  const copy: Copy = await settled((await open('copy')).get('copy'));
  const entries = await open('kelvo');
  entries.clear();
  await Promise.all(copy.names.map((name, index) => settled(entries.put(copy.values[index], name))));
  sessionStorage.clear();
  localStorage.clear();
  Object.assign(localStorage, copy.texts);
}
