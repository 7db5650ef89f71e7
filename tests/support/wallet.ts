/**
 * A wallet after its first run, for each test of a file. The first test goes through it; the others find the storage as it
 * was then.
 */
import type { BrowserContext, Page } from 'playwright-core';
import type { Device } from '../../sandbox/backend/devices';
import type { Sandbox } from '../../sandbox/sandbox';
import type { openBrowser, PageOptions } from './browser';
import { becomeUser, passcode } from './new-user';
import { emptyPage, keepStorage, restoreStorage } from './storage';

type Browser = Pick<ReturnType<typeof openBrowser>, 'visit'>;

/** Unless there is another way to become its user, the app is one of `serveInside`. */
export function wallets(app: Pick<Sandbox, 'backend'> & { url: string }, browser: Browser, begin = beginForLong) {
  const devices = new WeakMap<BrowserContext, { device: Device; asItWas: Device; termsVersion: number }>();
  return async (options?: PageOptions): Promise<Page> => {
    const { state } = app.backend;
    const page = await browser.visit(emptyPage(app.url), options);
    const known = devices.get(page.context());
    if (known) {
      await restoreStorage(page);
      // The backend goes back in time, too.
      state.devices.latest = Object.assign(known.device, structuredClone(known.asItWas));
      state.termsVersion = known.termsVersion;
    } else {
      await page.goto(app.url);
      await begin(page);
      await page.goto(emptyPage(app.url));
      await keepStorage(page);
      const device = state.devices.latest;
      if (!device) throw new Error('The backend knows no wallet.');
      const asItWas = structuredClone({ ...device, usedCounters: new Set<number>() });
      devices.set(page.context(), { device, asItWas, termsVersion: state.termsVersion });
    }
    // The tests before may have copied secrets, and all pages of a browser have one clipboard.
    if (options?.permissions?.includes('clipboard-write')) await page.evaluate(() => navigator.clipboard.writeText(''));
    await page.goto(app.url);
    await page.getByTestId('tab-Home').waitFor();
    await holdPasscode(page);
    return page;
  };
}

/** As if the passcode had been entered, where the app's inside is in reach. It has been opened without. */
export async function holdPasscode(page: Page): Promise<void> {
  await page.evaluate(async (passcode) => {
    const { CoreRepository } = window.inside ?? {};
    CoreRepository?.getSettings().holdPasscode(await CoreRepository.hashPasscode(passcode));
  }, passcode);
}

/** The last test may come much later than the minute after which the app locks itself. */
async function beginForLong(page: Page): Promise<void> {
  await becomeUser(page);
  // What the backend has answered is stored, too.
  await page.waitForLoadState('networkidle');
  await page.evaluate(async () => {
    const { CoreRepository, disk } = globalThis.window.inside;
    CoreRepository.saveSettings({ minutesAutoLock: 60 });
    await disk.settled();
  });
}
