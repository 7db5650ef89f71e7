/**
 * Compares a measured time with a yardstick of the same run. The ratio of the two means the same on every machine.
 */
import { availableParallelism, loadavg } from 'node:os';
import type { Browser, Page } from 'playwright-core';
import { build } from 'vite';
import { launchChromium } from '../tests/support/chromium';
import { lookFirst } from '../tests/support/look-first';

export interface Result {
  name: string;
  ratio: number;
  /** The ratio should stay below this number. */
  aim?: number;
}

/**
 * Runs both sides in turn, and compares the fastest round of each, because other programs disturbed that round least.
 * With many short rounds, some are undisturbed even on a busy machine.
 */
export function compare(
  name: string,
  run: () => unknown,
  yardstick: () => unknown,
  calls: number,
  aim?: number,
  rounds = 400,
): Result {
  const best = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY];
  for (let round = 0; round < rounds; round++) {
    [run, yardstick].forEach((side, index) => {
      const start = performance.now();
      for (let call = 0; call < calls; call++) side();
      best[index] = Math.min(best[index] ?? 0, performance.now() - start);
    });
  }
  return { name, ratio: (best[0] ?? 0) / (best[1] ?? 1), aim };
}

/** Builds the app as people get it, and beside it other pages that use the same storage. */
export async function buildWith(pages: string[], outDir: string): Promise<void> {
  await build({ logLevel: 'error', build: { outDir, emptyOutDir: true } });
  // In one build, these pages would share files with the app, and start it.
  await build({ logLevel: 'error', build: { outDir, emptyOutDir: false, rolldownOptions: { input: pages } } });
}

/**
 * Starts Chromium with the JavaScript compiler that people have. Tests turn off most of it, which slows the app down
 * more than any yardstick, and not equally on all machines.
 */
export async function launchBrowser(): Promise<Browser> {
  const browser = await launchChromium('--js-flags=');
  const page = await browser.newPage();
  lookFirst(page);
  await page.close();
  return browser;
}

/**
 * Opens a page that measures a time itself and logs it with `console.info('after', milliseconds)`. Returns this time.
 * To ask the page for it would slow down a page that is still loading, and change the ratio.
 */
export async function timeOfVisit(page: Page, url: string): Promise<number> {
  const told = page.waitForEvent('console', (message) => message.text().startsWith('after '));
  // The app on the page before may still be moving in the browser's history, which cancels this navigation.
  await page.goto(url).catch(() => page.goto(url));
  return Number((await told).text().split(' ')[1]);
}

/**
 * The load of the machine: the processes that run or wait, divided by the number of processors. From 1 on, measured
 * waiting times say little.
 */
const busyness = (): string => ((loadavg()[0] ?? 0) / availableParallelism()).toFixed(1);

export function print({ name, ratio, aim }: Result): void {
  const verdict = aim === undefined ? '' : `aim: under ${aim}, `;
  console.log(`${name}: ${ratio.toFixed(2)} (${verdict}load per core: ${busyness()})`);
}
