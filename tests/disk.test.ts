/**
 * The disk with the browser's real storage. The changes of a task must be stored completely or not at all, however the
 * page ends.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Parts } from './pages/disk';
import { openBrowser, servePages } from './support/browser';
import { emptyPage } from './support/storage';

/**
 * These two exist only in the page that `openPage` loads. The declarations give them types, so
 * they can be used solely inside functions that run in that page, and values of a test have to be
 * handed to those functions as arguments. The tests change data through them, end or disturb the
 * page in some way, and then read the data from a page that has loaded anew, because only that
 * shows what was stored.
 */
declare const disk: Parts['disk'];
declare const vault: Parts['vault'];

const pages = servePages();
const { open } = openBrowser();

/**
 * With `from`, the new page joins the same browser context and so finds the storage of the other
 * page. The title turns to "Ready" when the page has started, and nothing may be read before that.
 */
async function openPage(from?: Page): Promise<Page> {
  const page = from ? await from.context().newPage() : await open(pages.address('disk.html'));
  if (from) await page.goto(pages.address('disk.html'));
  await expect.poll(() => page.title()).toBe('Ready');
  return page;
}

/** Deletes the database from another page, while the app is open. */
async function deleteDatabase(page: Page): Promise<void> {
  const other = await page.context().newPage();
  // A database belongs to an origin, so the address of the other page is derived from the first
  // one's.
  await other.goto(emptyPage(page.url()));
  await other.evaluate(
    () =>
      new Promise((resolve) => {
        // The browser reports success only when no connection to the database is open any more.
        // When this promise resolves, the app has therefore let go of it.
        indexedDB.deleteDatabase('kelvo').onsuccess = resolve;
      }),
  );
}

test('all changes of a task are stored even if the page crashes right after it', async () => {
  let page = await openPage();
  // Each round starts on what the crash before it has left, so the same rows are overwritten again
  // and again.
  for (let round = 1; round <= 5; round++) {
    const session = await page.context().newCDPSession(page);
    await page.evaluate((value) => {
      // The 50 rows get the same value in a single task, which makes an incomplete result easy to
      // recognise afterwards.
      for (let index = 0; index < 50; index++) disk.put('rows', `row-${index}`, value);
      // Blocks the page after the task that writes, so that nothing else can run before the crash.
      queueMicrotask(() =>
        queueMicrotask(() =>
          setTimeout(() => {
            // The loop never ends, so nothing the page might do later can complete the storing.
            // Only the crash ends it.
            for (;;);
          }),
        ),
      );
    }, `round ${round}`);
    // A crashed page can't answer this command, so the call isn't awaited and its failure is
    // ignored.
    session.send('Page.crash').catch(() => {});
    await page.waitForEvent('crash');
    // The new page opens in the context of the crashed one and must get the storage although that
    // page was never closed properly.
    const next = await openPage(page);
    await page.close();
    page = next;
    // The set reduces the rows to their different values. After round 3, a change that was stored
    // in part would give both `round 2` and `round 3`, and one that was lost would give `round 2`
    // alone.
    const found = await page.evaluate(() => [...new Set(disk.keys('rows').map((name) => disk.get('rows', name)))]);
    expect(found).toEqual([`round ${round}`]);
  }
});

test('stores many quick changes completely and in order', async () => {
  const page = await openPage();
  await page.evaluate(async () => {
    for (let change = 1; change <= 100; change++) {
      // The rows get new names, so their number shows whether a change is missing. `last` is
      // overwritten each time, so its final value shows whether the order was kept.
      disk.put('rows', `row-${change}`, '');
      disk.put('preferences', 'last', String(change));
      // The next change starts a new transaction, while those before aren't finished yet.
      await Promise.resolve();
    }
    await disk.settled();
  });
  await page.reload();
  await expect.poll(() => page.title()).toBe('Ready');
  expect(await page.evaluate(() => [disk.keys('rows').length, disk.get('preferences', 'last')])).toEqual([100, '100']);
});

test("a second page can't use the storage until the first one is closed", async () => {
  const first = await openPage();
  await first.evaluate(async () => {
    disk.put('preferences', 'a', 'b');
    await disk.settled();
  });
  const second = await openPage(first);
  // The second page starts and becomes ready without the storage. The refusal comes when the disk
  // is used.
  await expect(second.evaluate(() => disk.get('preferences', 'a'))).rejects.toThrow('interprocess sharing');
  await first.close();
  // Closing the first page frees the storage, and the reload makes the second page ask for it
  // again.
  await second.reload();
  await expect.poll(() => second.title()).toBe('Ready');
  expect(await second.evaluate(() => disk.get('preferences', 'a'))).toBe('b');
});

test('a page that people return to with the Back button reloads, and stores nothing before', async () => {
  const page = await openPage();
  await page.evaluate(() => {
    // Only a new load sets the title back to "Ready", so the poll below can tell the reload from
    // the old page.
    document.title = 'Back';
    // `persisted` is true when a browser brings a page back from its cache instead of loading it.
    // The change that follows in the same task comes before the reload, and must not be stored.
    window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
    disk.put('preferences', 'late', '');
  });
  await expect.poll(() => page.title()).toBe('Ready');
  expect(await page.evaluate(() => disk.keys('preferences'))).toEqual([]);
});

test('gets the storage even if the page is busy at that moment', async () => {
  const page = await open(pages.address('disk.html'), {
    prepare: (page) =>
      page.addInitScript(() => {
        const { request } = LockManager.prototype;
        // Passes the request on and then keeps the page busy for two seconds before returning.
        // Whatever the browser answers in that time has to wait, so a page that gives up too early
        // would fail here.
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

test('tells people when the browser blocks site data', async () => {
  const failures: string[] = [];
  await open(pages.address('disk.html'), {
    expected: /site data/,
    prepare: async (page) => {
      page.on('pageerror', ({ message }) => failures.push(message));
      await page.addInitScript(() => {
        // Chromium fails like this when it blocks site data.
        LockManager.prototype.request = async () => {
          // In an async function this becomes a rejected promise, not an exception at the call.
          throw new DOMException('The request was denied.', 'SecurityError');
        };
      });
    },
  });
  await expect.poll(() => failures).toEqual([expect.stringContaining('blocks site data')]);
});

test('secrets open with their own key only, and are always stored encrypted', async () => {
  const page = await openPage();
  // The key is brought out of the page, so that it can be compared after the reload and searched
  // for in the stored data.
  const key = await page.evaluate(async () => {
    await vault.createVault('account', 'my secret', 'right');
    return vault.getStorageEncryptionKey();
  });
  // The reload clears the page's memory, so what follows can only come from the storage.
  await page.reload();
  await expect.poll(() => page.title()).toBe('Ready');
  expect(await page.evaluate(() => vault.openVault('account', 'right'))).toBe('my secret');
  expect(await page.evaluate(() => vault.getStorageEncryptionKey())).toBe(key);
  await expect(page.evaluate(() => vault.openVault('account', 'wrong'))).rejects.toThrow('does not open');

  const texts = await page.evaluate(() =>
    (['vaults', 'keys'] as const).flatMap((area) =>
      disk.keys(area).map((name) => {
        const value = disk.get(area, name);
        // A `CryptoKey` doesn't show its content as text, so the test notes whether the browser
        // would hand it out.
        if (value instanceof CryptoKey) return `extractable: ${value.extractable}`;
        // Turns each byte into one character, so a plain text inside the bytes would be found by
        // the search below.
        return value instanceof Uint8Array ? String.fromCharCode(...value) : String(value);
      }),
    ),
  );
  // None of the three may occur: the readable secret, the storage key, or a key that can be taken
  // out of the browser.
  expect(texts.join()).not.toMatch(new RegExp(`secret|${key}|extractable: true`));
});

test('vaults and the settings that belong to them are changed together or not at all', async () => {
  const page = await openPage();
  const left = await page.evaluate(async () => {
    await vault.createVaults({ a: '1', b: '2' }, 'old');
    const fail = () => {
      throw new Error('no');
    };
    // Two attempts must fail without a trace. In this one the function that belongs to the change
    // throws, and in the next one a vault is missing. If either had changed anything, `a` would no
    // longer open with the old password.
    await vault.reKeyBatchVaults(['a', 'b'], 'old', 'new', fail).catch(() => {});
    await vault.reKeyBatchVaults(['a', 'missing'], 'old', 'new').catch(() => {});
    const before = await vault.openVault('a', 'old');
    // The same call with valid vaults changes both: `b` opens with the new password, and the
    // preference has its new value.
    await vault.reKeyBatchVaults(['a', 'b'], 'old', 'new', () => disk.put('preferences', 'passcode', 'changed'));
    return [before, await vault.openVault('b', 'new'), disk.get('preferences', 'passcode')];
  });
  expect(left).toEqual(['1', '2', 'changed']);
});

test.each(['at once', 'later'])(
  'when a transaction fails %s, the app stops, and the transaction stores nothing',
  async (moment) => {
    const page = await openPage();
    const results = await page.evaluate(async (moment) => {
      const { put } = IDBObjectStore.prototype;
      IDBObjectStore.prototype.put = function (value, key) {
        const request = put.call(this, value, key);
        // Keys in the database consist of the area and the name. Other changes pass, so only the
        // one named `broken` causes the failure.
        if (key !== 'preferences/broken') return request;
        // Puts the original method back, so that just one write fails and the later ones behave as
        // usual.
        IDBObjectStore.prototype.put = put;
        if (moment === 'at once') throw new DOMException('full', 'QuotaExceededError');
        // The key was written a line earlier, so `add` can't add it a second time. The browser
        // reports this through the request later, and the error aborts the whole transaction.
        return this.add(value, key);
      };
      const save = async (...names: string[]) => {
        for (const name of names) disk.put('preferences', name, '');
        await disk.settled();
      };
      await save('before');
      // Both names are changed in one task and so belong together: `beside` must be lost with
      // `broken`, although nothing is wrong with it.
      const failing = save('beside', 'broken');
      // The transaction has started, and its result isn't known yet.
      await Promise.resolve();
      const following = save('after');
      const results = await Promise.allSettled([failing, following]);
      // A third save starts after the failure is known. It must be refused like the two before it,
      // because the app has stopped.
      return [...results, ...(await Promise.allSettled([save('too late')]))].map((result) =>
        result.status === 'rejected' ? String(result.reason) : 'saved',
      );
    }, moment);
    const refused = expect.stringContaining('could not save');
    expect(results).toEqual([refused, refused, refused]);

    await page.getByRole('button', { name: 'Start again' }).click();
    await expect.poll(() => page.title()).toBe('Ready');
    // Only the change from before the failing transaction is left.
    await expect.poll(() => page.evaluate(() => disk.keys('preferences'))).toEqual(['before']);
  },
);

// Each row gives the title, whether there is an account, the buttons that are pressed in turn, and
// what remains of a preference. Undefined means that everything is gone.
test.each([
  ['a wallet without accounts goes on', false, [], 'kept'],
  ['people keep their accounts', true, ['Keep them'], 'kept'],
  ['people think again, and keep them', true, ['Delete them', 'Keep them'], 'kept'],
  ['people delete them', true, ['Delete them', 'Delete for good'], undefined],
])('when the database is deleted under the open app, %s', async (_, hasVault, answers, left) => {
  const page = await openPage();
  await page.evaluate(async (hasVault) => {
    disk.put('preferences', 'before', 'kept');
    if (hasVault) await vault.createVault('account', 'my secret', 'right');
    await disk.settled();
  }, hasVault);
  // The style is there before the deletion, so it also applies to the question that the deletion
  // brings up.
  await page.addStyleTag({ content: '* { animation-play-state: paused !important }' });
  await deleteDatabase(page);
  // Deleting for good makes the page load again by itself. The wait has to start before the
  // answers, or it could miss that.
  const start = left ? undefined : page.waitForEvent('load');
  for (const name of answers) {
    const button = page.getByRole('button', { name });
    // A tap that was meant for the app beneath has no effect.
    const { x = 0, y = 0 } = (await button.boundingBox()) ?? {};
    await page.mouse.click(x + 9, y + 9);
    await button.click();
  }
  // If the data is kept, no load comes, and the test waits instead until the disk has stored
  // everything again.
  await (start ?? page.evaluate(() => disk.settled()));
  await page.reload();
  await expect.poll(() => page.title()).toBe('Ready');
  const found = await page.evaluate(async () => [
    disk.get('preferences', 'before'),
    await vault.openVault('account', 'right').catch(() => undefined),
  ]);
  // The secret is expected only if there was an account and people kept it. The first row gives
  // `kept` and undefined, the last one undefined twice.
  expect(found).toEqual([left, hasVault && left ? 'my secret' : undefined]);
});

test('a write that fails while the browser deletes the database is no full disk, however slow the browser is', async () => {
  const page = await openPage();
  await page.evaluate(async () => {
    disk.put('preferences', 'before', 'kept');
    await disk.settled();
    // All pauses of the page are over before the browser says anything.
    window.setTimeout = ((run: () => void) => queueMicrotask(run)) as unknown as typeof setTimeout;
    const { transaction } = IDBDatabase.prototype;
    // The next transaction starts the deletion and fails in the same moment, so the app sees the
    // error before it can have heard of the deletion. The original method is put back first, so
    // that further attempts can succeed.
    IDBDatabase.prototype.transaction = () => {
      IDBDatabase.prototype.transaction = transaction;
      indexedDB.deleteDatabase('kelvo');
      throw new DOMException('Connection is closing.', 'UnknownError');
    };
    disk.put('preferences', 'change', 'kept');
    // This resolves instead of failing, so the app has got over the error by itself.
    await disk.settled();
  });
  await page.reload();
  await expect.poll(() => page.title()).toBe('Ready');
  // `before` was stored in the deleted database, so the app must have written it anew along with
  // the change that failed.
  expect(await page.evaluate(() => disk.keys('preferences').sort())).toEqual(['before', 'change']);
});

test('people who delete browsing data because the disk is full are asked at once, and keep their accounts', async () => {
  const page = await openPage();
  await page.evaluate(async () => {
    await vault.createVault('account', 'my secret', 'right');
    const { put } = IDBObjectStore.prototype;
    // Fails a single write and restores the method, because the accounts have to be written again
    // later.
    IDBObjectStore.prototype.put = () => {
      IDBObjectStore.prototype.put = put;
      throw new DOMException('full', 'QuotaExceededError');
    };
    disk.put('preferences', 'change', '');
  });
  const startAgain = page.getByRole('button', { name: 'Start again' });
  // The app has stopped with its message at this point. The question about the deletion must
  // appear even so, before people start again.
  await startAgain.waitFor();
  await deleteDatabase(page);
  await page.getByRole('button', { name: 'Keep them' }).click();
  // The click causes the load, so both are awaited together. Waiting only after the click could
  // miss the event.
  await Promise.all([page.waitForEvent('load'), startAgain.click()]);
  await expect.poll(() => page.title()).toBe('Ready');
  expect(await page.evaluate(() => vault.openVault('account', 'right'))).toBe('my secret');
});
