/**
 * Measures how fast the app's storage is in the browser, with 20 accounts that have 500 trust lines in total.
 */
import { build } from 'vite';
import { startAppServer } from '../sandbox/app-server';
import { launchBrowser, type Result } from './measure';
import type { Bench } from './storage/page';

/**
 * Gives only a type, since Node has no such value: the callbacks of `page.evaluate` run in the
 * browser, where the page has made `bench` global.
 */
declare const bench: Bench;

const starts = 12;
const folder = '.cache/bench/storage';
const input = 'bench/storage/index.html';

export async function measureStorage(): Promise<Result[]> {
  await build({ logLevel: 'error', build: { outDir: folder, emptyOutDir: true, rolldownOptions: { input } } });
  const [server, browser] = await Promise.all([startAppServer({ folder }), launchBrowser()]);
  try {
    const page = await browser.newPage();
    const load = () => page.goto(`${server.url}/${input}`);
    await load();
    await page.evaluate(() => bench.fill());
    const [own, bare]: [number[], number[]] = [[], []];
    for (let start = 0; start < starts; start++) {
      await load();
      // Of the 12 starts, the even ones (0, 2, … 10) begin with the storage and the odd ones with
      // the bare database, so each side goes first six times.
      const times = await page.evaluate((isStorageFirst) => bench.open(isStorageFirst), start % 2 === 0);
      own.push(times[0]);
      bare.push(times[1]);
    }
    // The fastest start of each side is the one that other work disturbed least. With 30 ms
    // against 10 ms, the ratio is 3.
    const opening = Math.min(...own) / Math.min(...bare);
    // Needs the page of the last start, where `open` has opened the storage; `write` and `query`
    // don't do so themselves.
    const [write, yardstick] = await page.evaluate(() => bench.write());
    const [query, filter] = await page.evaluate(() => bench.query());
    return [
      { name: 'Opening the storage, against reading its bytes', ratio: opening, aim: 4 },
      { name: 'Saving a record, against writing its bytes', ratio: write / yardstick, aim: 1.7 },
      { name: 'Finding the trust lines of an issuer, against a filter', ratio: query / filter, aim: 3.2 },
    ];
  } finally {
    await Promise.all([browser.close(), server.close()]);
  }
}
