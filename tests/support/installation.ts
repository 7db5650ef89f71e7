/**
 * Restores the storage that an earlier version of the app has left in a browser, entry by entry. Scripts normally can't
 * read the encryption key in it; it was made readable for this copy.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from 'playwright-core';

type Stored = string | { bytes: string } | JsonWebKey | Stored[];

/** `page` must be an empty page with the address of the app. */
export async function install(page: Page, name: string): Promise<void> {
  const file = new URL(`../installations/${name}.json`, import.meta.url);
  await page.evaluate(writeStorage, await readFile(file, 'utf8'));
}

/** Runs in the page, so it can't use anything outside this function. */
async function writeStorage(file: string): Promise<void> {
  const entries: Record<string, Stored> = JSON.parse(file);
  const revive = async (stored: Stored): Promise<unknown> => {
    if (typeof stored === 'string') return stored;
    if (Array.isArray(stored)) return Promise.all(stored.map(revive));
    if ('bytes' in stored) return Uint8Array.from(atob(stored.bytes), (letter) => letter.charCodeAt(0));
    return crypto.subtle.importKey('jwk', stored, 'AES-GCM', false, ['encrypt', 'decrypt']);
  };
  const values = await Promise.all(Object.values(entries).map(revive));
  const opening = indexedDB.open('kelvo', 1);
  opening.onupgradeneeded = () => opening.result.createObjectStore('entries');
  await new Promise<void>((resolve, reject) => {
    opening.onerror = () => reject(opening.error);
    opening.onsuccess = () => {
      const transaction = opening.result.transaction('entries', 'readwrite');
      transaction.objectStore('entries').clear();
      for (const [index, name] of Object.keys(entries).entries()) {
        transaction.objectStore('entries').put(values[index], name);
      }
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error);
    };
  });
}
