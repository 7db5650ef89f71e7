/**
 * A thief who has copied the browser's profile can read what the wallet shows. But he must not get a key, or a quick
 * way to find the passcode.
 */
import { createHash, createHmac } from 'node:crypto';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { disk, openMemoryDisk } from '#/platform/disk';
import { VaultManagerModule } from '#/platform/modules/vault-manager';
import { DatabaseFile } from '#/platform/objects/file';
import { serveApp } from './support/app';
import { openBrowser } from './support/browser';
import { install } from './support/installation';
import { becomeUser, passcode } from './support/new-user';
import { emptyPage } from './support/storage';

const app = serveApp();
const { open } = openBrowser();

const tap = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true }).tap();

/**
 * Returns everything that is stored, decrypted as far as possible without the passcode. It also fills the disk of this
 * process.
 */
async function readProfile(page: Page): Promise<unknown[]> {
  await page.goto(emptyPage(app.url));
  const { entries, databaseKey, texts } = await page.evaluate(async () => {
    const settled = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    const table = (await settled(indexedDB.open('kelvo'))).transaction('entries').objectStore('entries');
    const [names, values] = await Promise.all([settled(table.getAllKeys()), settled(table.getAll())]);
    const stored = new Map(names.map((name, index) => [String(name), values[index]]));
    const wrapped: Uint8Array<ArrayBuffer> = stored.get('keys/database-key');
    const cipher = { name: 'AES-GCM', iv: wrapped.slice(0, 12) };
    const databaseKey = await crypto.subtle.decrypt(cipher, stored.get('keys/wrapping-key'), wrapped.slice(12));
    const plain = (value: unknown): unknown =>
      Array.isArray(value) ? value.map(plain) : value instanceof Uint8Array ? { bytes: [...value] } : value;
    stored.delete('keys/wrapping-key');
    return {
      entries: [...stored].map(([name, value]) => [name, plain(value)] as const),
      databaseKey: [...new Uint8Array(databaseKey)],
      texts: { ...localStorage },
    };
  });

  openMemoryDisk();
  const revive = (value: unknown): never =>
    (Array.isArray(value)
      ? value.map(revive)
      : Object(value).bytes
        ? Uint8Array.from(Object(value).bytes)
        : value) as never;
  for (const [name, value] of entries) {
    const [area = '', ...rest] = name.split('/');
    disk.put(area as 'rows', rest.join('/'), revive(value));
  }
  const records = new DatabaseFile('kelvo.db', Uint8Array.from(databaseKey)).readRows();
  return [records, entries.map(([name, value]) => [name, revive(value)]), Uint8Array.from(databaseKey), texts];
}

/** Returns all texts in a value. Bytes become hexadecimal digits. */
function textsIn(value: unknown): string[] {
  if (typeof value === 'string') return [value];
  if (value instanceof Uint8Array) return [Buffer.from(value).toString('hex')];
  return typeof value === 'object' && value ? Object.values(value).flatMap(textsIn) : [];
}

/** Returns those of the texts that open one of the vaults. */
async function findKeys(texts: string[]): Promise<string[]> {
  const [vault = ''] = disk.keys('vaults').filter((name) => !name.includes('.'));
  const opens = (key: string) => VaultManagerModule.openVault(vault, key).then(Boolean, () => false);
  const results = await Promise.all(texts.map(opens));
  return texts.filter((_, index) => results[index]);
}

/** Returns those of the texts that are quick digests of the passcode, alone or mixed with another one of the texts. */
function findDigests(texts: string[]): string[] {
  const kinds = ['md5', 'sha1', 'sha256', 'sha512'];
  const simple = [passcode, ...kinds.map((kind) => createHash(kind).update(passcode).digest('hex'))];
  const mixed = texts.flatMap((salt) =>
    simple.flatMap((text) => kinds.map((kind) => createHmac(kind, salt).update(text).digest('hex'))),
  );
  const found = new Set(texts.map((text) => text.toLowerCase()));
  return [...simple, ...mixed].filter((digest) => found.has(digest));
}

test('nothing in the profile opens a vault or reveals the passcode', async () => {
  // This server has no empty page, so the browser reports a 404. That page is as good.
  const page = await open(app.url, { permissions: ['notifications'], expected: /404/ });
  await becomeUser(page);
  await tap(page, 'add-account-button');
  await tap(page, 'degen-radio-button');
  await tap(page, 'next-button');
  await page.getByRole('button', { name: 'I accept the risk' }).tap();
  await page.getByTestId('activate-account-button').waitFor();
  const texts = [...new Set(textsIn(await readProfile(page)))];
  expect(texts).toContain('My account');
  expect([await findKeys(texts), findDigests(texts)]).toEqual([[], []]);

  // Checks the search itself: in an installation of the first release, it finds the key.
  await install(page, 'first-release');
  const former = [...new Set(textsIn(await readProfile(page)))];
  const digests = findDigests(former);
  expect(await findKeys(digests)).toEqual(digests);
  expect(digests).toHaveLength(1);
});
