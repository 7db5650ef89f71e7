/**
 * Opens Chromium as a phone for tests: 390 x 844 points, with touch. A test fails when a page logs an error or a
 * warning, or when its script throws.
 */
import { isDeepStrictEqual } from 'node:util';
import type { Browser, BrowserContext, BrowserContextOptions, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, inject } from 'vitest';
import { launchChromium } from './chromium';
import { keepSight } from './last-sight';
import { lookFirst } from './look-first';
import { watchSecretFields } from './secret-fields';
import { emptyPage } from './storage';
import { rememberToasts } from './toast';

export interface PageOptions extends BrowserContextOptions {
  /** Errors and warnings that the test expects, such as a refused connection. They don't make it fail. */
  expected?: RegExp;
  /** Runs before the page loads, for instance to answer its requests. */
  prepare?: (page: Page) => Promise<unknown>;
}

/** All test files in the same process share one browser, because starting one takes as long as a small test. */
let browserOfAll: Promise<Browser> | undefined;

async function launchOnce(): Promise<Browser> {
  const isAlive = (await browserOfAll?.catch(() => undefined))?.isConnected();
  if (!isAlive) browserOfAll = launchChromium();
  return browserOfAll as Promise<Browser>;
}

/** The events of a page that a test may listen to. */
const reported = ['console', 'pageerror', 'request', 'response', 'websocket'];

function stopListening(page: Page): void {
  for (const event of reported) page.removeAllListeners(event);
}

/** Empties the pages first. Chromium crashes if they close while they are still moving in their history. */
async function close(context: BrowserContext): Promise<void> {
  for (const page of context.pages()) {
    stopListening(page);
    await page.goto('about:blank', { timeout: 5000 }).catch(() => undefined);
  }
  await context.close();
}

/**
 * The browser's messages when the app gives up a slow node and tries the next one, and when it asks a node that is just
 * hanging up. On a busy machine all nodes are slow, and a test that moves the clock makes them look so.
 */
const impatience = /WebSocket is (closed before the connection is established|already in CLOSING or CLOSED state)/;

const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, reducedMotion: 'reduce' as const };

/**
 * Call it once at the top of a test file. `moreFlags` are extra flags for Chromium, for instance for a camera; the file
 * then gets its own browser.
 */
export function openBrowser(...moreFlags: string[]) {
  let browser: Browser;
  let problems: string[] = [];
  let shared: { page: Page; profile: BrowserContextOptions; isInUse: boolean } | undefined;

  const launch = () => (moreFlags.length > 0 ? launchChromium(...moreFlags) : launchOnce());
  beforeAll(async () => {
    browser = await launch();
  });
  afterEach(async ({ task }) => {
    const found = problems;
    const isSound = task.result?.state !== 'fail' && found.length === 0;
    const pages = browser.contexts().flatMap((context) => context.pages());
    const hint = isSound ? '' : await keepSight(task, pages);
    if (shared && !(isSound && (await leave(shared.page).catch(() => false)))) shared = undefined;
    if (shared) shared.isInUse = false;
    for (const context of browser.contexts()) {
      if (context !== shared?.page.context()) await close(context);
    }
    problems = [];
    if (found.length > 0) throw new Error(`The page reported:\n${found.join('\n')}${hint}`);
  });
  afterAll(async () => {
    if (moreFlags.length > 0) await browser?.close();
    else await shared?.page.context().close();
  });

  async function newPage(profile: BrowserContextOptions): Promise<Page> {
    // If Chromium has crashed, only the test that it was running fails.
    if (!browser.isConnected()) browser = await launch();
    const page = await (await browser.newContext({ ...phone, ...profile })).newPage();
    // 30 seconds are enough even on a busy machine.
    page.setDefaultTimeout(30_000);
    // The app may still be moving in the browser's history, which cancels a reload. The second attempt works.
    const reload = page.reload.bind(page);
    page.reload = (options) => reload(options).catch(() => reload(options));
    lookFirst(page);
    await rememberToasts(page);
    await watchSecretFields(page);
    return page;
  }

  async function load(page: Page, url: string, { expected, prepare }: PageOptions): Promise<Page> {
    const report = (text: string) => {
      if (!expected?.test(text) && !impatience.test(text)) problems.push(text);
    };
    page.on('console', (message) => {
      if (message.type() === 'error' || message.type() === 'warning')
        report(`${message.text()} ${message.location().url}`);
    });
    page.on('pageerror', (error) => report(error.stack ?? error.message));
    await prepare?.(page);
    // The test before may have left the page at this address. If not, the app may still be moving in the browser's
    // history, which cancels the navigation. The second attempt works.
    if (page.url() !== url) await page.goto(url).catch(() => page.goto(url));
    return page;
  }

  return {
    /** Opens a page with its own profile. It is closed after the test. */
    async open(url: string, { expected, prepare, ...profile }: PageOptions = {}): Promise<Page> {
      return load(await newPage(profile), url, { expected, prepare });
    },

    /**
     * Opens the page that the tests of a file share, which is several times as fast. Its storage stays for the next
     * test, and so do all scripts that a test adds with `addInitScript`.
     */
    async visit(url: string, { expected, prepare, ...profile }: PageOptions = {}): Promise<Page> {
      if (shared?.isInUse) return load(await newPage(profile), url, { expected, prepare });
      if (!shared || !isDeepStrictEqual(shared.profile, profile)) {
        await shared?.page.context().close();
        shared = { page: await newPage(profile), profile, isInUse: true };
      }
      shared.isInUse = true;
      // The test before may have removed the permissions, or changed the size of the window.
      if (profile.permissions) await shared.page.context().grantPermissions(profile.permissions);
      const size = profile.viewport ?? phone.viewport;
      if (!isDeepStrictEqual(shared.page.viewportSize(), size)) await shared.page.setViewportSize(size);
      return load(shared.page, url, { expected, prepare });
    },
  };
}

/**
 * Makes a page ready for the next test. Returns `false` if a test has replaced its clock, because that can't be undone.
 */
async function leave(page: Page): Promise<boolean> {
  stopListening(page);
  if (!(await page.evaluate(() => Function.prototype.toString.call(Date).includes('[native code]')))) return false;
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  for (const other of page.context().pages()) {
    if (other !== page) await other.close();
  }
  // On an empty page of the same server, the browser keeps its process. For another server it would start a new one.
  await page.goto(emptyPage(page.url()));
  return true;
}

/** Serves the pages in `tests/pages` without the security headers of the app. */
export const servePages = () => ({
  address: (page: string) => new URL(`/tests/pages/${page}`, inject('pagesUrl')).href,
});
