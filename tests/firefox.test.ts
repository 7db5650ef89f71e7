/**
 * The first minutes of a new user in Firefox, with a mouse and the phone that a wide window draws.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import puppeteer, { type Browser, type Frame, type Page } from 'puppeteer-core';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { findFirefox } from '../scripts/browsers.mjs';
import { serveApp } from './support/app';
import { keepSight } from './support/last-sight';
import { forgetPress } from './support/look-first';
import { passcode, passcodeSteps } from './support/new-user';

const app = serveApp();
const executablePath = findFirefox();
const profile = mkdtempSync(join(tmpdir(), 'kelvo-firefox-'));
const problems: string[] = [];
let browser: Browser;

beforeAll(async () => {
  if (!executablePath) return;
  browser = await puppeteer.launch({
    browser: 'firefox',
    executablePath,
    userDataDir: profile,
    timeout: 120_000,
    defaultViewport: { width: 1200, height: 900 },
    // Accepts the browser's questions about notifications and permanent storage.
    extraPrefsFirefox: {
      'permissions.default.desktop-notification': 1,
      'dom.storageManager.prompt.testing': true,
      'dom.storageManager.prompt.testing.allow': true,
    },
  });
});
afterEach(async ({ task }) => {
  if (task.result?.state === 'fail') await keepSight(task, await browser.pages());
});
afterAll(async () => {
  await browser?.close();
  rmSync(profile, { recursive: true, force: true });
});

async function open(url: string): Promise<Page> {
  const page = await browser.newPage();
  // 60 seconds are enough even on a busy machine.
  page.setDefaultTimeout(60_000);
  page.on('pageerror', (error) => problems.push(String(error)));
  page.on('console', (message) => {
    if (message.type() === 'error') problems.push(message.text());
  });
  await page.goto(url);
  return page;
}

/** Waits for the frame inside another frame, and returns it. */
async function frameIn(parent: Frame): Promise<Frame> {
  const frame = await (await parent.waitForSelector('iframe'))?.contentFrame();
  if (!frame) throw new Error('There is no page in it.');
  return frame;
}

/**
 * Finds an element when it is visible, and makes the app forget the last press. A test presses so fast that the app
 * would otherwise ignore it as the second half of a double click.
 */
const find = (frame: Frame, selector: string) =>
  frame
    .locator(selector)
    // Without this, a click on an element that is still hidden would wait forever, even after it has appeared.
    .setVisibility('visible')
    .map((element) => {
      document.dispatchEvent(new PointerEvent('pointercancel'));
      return element;
    });
const byText = (frame: Frame, text: string) => find(frame, `::-p-text(${text})`);
/** Finds an element by its test id, and waits until it can be used. */
const byId = (frame: Frame, id: string) => find(frame, `[data-testid="${id}"]:not([aria-disabled="true"], [inert] *)`);

/** Makes the app forget the last press, and presses the button. */
async function press(frame: Frame, button: ReturnType<typeof byId>): Promise<void> {
  await frame.evaluate(forgetPress);
  // Some buttons ignore presses for a moment after they have appeared.
  await button.filter((element) => getComputedStyle(element).pointerEvents !== 'none').click();
}

const balance = (frame: Frame, amount: string) =>
  frame.locator(`[data-testid="account-native-balance"] ::-p-text(${amount})`);

/** Returns `true` if the browser's cache contains an address that begins with `address`. */
function isCached(address: string): boolean {
  const folder = join(profile, 'cache2/entries');
  return readdirSync(folder).some((name) => readFileSync(join(folder, name), 'latin1').includes(`:${address}`));
}

async function slide(desk: Page, phone: Frame): Promise<void> {
  await byId(phone, 'fee-picker').wait();
  const thumb = await byId(phone, 'accept-button').waitHandle();
  await thumb.hover();
  await desk.mouse.down();
  const { x, y } = (await thumb.boundingBox()) ?? { x: 0, y: 0 };
  await desk.mouse.move(x + 330, y + 20, { steps: 8 });
  await desk.mouse.up();
}

test.skipIf(!executablePath)('makes an account, gets test money, pays the shop, and unlocks the app', async () => {
  const desk = await open(app.url);
  const phone = await frameIn(desk.mainFrame());
  await press(phone, byId(phone, 'start-button'));
  await press(phone, byId(phone, 'go-button'));
  for (const [prompt] of passcodeSteps) {
    await byText(phone, prompt).wait();
    await desk.keyboard.type(`${passcode}\n`);
  }
  await press(phone, byId(phone, 'confirm-button'));

  const isStorageKept = () => phone.evaluate(() => navigator.storage.persisted());
  await byId(phone, 'add-account-button').wait();
  expect(await isStorageKept()).toBe(false);
  await press(phone, byId(phone, 'add-account-button'));
  await press(phone, byId(phone, 'degen-radio-button'));
  await press(phone, byId(phone, 'next-button'));
  await press(phone, byText(phone, 'I accept the risk'));
  await press(phone, byId(phone, 'activate-account-button'));
  await expect.poll(isStorageKept).toBe(true);
  const faucet = await frameIn(phone);
  await press(faucet, byText(faucet, 'Fund this account'));
  await press(faucet, byText(faucet, 'Back to my wallet'));
  await balance(phone, '99').wait();

  const shop = await open(app.backend.url);
  await byText(shop.mainFrame(), 'Coffee').click();
  await byText(shop.mainFrame(), 'Show it in Kelvo').click();
  await desk.bringToFront();
  await slide(desk, phone);
  await byId(phone, 'passcode-method').wait();
  await desk.keyboard.type(passcode);
  await phone.waitForSelector('[data-testid=submitting-view], [data-testid=outcome-succeeded]');
  // A ledger that closes by itself would take longer than a test should wait.
  app.ledger.node.closeLedger();
  await press(phone, byId(phone, 'outcome-button'));
  await balance(phone, '97.999988').wait();

  await desk.evaluateOnNewDocument(() => {
    const now = Date.now;
    Date.now = () => now() + 120_000;
  });
  await desk.reload();
  const later = await frameIn(desk.mainFrame());
  await byText(later, 'Please enter your passcode').wait();
  await desk.keyboard.type(passcode);
  await balance(later, '97.999988').wait();
  expect(problems).toEqual([]);

  await expect.poll(() => isCached(`${app.url}/assets/`)).toBe(true);
  // Firefox would store the pictures of a cached page, and they may show secret numbers. Answers of the backend contain
  // the device's tokens, and the page of a Kiplet knows the account. So none of these may be in the cache.
  for (const address of [`${app.url}/\0`, `${app.backend.url}/api/`, `${app.backend.url}/relayed/`]) {
    await expect.poll(() => isCached(address)).toBe(false);
  }
});
