/**
 * What the app has stored, in a page of the same address without the app. A copy stays in the browser, as some keys can't
 * leave it.
 */
import type { Page } from 'playwright-core';

interface Copy {
  names: string[];
  values: unknown[];
  texts: Record<string, string>;
}

/** Each server of a test has one. */
export const emptyPage = (url: string) => new URL('/tests/pages/empty.html', url).href;

export const keepStorage = (page: Page) => page.evaluate(copyStorage, 'keep' as const);
export const restoreStorage = (page: Page) => page.evaluate(copyStorage, 'restore' as const);

/** Runs in the page, so all that it needs is inside. */
async function copyStorage(way: 'keep' | 'restore'): Promise<void> {
  const settled = <Result>(request: IDBRequest<Result>) =>
    new Promise<Result>((resolve, reject) => {
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });
  /** The table of the app, and the one for the copy. */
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
