/**
 * The start of the app until the first screen, and what people see when it fails.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { app } from './pages/start-up';
import { serveApp } from './support/app';
import { openBrowser, servePages } from './support/browser';
import { becomeUser } from './support/new-user';
import { supply } from './support/settings';
import { groundOf } from './support/theme-ground';
import { awaitToast } from './support/toast';

/**
 * This only tells the compiler about `window.app`, which the functions that run in the page use in
 * `openTabs`. The import above is a type as well, so the code of the page isn't loaded into the
 * test.
 */
declare global {
  interface Window {
    app: typeof app;
  }
}

/**
 * Most tests open the built app. `openTabs` uses a page from `pages` instead, because it needs
 * `window.app` to change the settings from outside.
 */
const built = serveApp();
const pages = servePages();
const { open } = openBrowser();

const start = (page: Page) => page.getByTestId('start-button').filter({ visible: true });
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** Makes a part of the app fail to load. */
const lose = (part: string) => (page: Page) => page.route(`**/assets/${part}-*.js`, (route) => route.abort());

/** Holds back a part of the app until `letGo` is called. */
function holdPart(part: string) {
  // The empty function is there only until the promise is created. A promise runs its callback at
  // once, so the real function is in place before `holdPart` returns.
  let letGo = () => {};
  const held = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  const prepare = async (page: Page) => {
    // The page gets a clock that tests can move forward, so that a wait of 20 seconds takes no
    // real time. It has to be installed before the app sets its timers.
    await page.clock.install();
    // All requests for the part wait for the same promise. Once `letGo` has been called, later
    // requests pass without delay.
    await page.route(`**/assets/${part}-*.js`, (route) => held.then(() => route.continue()));
  };
  return { prepare, letGo: () => letGo() };
}

/**
 * Scripts added in this way run in each new document before the scripts of the page, so the app
 * meets the broken function from its first access on. The same holds for the helpers below.
 */
const breakDisk = (page: Page) =>
  page.addInitScript(() => {
    IDBFactory.prototype.open = () => {
      throw new Error('No disk');
    };
  });

const fillDisk = (page: Page) =>
  page.addInitScript(() => {
    // Unlike in `breakDisk`, the error has the name `QuotaExceededError`. The expected message
    // differs accordingly: it advises people to delete files instead of repeating the text of the
    // error.
    IDBFactory.prototype.open = () => {
      throw new DOMException('Encountered full disk while opening backing store.', 'QuotaExceededError');
    };
  });

/** The database opens, but can't be read. */
const failReading = (page: Page) =>
  page.addInitScript(() => {
    IDBObjectStore.prototype.getAll = () => {
      throw new DOMException('Internal error.', 'UnknownError');
    };
  });

/** The database opens, but nothing more fits into it. */
const leaveNoRoom = (page: Page) =>
  page.addInitScript(() => {
    IDBObjectStore.prototype.put = () => {
      throw new DOMException('The disk is full.', 'QuotaExceededError');
    };
  });

/** Blocks site data as Chromium does, which still says that cookies are allowed. */
const blockSiteData = (page: Page) =>
  page.addInitScript(() => {
    const refuse = () => {
      throw new DOMException('Access is denied for this document.', 'SecurityError');
    };
    // The getter throws as soon as somebody reads `window.localStorage`, even before a method is
    // called. The request for a lock is async, so it gives a rejected promise instead of throwing
    // at once.
    Object.defineProperty(window, 'localStorage', { get: refuse });
    LockManager.prototype.request = async () => refuse();
  });

// Each row has the end of the test's name, the preparation that breaks something before the app
// loads, and a part of the message that people must see. The broken settings are text that isn't
// valid JSON.
test.each([
  ['the browser blocks site data', blockSiteData, 'could not start. Your browser blocks site data'],
  ['the app does not arrive', lose('start'), 'could not start. A part of it did not arrive.'],
  ['the disk is out of reach', breakDisk, 'could not start. No disk'],
  ['the disk is full', fillDisk, 'delete other files first, but no browsing data'],
  ['the disk can not be read', failReading, 'could not start. The storage of this device does not open.'],
  ['the disk has no room for the first start', leaveNoRoom, 'could not save your last changes'],
  ['the settings are broken', supply('{webHost'), 'The settings that came with this page can'],
])('says so when %s', async (_, prepare, message) => {
  const page = await open(built.url, {
    prepare,
    expected: /APP_STARTUP_ERROR|ERR_FAILED|did not arrive|No disk|storage of this device|The settings|site data/,
  });
  await page.getByText(message).waitFor();
  await page.unrouteAll();
});

/**
 * Waits until the element is in the middle of the window. Without the style sheet, everything begins in the upper left
 * corner.
 */
const isCentred = (page: Page, selector: string) =>
  page.waitForFunction(
    (wanted) => document.elementFromPoint(innerWidth / 2, innerHeight / 2)?.closest(wanted),
    selector,
  );

test('a start without its files says so after 20 seconds, goes on when they arrive, and can be tried again', async () => {
  const page = await open(built.url, { permissions: ['notifications'] });
  await becomeUser(page);
  const tabs = page.getByTestId('tab-Home');
  const advice = page.getByText('Kelvo has not arrived yet.');
  const again = page.getByRole('link', { name: 'Try again' });
  const loadWithout = async (files: string, times?: number) => {
    // The handler does nothing, so the requests stay open without an answer. This differs from
    // `lose`, where they fail at once. With `times` set to 1, only the first request hangs and the
    // next one gets through.
    await page.route(`**/assets/${files}`, () => {}, { times });
    // While files are held back, the load event might not come. The test therefore goes on as soon
    // as the new document has begun.
    await page.reload({ waitUntil: 'commit' });
    const isTooEarly = (text: Element) =>
      text.checkVisibility({ visibilityProperty: true }) && performance.now() < 20_000;
    expect(await advice.evaluate(isTooEarly)).toBe(false);
    // The advice waits in an animation that ends after 20,000 milliseconds. Finishing it skips the
    // real wait, and its end time proves how long people would have waited. The check before this
    // makes sure that the text wasn't visible too early.
    const waits = await page.evaluate(() =>
      document.getAnimations().map((wait) => {
        wait.finish();
        return wait.effect?.getComputedTiming().endTime;
      }),
    );
    expect(waits).toContain(20_000);
    const isDrawn = () => page.evaluate(() => performance.getEntriesByName('first-contentful-paint').length > 0);
    await expect.poll(isDrawn).toBe(true);
    await isCentred(page, '.notice');
  };
  for (const files of ['*', 'start-*', 'home-*']) {
    await loadWithout(files);
    await page.keyboard.press('Tab');
    expect(await again.evaluate((link) => getComputedStyle(link).outlineStyle)).toBe('solid');
    // No reload follows. The page that was waiting has to go on by itself once its files can
    // arrive, and the advice has to disappear.
    await page.unrouteAll();
    await tabs.waitFor();
    expect(await advice.isVisible()).toBe(false);
  }
  // The first request for this part hangs. The link loads the page again, and that second request
  // is answered, so the tabs appear although the route was not removed.
  await loadWithout('home-*', 1);
  await again.tap();
  await tabs.waitFor();
});

test('a wide window shows the phone in its middle', async () => {
  const page = await open(built.url, { viewport: { width: 1440, height: 900 }, hasTouch: false });
  await page.frameLocator('iframe').getByTestId('start-button').waitFor();
  await isCentred(page, 'iframe');
});

test('starts even if other pages of its address have filled the local storage', async () => {
  const prepare = (page: Page) =>
    page.addInitScript(() => {
      // Only writing fails, while reading still works. The change is made to the prototype, so it
      // applies to the session storage, too.
      Storage.prototype.setItem = () => {
        throw new DOMException('The quota has been exceeded.', 'QuotaExceededError');
      };
    });
  const page = await open(built.url, { prepare });
  await start(page).waitFor();
});

test('says so when the tabs of a user do not arrive', async () => {
  const page = await open(built.url, {
    permissions: ['notifications'],
    expected: /APP_STARTUP_ERROR|ERR_FAILED|did not arrive/,
  });
  await becomeUser(page);
  // The part is lost only after the user exists, so the failure concerns the reload alone.
  await lose('home')(page);
  await page.reload();
  await page.getByText('A part of Kelvo did not arrive.').waitFor();
  await page.unrouteAll();
});

test('a screen that is late says that it loads, and opens when it arrives, or else says that it is missing', async () => {
  const { prepare, letGo } = holdPart('next-screens');
  const page = await open(built.url, { prepare, expected: /could not be shown/ });
  await start(page).tap();
  const loading = page.getByRole('status').getByText('Loading');
  await page.clock.runFor(1000);
  await loading.waitFor();
  // Together with the second before, this takes the clock past the limit of 20 seconds. The note
  // about loading must then give way to the message about the connection.
  await page.clock.runFor(20_000);
  await page.getByText('This part of Kelvo could not be loaded. Check your connection').waitFor();
  expect(await loading.count()).toBe(0);
  await button(page, 'OK').tap();

  await start(page).tap();
  await page.clock.runFor(1000);
  await loading.waitFor();
  // Only about a second of the new attempt has passed on the clock, so the part arrives well
  // before the limit and the screen opens.
  letGo();
  await page.getByTestId('go-button').waitFor();
  expect(await loading.count()).toBe(0);
});

test('a line that drops as the tabs appear is told as such', async () => {
  const page = await open(built.url, { permissions: ['notifications'], expected: /ERR_FAILED|WebSocket/ });
  await becomeUser(page);
  // Both the parts with further screens and all sockets fail. People should read about the
  // connection, which is the cause, and not about a part that couldn't be loaded.
  for (const part of ['next-screens', 'more-screens']) await lose(part)(page);
  await page.routeWebSocket(/./, (socket) => socket.close());
  await page.reload();
  await page.getByTestId('connection-issue-overlay').waitFor();
  expect(await page.getByText('could not be loaded').count()).toBe(0);
  await page.unrouteAll();
});

test('an app whose language is late starts in English, and changes to it as soon as it arrives', async () => {
  // The browser asks for Mexican Spanish, and the app serves it with the file for Latin American
  // Spanish. While this file is held back, the button must say "Start".
  const { prepare, letGo } = holdPart('es-419');
  const page = await open(built.url, { prepare, locale: 'es-MX' });
  await page.clock.runFor(6000);
  await start(page).getByText('Start').waitFor();
  // After 20 seconds, something that people have opened would count as missing.
  await page.clock.runFor(20_000);
  letGo();
  await start(page).getByText('Comenzar').waitFor();
});

test('a new installation starts with the onboarding, and a second tab can only be closed', async () => {
  const page = await open(built.url);
  await start(page).waitFor();

  // The second tab belongs to the same browser context, so both share their storage and locks.
  // Another call of `open` wouldn't ensure this.
  const second = await page.context().newPage();
  await second.goto(built.url);
  await second.getByText('Kelvo is already running elsewhere').waitFor();
  await button(second, 'Quit').tap();
  await second.getByText('Kelvo is closed.').waitFor();
  await isCentred(second, '.notice');
});

test('a database without its key is deleted only after a second question', async () => {
  const page = await open(built.url, { expected: /APP_STARTUP_ERROR|Could not decrypt/ });
  await start(page).waitFor();
  // Counts the stored rows and deletes the keys in one transaction. The count is returned so that
  // the poll can repeat this until there are rows which have lost their keys.
  const deleteKeys = () =>
    page.evaluate(async () => {
      const request = indexedDB.open('kelvo');
      await new Promise((resolve) => {
        request.onsuccess = resolve;
      });
      const transaction = request.result.transaction('entries', 'readwrite');
      const entries = transaction.objectStore('entries');
      // The tilde sorts after all ASCII letters and digits, so the range from "rows/" to "rows/~"
      // covers the keys with this beginning. The range for "keys/" works in the same way.
      const rows = entries.count(IDBKeyRange.bound('rows/', 'rows/~'));
      entries.delete(IDBKeyRange.bound('keys/', 'keys/~'));
      // The end of the transaction means that the deletion is stored and that the count has its
      // result. Reading `rows.result` earlier would throw an error.
      await new Promise((resolve) => {
        transaction.oncomplete = resolve;
      });
      return rows.result;
    });
  // The first screen appears before the database is stored.
  await expect.poll(deleteKeys).toBeGreaterThan(0);
  await page.reload();
  await button(page, 'Wipe Kelvo').tap();
  // Refusing must lead back to the first question with everything still in place, so the button to
  // wipe can be pressed again.
  await button(page, 'No').tap();
  await button(page, 'Wipe Kelvo').tap();
  // At its end, the app loads its page again without starting.
  await Promise.all([page.waitForEvent('load'), button(page, 'Yes').tap()]);
  await page.goto(built.url);
  await start(page).waitFor();
});

/** Opens the app of a user who has completed the first run, and has unlocked the app just now. */
async function openTabs(settings: object = {}): Promise<Page> {
  const prepare = supply(built.ledger.settings);
  const options = { colorScheme: 'light', expected: /ERR_CONNECTION_REFUSED/, prepare } as const;
  const page = await open(pages.address('start-up.html'), options);
  await start(page).waitFor();
  await page.evaluate(async (more) => {
    // The time is stored in whole seconds, while `Date.now()` counts milliseconds. The settings of
    // the caller come last in the object and win over these defaults.
    const lastUnlockedTimestamp = Math.floor(Date.now() / 1000);
    window.app.CoreRepository.saveSettings({ initialized: true, lastUnlockedTimestamp, ...more });
    // Without this wait, the reload could come before the settings are on the disk, and the app
    // would show the onboarding again.
    await window.app.disk.settled();
  }, settings);
  await page.reload();
  await page.getByTestId('tab-Home').waitFor();
  return page;
}

test('starts with the tabs, and closes after two steps back', async () => {
  const page = await openTabs();
  const tabs = await page.getByTestId(/^tab-/).allInnerTexts();
  expect(tabs.map((text) => text.trim())).toEqual(['Home', 'Events', '', 'Kiplets', 'Settings']);
  await page.getByTestId('tab-Events').tap();
  await page.getByTestId('events-tab-empty-view').waitFor();
  // If the second step comes too late, it counts as a first one.
  const leave = async () => {
    // The first step back is a key and the second one goes through the history, so both ways are
    // covered. After the first, the tab must still be there.
    await page.keyboard.press('Escape');
    await awaitToast(page, 'Press back again to exit');
    expect(await page.getByTestId('tab-Events').isVisible()).toBe(true);
    await page.evaluate(() => history.back());
    const isGone = button(page, 'Open Kelvo').waitFor({ timeout: 5000 });
    // A failed wait becomes `false` instead of an error, so the poll tries both steps again when
    // the second one came too late.
    return isGone.then(
      () => true,
      () => false,
    );
  };
  await expect.poll(leave).toBe(true);
});

test('a phone without room for the app says what helps', async () => {
  const page = await open(built.url, { isMobile: true });
  await start(page).waitFor();
  // The protocol of Chromium can change the size and the orientation together while the page runs.
  // A new viewport size alone wouldn't state the orientation.
  const input = await page.context().newCDPSession(page);
  const resize = (width: number, height: number, type: 'portraitPrimary' | 'landscapePrimary') => {
    const size = { width, height, deviceScaleFactor: 1, mobile: true, screenOrientation: { type, angle: 0 } };
    return input.send('Emulation.setDeviceMetricsOverride', size);
  };
  const notice = page.getByRole('alert');
  // This window is wider than it is high, but the phone is upright. The advice must therefore
  // follow the orientation and ask for a higher window, not for turning the phone.
  await resize(390, 360, 'portraitPrimary');
  await notice.getByText('Kelvo needs more room. Make its window higher.').waitFor();
  await isCentred(page, '.notice');
  await resize(844, 390, 'landscapePrimary');
  await notice.getByText('Turn your phone upright').waitFor();
  await resize(390, 844, 'portraitPrimary');
  await notice.waitFor({ state: 'detached' });
});

test('beside another app on an upright phone, texts have the same size as on the whole screen', async () => {
  const screen = { width: 412, height: 915 };
  const sizeIn = async (height: number) => {
    const page = await open(built.url, { screen, viewport: { width: 412, height } });
    return start(page)
      .getByText('Start')
      .evaluate((text) => getComputedStyle(text).fontSize);
  };
  // Both pages have a screen of 412 by 915, but the first gets a window only 430 high. Equal sizes
  // show that the text doesn't shrink with the height of the window.
  expect(await sizeIn(430)).toBe(await sizeIn(screen.height));
});

test('the theme follows the system while the app runs', async () => {
  // With the automatic switch, the chosen theme "royal" applies only while the system is dark.
  // `openTabs` starts with a light system, so the first ground is the light one.
  const page = await openTabs({ themeAutoSwitch: true, theme: 'royal' });
  const ground = () =>
    page.getByTestId('home-tab-empty-view').evaluate((view) => getComputedStyle(view).backgroundColor);
  await expect.poll(ground).toBe(groundOf('light'));
  await page.emulateMedia({ colorScheme: 'dark' });
  await expect.poll(ground).toBe(groundOf('royal'));
  await page.emulateMedia({ colorScheme: 'light' });
  await expect.poll(ground).toBe(groundOf('light'));
});
