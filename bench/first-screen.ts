/**
 * Measures how long new and returning users wait for the first screen, and how many kilobytes are loaded for it.
 */
import { readFile } from 'node:fs/promises';
import { brotliCompressSync } from 'node:zlib';
import type { Browser, Page } from 'playwright-core';
import { build } from 'vite';
import { startAppServer } from '../sandbox/app-server';
import { startSandbox } from '../sandbox/sandbox';
import { launchBrowser, type Result, timeOfVisit } from './measure';

const runs = 15;
const bareFolder = '.cache/bench/bare';
const firstScreen = 'onboarding-view';

export async function measureFirstScreen(): Promise<Result[]> {
  await build({
    root: 'bench/bare',
    base: './',
    logLevel: 'error',
    build: { outDir: `../../${bareFolder}`, emptyOutDir: true },
  });
  const [{ app, backend, ledger }, bare] = await Promise.all([startSandbox(), startAppServer({ folder: bareFolder })]);
  const browser = await launchBrowser();
  try {
    const newcomer = await compare(
      () => visit(browser, app.url, firstScreen),
      () => visit(browser, bare.url, 'first-screen'),
    );
    const [user, barePage] = [await openPage(browser, 'home-tab-empty-view'), await openPage(browser, 'first-screen')];
    await finishFirstRun(user, app.url);
    const returning = await compare(
      () => timeOfVisit(user, app.url),
      () => timeOfVisit(barePage, bare.url),
    );
    return [
      { name: 'Time to the first screen, against that of a bare page', ratio: newcomer, aim: 2.15 },
      { name: 'Time to the home screen of a returning user, against a bare page', ratio: returning, aim: 2.55 },
      { name: 'Compressed kilobytes before the first screen', ratio: await measureSize(browser, app.url), aim: 196 },
    ];
  } finally {
    await Promise.all([browser, app, backend, ledger, bare].map((part) => part.close()));
  }
}

/**
 * Opens both pages in turn, so that a busy moment of the machine slows down both. The fastest visits are compared,
 * because the median of a bare page jumps between two values: the browser doesn't always have a process ready.
 */
async function compare(ours: () => Promise<number>, bare: () => Promise<number>): Promise<number> {
  const [times, yardstick]: [number[], number[]] = [[], []];
  for (let run = 0; run < runs; run++) {
    times.push(await ours());
    yardstick.push(await bare());
  }
  return Math.min(...times) / Math.min(...yardstick);
}

/** Prepares a page that logs the milliseconds until the view with the test id appears. */
async function openPage(browser: Browser, testId: string): Promise<Page> {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, permissions: [] });
  const page = await context.newPage();
  await page.addInitScript((id) => {
    const look = () => {
      if (document.querySelector(`[data-testid="${id}"]`)) console.info('after', performance.now());
      else requestAnimationFrame(look);
    };
    look();
  }, testId);
  return page;
}

/** Returns the milliseconds until a new user sees the view. */
async function visit(browser: Browser, url: string, testId: string): Promise<number> {
  const page = await openPage(browser, testId);
  const milliseconds = await timeOfVisit(page, url);
  await page.context().close();
  return milliseconds;
}

async function finishFirstRun(page: Page, url: string): Promise<void> {
  await page.goto(url);
  await page.getByTestId('start-button').click();
  await page.getByTestId('go-button').click();
  for (const prompt of ['Please set your passcode', 'Please repeat your new passcode']) {
    await page.getByText(prompt).waitFor();
    await page.keyboard.type('739184');
    await page.getByTestId('next-button').filter({ visible: true }).click();
  }
  await page.getByTestId('skip-button').click();
  await page.getByRole('button', { name: 'Confirm' }).click();
  await page.getByTestId('home-tab-empty-view').waitFor();
}

/** Returns the compressed size of all files that the page has requested when the first screen appears, in kilobytes. */
async function measureSize(browser: Browser, url: string): Promise<number> {
  const page = await openPage(browser, firstScreen);
  const files: string[] = [];
  page.on('request', (request) => files.push(request.url()));
  await timeOfVisit(page, url);
  const needed = [...files];
  await page.context().close();
  const sizes = await Promise.all(needed.filter((file) => file.startsWith(url)).map(compressedSize));
  return sizes.reduce((sum, size) => sum + size, 0) / 1000;
}

async function compressedSize(url: string): Promise<number> {
  const { pathname } = new URL(url);
  const content = await readFile(`dist${pathname === '/' ? '/index.html' : pathname}`);
  return pathname.endsWith('.woff2') ? content.length : brotliCompressSync(content).length;
}
