/**
 * How long a new user waits for the first screen, and how much has to come over the line for it.
 */
import { readFile } from 'node:fs/promises';
import { brotliCompressSync } from 'node:zlib';
import type { Browser } from 'playwright-core';
import { build } from 'vite';
import { startAppServer } from '../sandbox/app-server';
import { launchChromium } from '../tests/support/chromium';
import type { Result } from './measure';

const runs = 9;
const bareFolder = '.cache/bench/bare';

export async function measureFirstScreen(): Promise<Result[]> {
  await build({
    root: 'bench/bare',
    base: './',
    logLevel: 'error',
    build: { outDir: `../../${bareFolder}`, emptyOutDir: true },
  });
  const [app, bare] = await Promise.all([startAppServer(), startAppServer({ folder: bareFolder })]);
  const browser = await launchChromium();
  try {
    const [appTimes, bareTimes]: [number[], number[]] = [[], []];
    for (let run = 0; run < runs; run++) {
      appTimes.push((await visit(browser, app.url, 'onboarding-view')).milliseconds);
      bareTimes.push((await visit(browser, bare.url, 'first-screen')).milliseconds);
    }
    const { files } = await visit(browser, app.url, 'onboarding-view');
    const sizes = await Promise.all(files.map(compressedSize));
    const kilobytes = sizes.reduce((sum, size) => sum + size, 0) / 1000;
    return [
      {
        name: 'Time to the first screen, against that of a bare page',
        ratio: median(appTimes) / median(bareTimes),
        aim: 1.5,
      },
      { name: 'Compressed kilobytes before the first screen', ratio: kilobytes, aim: 250 },
    ];
  } finally {
    await Promise.all([browser.close(), app.close(), bare.close()]);
  }
}

/** Opens the address as a new user, and tells when the screen was there and what had been loaded by then. */
async function visit(browser: Browser, url: string, testId: string) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
  const page = await context.newPage();
  const files: string[] = [];
  page.on('request', (request) => files.push(request.url()));
  await page.addInitScript((id) => {
    const look = () => {
      if (document.querySelector(`[data-testid="${id}"]`)) Object.assign(window, { firstScreen: performance.now() });
      else requestAnimationFrame(look);
    };
    look();
  }, testId);
  await page.goto(url);
  const time = await page.waitForFunction(() => (window as { firstScreen?: number }).firstScreen);
  const milliseconds = (await time.jsonValue()) ?? 0;
  await context.close();
  return { milliseconds, files: files.filter((file) => file.startsWith(url)) };
}

async function compressedSize(url: string): Promise<number> {
  const { pathname } = new URL(url);
  const content = await readFile(`dist${pathname === '/' ? '/index.html' : pathname}`);
  return pathname.endsWith('.woff2') ? content.length : brotliCompressSync(content).length;
}

function median(values: number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0;
}
