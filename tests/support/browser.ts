/**
 * Chromium as a phone, for tests: 390 x 844 points, with touch. A test fails when a page logs an error or a warning, or
 * when its script throws.
 */
import type { Browser, BrowserContextOptions, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, inject } from 'vitest';
import { launchChromium } from './chromium';

interface PageOptions extends BrowserContextOptions {
  /** Messages that belong to the test, such as a refused connection. */
  expected?: RegExp;
  /** Runs before the page loads, for instance to answer its requests. */
  prepare?: (page: Page) => Promise<unknown>;
}

/**
 * Call it once at the top of a test file. Every page has a profile of its own, and is closed after its test.
 * More flags for Chromium can be given, such as those of a camera.
 */
export function openBrowser(...moreFlags: string[]) {
  let browser: Browser;
  let problems: string[] = [];

  beforeAll(async () => {
    browser = await launchChromium(...moreFlags);
  });
  afterEach(async () => {
    for (const context of browser.contexts()) await context.close();
    const found = problems;
    problems = [];
    if (found.length > 0) throw new Error(`The page reported:\n${found.join('\n')}`);
  });
  afterAll(() => browser?.close());

  async function open(url: string, { expected, prepare, ...options }: PageOptions = {}): Promise<Page> {
    const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, reducedMotion: 'reduce' as const };
    const context = await browser.newContext({ ...phone, ...options });
    const page = await context.newPage();
    // Long enough for a machine that is busy with other things.
    page.setDefaultTimeout(30_000);
    const report = (text: string) => {
      if (!expected?.test(text)) problems.push(text);
    };
    page.on('console', (message) => {
      if (message.type() === 'error' || message.type() === 'warning') report(message.text());
    });
    page.on('pageerror', (error) => report(error.stack ?? error.message));
    await prepare?.(page);
    await page.goto(url);
    return page;
  }
  return { open };
}

/** The pages in `tests/pages`, without the guards of the app. */
export const servePages = () => ({
  address: (page: string) => new URL(`/tests/pages/${page}`, inject('pagesUrl')).href,
});
