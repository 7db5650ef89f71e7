/**
 * Opens a wallet that has completed its first run, for each test of a file. Only the first test really goes through it.
 * The others get a copy of the storage from that moment.
 */
import type { BrowserContext, Page } from 'playwright-core';
import type { Device } from '../../sandbox/backend/devices';
import type { Sandbox } from '../../sandbox/sandbox';
import type { openBrowser, PageOptions } from './browser';
import { becomeUser, passcode } from './new-user';
import { emptyPage, keepStorage, restoreStorage } from './storage';

type Browser = Pick<ReturnType<typeof openBrowser>, 'visit'>;

/**
 * Returns a function that opens the wallet. `begin` completes the first run; without it, the app must be served by
 * `serveInside`.
 */
export function wallets(app: Pick<Sandbox, 'backend'> & { url: string }, browser: Browser, begin = beginForLong) {
  const devices = new WeakMap<BrowserContext, { device: Device; asItWas: Device; termsVersion: number }>();
  return async (options?: PageOptions): Promise<Page> => {
    const { state } = app.backend;
    const page = await browser.visit(emptyPage(app.url), options);
    const known = devices.get(page.context());
    if (known) {
      await restoreStorage(page);
      // The backend needs its data from that moment, too.
      state.devices.latest = Object.assign(known.device, structuredClone(known.asItWas));
      state.termsVersion = known.termsVersion;
    } else {
      await page.context().addInitScript(makeKeysQuickly);
      await page.goto(app.url);
      await begin(page);
      await page.goto(emptyPage(app.url));
      await keepStorage(page);
      const device = state.devices.latest;
      if (!device) throw new Error('The backend knows no wallet.');
      const asItWas = structuredClone({ ...device, usedCounters: new Set<number>() });
      devices.set(page.context(), { device, asItWas, termsVersion: state.termsVersion });
    }
    // The tests before may have copied secrets, and all pages of a browser share one clipboard.
    if (options?.permissions?.includes('clipboard-write')) await page.evaluate(() => navigator.clipboard.writeText(''));
    await page.goto(app.url);
    await page.getByTestId('tab-Home').waitFor();
    await holdPasscode(page);
    return page;
  };
}

/**
 * Runs in each page of these wallets. They turn a passcode into a key in many rounds, so that guessing takes long. With
 * fewer rounds, the app does the same, but tests don't keep the processor busy.
 */
function makeKeysQuickly(): void {
  const { deriveKey } = SubtleCrypto.prototype;
  SubtleCrypto.prototype.deriveKey = function (way, ...others) {
    return deriveKey.call(this, { ...Object(way), iterations: 1000 }, ...others);
  };
}

/**
 * Gives the app the passcode, as if the user had entered it, because the app has opened without asking. Does nothing on
 * pages without `window.inside`.
 */
export async function holdPasscode(page: Page): Promise<void> {
  await page.evaluate(async (passcode) => {
    const { CoreRepository } = window.inside ?? {};
    CoreRepository?.getSettings().holdPasscode(await CoreRepository.hashPasscode(passcode));
  }, passcode);
}

/**
 * Completes the first run, and sets a long time until the app locks itself. The last test may come much later than the
 * usual minute.
 */
async function beginForLong(page: Page): Promise<void> {
  await becomeUser(page);
  // The answers of the backend are stored, too.
  await page.waitForLoadState('networkidle');
  await page.evaluate(async () => {
    const { CoreRepository, disk } = globalThis.window.inside;
    CoreRepository.saveSettings({ minutesAutoLock: 60 });
    await disk.settled();
  });
}
