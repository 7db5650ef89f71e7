/**
 * The browser's own storage under the disk: what a task wrote is there as a whole, however the page ends.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Parts } from './pages/disk';
import { openBrowser, servePages } from './support/browser';

declare const disk: Parts['disk'];
declare const vault: Parts['vault'];

const pages = servePages();
const { open } = openBrowser();

async function openPage(from?: Page): Promise<Page> {
  const page = from ? await from.context().newPage() : await open(pages.address('disk.html'));
  if (from) await page.goto(pages.address('disk.html'));
  await expect.poll(() => page.title()).toBe('Ready');
  return page;
}

test('a page that dies right after its task has saved all of it', async () => {
  let page = await openPage();
  for (let round = 1; round <= 5; round++) {
    const session = await page.context().newCDPSession(page);
    await page.evaluate((value) => {
      for (let index = 0; index < 50; index++) disk.put('rows', `row-${index}`, value);
      // The writing task is the last thing that this page gets to do.
      queueMicrotask(() =>
        queueMicrotask(() =>
          setTimeout(() => {
            for (;;);
          }),
        ),
      );
    }, `round ${round}`);
    session.send('Page.crash').catch(() => {});
    await page.waitForEvent('crash');
    const next = await openPage(page);
    await page.close();
    page = next;
    const found = await page.evaluate(() => [...new Set(disk.keys('rows').map((name) => disk.get('rows', name)))]);
    expect(found).toEqual([`round ${round}`]);
  }
});

test('a burst of changes arrives whole and in order', async () => {
  const page = await openPage();
  await page.evaluate(async () => {
    for (let change = 1; change <= 100; change++) {
      disk.put('rows', `row-${change}`, '');
      disk.put('preferences', 'last', String(change));
      // On to the next transaction, while the others are still on their way.
      await Promise.resolve();
    }
    await disk.settled();
  });
  await page.reload();
  await expect.poll(() => page.title()).toBe('Ready');
  expect(await page.evaluate(() => [disk.keys('rows').length, disk.get('preferences', 'last')])).toEqual([100, '100']);
});

test('a second page gets nothing, until the first is closed', async () => {
  const first = await openPage();
  await first.evaluate(async () => {
    disk.put('preferences', 'a', 'b');
    await disk.settled();
  });
  const second = await openPage(first);
  await expect(second.evaluate(() => disk.get('preferences', 'a'))).rejects.toThrow('interprocess sharing');
  await first.close();
  await second.reload();
  await expect.poll(() => second.title()).toBe('Ready');
  expect(await second.evaluate(() => disk.get('preferences', 'a'))).toBe('b');
});

test('a page that comes back by the Back button begins anew, and writes nothing before', async () => {
  const page = await openPage();
  await page.evaluate(() => {
    document.title = 'Back';
    window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
    disk.put('preferences', 'late', '');
  });
  await expect.poll(() => page.title()).toBe('Ready');
  expect(await page.evaluate(() => disk.keys('preferences'))).toEqual([]);
});

test('a page that is busy while it gets the storage has it all the same', async () => {
  const page = await open(pages.address('disk.html'), {
    prepare: (page) =>
      page.addInitScript(() => {
        const { request } = LockManager.prototype;
        LockManager.prototype.request = function (this: LockManager, ...given: unknown[]) {
          const result = Reflect.apply(request, this, given);
          for (const end = performance.now() + 2000; performance.now() < end; );
          return result;
        } as typeof request;
      }),
  });
  await expect.poll(() => page.title()).toBe('Ready');
  expect(await page.evaluate(() => disk.keys('rows'))).toEqual([]);
});

test('a browser that blocks site data is named as the reason', async () => {
  const failures: string[] = [];
  await open(pages.address('disk.html'), {
    expected: /site data/,
    prepare: async (page) => {
      page.on('pageerror', ({ message }) => failures.push(message));
      await page.addInitScript(() => {
        // As Chromium answers then.
        LockManager.prototype.request = async () => {
          throw new DOMException('The request was denied.', 'SecurityError');
        };
      });
    },
  });
  await expect.poll(() => failures).toEqual([expect.stringContaining('blocks site data')]);
});

test('secrets open with their key alone, and none is on the disk in the clear', async () => {
  const page = await openPage();
  const key = await page.evaluate(async () => {
    await vault.createVault('account', 'my secret', 'right');
    return vault.getStorageEncryptionKey();
  });
  await page.reload();
  await expect.poll(() => page.title()).toBe('Ready');
  expect(await page.evaluate(() => vault.openVault('account', 'right'))).toBe('my secret');
  expect(await page.evaluate(() => vault.getStorageEncryptionKey())).toBe(key);
  await expect(page.evaluate(() => vault.openVault('account', 'wrong'))).rejects.toThrow('does not open');

  const texts = await page.evaluate(() =>
    (['vaults', 'keys'] as const).flatMap((area) =>
      disk.keys(area).map((name) => {
        const value = disk.get(area, name);
        if (value instanceof CryptoKey) return `extractable: ${value.extractable}`;
        return value instanceof Uint8Array ? String.fromCharCode(...value) : String(value);
      }),
    ),
  );
  expect(texts.join()).not.toMatch(new RegExp(`secret|${key}|extractable: true`));
});

test('changes of the vault and what belongs to them stand or fall together', async () => {
  const page = await openPage();
  const left = await page.evaluate(async () => {
    await vault.createVaults({ a: '1', b: '2' }, 'old');
    const fail = () => {
      throw new Error('no');
    };
    await vault.reKeyBatchVaults(['a', 'b'], 'old', 'new', fail).catch(() => {});
    await vault.reKeyBatchVaults(['a', 'missing'], 'old', 'new').catch(() => {});
    const before = await vault.openVault('a', 'old');
    await vault.reKeyBatchVaults(['a', 'b'], 'old', 'new', () => disk.put('preferences', 'passcode', 'changed'));
    return [before, await vault.openVault('b', 'new'), disk.get('preferences', 'passcode')];
  });
  expect(left).toEqual(['1', '2', 'changed']);
});

test.each(['at once', 'later'])(
  'a transaction that fails %s ends the app and leaves the disk whole',
  async (moment) => {
    const page = await openPage();
    const results = await page.evaluate(async (moment) => {
      const { put } = IDBObjectStore.prototype;
      IDBObjectStore.prototype.put = function (value, key) {
        const request = put.call(this, value, key);
        if (key !== 'preferences/broken') return request;
        IDBObjectStore.prototype.put = put;
        if (moment === 'at once') throw new DOMException('full', 'QuotaExceededError');
        return this.add(value, key);
      };
      const save = async (...names: string[]) => {
        for (const name of names) disk.put('preferences', name, '');
        await disk.settled();
      };
      await save('before');
      const failing = save('beside', 'broken');
      // The transaction has left, and nobody knows yet how it ends.
      await Promise.resolve();
      const following = save('after');
      const results = await Promise.allSettled([failing, following]);
      return [...results, ...(await Promise.allSettled([save('too late')]))].map((result) =>
        result.status === 'rejected' ? String(result.reason) : 'saved',
      );
    }, moment);
    const refused = expect.stringContaining('could not save');
    expect(results).toEqual([refused, refused, refused]);

    await page.getByRole('button', { name: 'Start again' }).click();
    await expect.poll(() => page.title()).toBe('Ready');
    await expect.poll(() => page.evaluate(() => disk.keys('preferences'))).toEqual(['before']);
  },
);
