/**
 * Clicks that follow each other quickly. The second half of a double click must not press something new, but quick
 * people must be able to continue at once.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { ScreenId } from '#/app/navigation/screens';
import { accounts } from '../sandbox/fixtures/accounts';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { wallets } from './support/wallet';

/**
 * Sends mouse clicks with chosen times to the app and compares what its screens show before and
 * after. `takeMouse` stamps the times, `centreOf` finds the place, and `look` takes the picture
 * once the screens are at rest. Because the times are invented, a pause of 100 seconds costs
 * nothing and a slow machine can't stretch a double click. Places are usually measured before the
 * first click, so later clicks hit whatever has appeared there since.
 */
const app = serveInside();
const open = wallets(app, openBrowser());

const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const button = (page: Page, name: RegExp) => page.getByRole('button', { name }).filter({ visible: true });

async function openScreens(...ids: ScreenId[]): Promise<Page> {
  const page = await open();
  await addAccount(page, accounts.alice);
  await page.evaluate(async (ids) => {
    // Awaited one by one, so the last ID ends on top and the others lie beneath it in order.
    for (const id of ids) await window.inside.Navigator.push(id);
  }, ids);
  return page;
}

/**
 * Returns a function that clicks. `time` is the moment of the click in milliseconds, as the page sees it, even if the
 * machine is slow.
 */
async function takeMouse(page: Page) {
  // The protocol counts seconds since the epoch. With a `time` of 400, the click is stamped 0.4
  // seconds after this moment.
  const start = Date.now() / 1000;
  const mouse = await page.context().newCDPSession(page);
  return async (place: { x: number; y: number }, time: number) => {
    for (const type of ['mousePressed', 'mouseReleased'] as const) {
      const timestamp = start + time / 1000;
      // `clickCount` stays 1 even for quick repetitions, so the browser doesn't announce a double
      // click and the app has to judge by time and place.
      await mouse.send('Input.dispatchMouseEvent', { type, ...place, button: 'left', clickCount: 1, timestamp });
    }
  };
}

async function centreOf(element: Locator) {
  // Comes before measuring, because the box is relative to the visible part of the page and
  // scrolling would move it.
  await element.scrollIntoViewIfNeeded();
  const { x = 0, y = 0, width = 0, height = 0 } = (await element.boundingBox()) ?? {};
  return { x: x + width / 2, y: y + height / 2 };
}

/** Returns the texts and checkboxes of the screen, after the app has had time to react and no screen is moving. */
const look = (page: Page) =>
  page.evaluate(async () => {
    const screens = () => [...document.querySelectorAll('main:not([inert])')];
    // Waits five frames at least, and longer while two screens are active at once, as during a
    // transition.
    for (let frame = 0; frame < 5 || screens().length > 1; frame++) await new Promise(requestAnimationFrame);
    // Whether a box is checked isn't part of the text, so a changed switch would otherwise go
    // unnoticed.
    const choices = [...document.querySelectorAll<HTMLInputElement>('[type="checkbox"]')].map(({ checked }) => checked);
    return [...screens().map(({ textContent }) => textContent), ...choices];
  });

test.each<[what: string, screens: ScreenId[], pressed: (page: Page) => Locator, arrived: (page: Page) => Locator]>([
  ['a screen', ['app.Settings.General'], (page) => button(page, /^Language/), (page) => page.getByText('Deutsch')],
  ['a step', ['app.Account.Import'], (page) => button(page, /^Next/), (page) => page.getByText('Secret Numbers')],
  [
    'the screen before',
    ['app.Settings.General', 'app.Settings.Advanced'],
    (page) => button(page, /^Back/),
    (page) => shown(page, 'general-settings-view'),
  ],
  [
    'a change',
    ['app.Settings.General'],
    (page) => page.getByRole('switch', { name: 'Hide spam' }),
    (page) => page.getByRole('switch', { name: 'Hide spam', checked: false }),
  ],
])('the second half of a double click that leads to %s does nothing', async (_, screens, pressed, arrived) => {
  const page = await openScreens(...screens);
  const click = await takeMouse(page);
  const place = await centreOf(pressed(page));
  await click(place, 0);
  await arrived(page).waitFor();
  const before = await look(page);
  // Some people click three times.
  for (const time of [400, 800]) await click(place, time);
  expect(await look(page)).toEqual(before);
  // A click much later counts again.
  await click(place, 100_000);
  await expect.poll(() => look(page)).not.toEqual(before);
});

test('people who press a button again and again without a pause get on, but not with a triple click', async () => {
  const page = await openScreens('app.Settings.General', 'app.Settings.Advanced', 'app.Settings.Security');
  // Screens beneath have a Back button too. The last one belongs to the screen on top.
  const place = await centreOf(button(page, /^Back/).last());
  const click = await takeMouse(page);
  const seen: unknown[] = [];
  for (const time of [0, 250, 500, 750, 1000]) {
    // Far in the future, so that the time which the screens really take doesn't matter.
    await click(place, 100_000 + time);
    seen.push(await look(page));
  }
  // The clicks at 250 and 500 must change nothing after the one at 0. The picture after 750 is
  // skipped, as either result is accepted, but by 1000 the app must have moved on.
  const [first, second, third, , fifth] = seen;
  expect([second, third]).toEqual([first, first]);
  expect(fifth).not.toEqual(first);
});

test("a second click in the moment in which a screen appears doesn't press anything on it", async () => {
  const page = await openScreens('app.Settings.General');
  const place = await centreOf(button(page, /^Language/));
  await page.evaluate(() => window.inside.Navigator.push('app.global.Placeholder'));
  const start = Date.now();
  const click = await takeMouse(page);
  // Lies a second before the start, so the next click is no quick repetition of this one. It must
  // be ignored because its screen has just appeared.
  await click(place, -1000);
  // Real time is measured here, just before the screen comes back, so that the stamp of the second
  // click matches that moment.
  const moment = Date.now() - start;
  await page.evaluate(() => window.inside.Navigator.pop());
  const before = await look(page);
  await click(place, moment);
  expect(await look(page)).toEqual(before);
  await click(place, 100_000);
  await page.getByText('Deutsch').waitFor();
});

test('quick clicks on neighbouring keys all count, and so does a click right after one that missed', async () => {
  const page = await openScreens('app.Settings.Security.ChangePasscode');
  const click = await takeMouse(page);
  const two = await centreOf(shown(page, '2-key'));
  const five = await centreOf(shown(page, '5-key'));
  // Clicks just above and just below the gap between the two keys.
  const gap = (two.y + five.y) / 2;
  // Presses 2, 5, 5, 2 at 0, 100, 200 and 300 ms. With centres at 300 and 380, the gap is at 340
  // and the clicks at 332 and 348: so close together that distance alone can't tell the keys
  // apart.
  for (const [index, side] of [-8, 8, 8, -8].entries()) await click({ x: two.x, y: gap + side }, 100 * index);
  await page.locator('[role="meter"][aria-valuenow="4"]').waitFor();

  await page.evaluate(() => window.inside.Navigator.push('app.Settings.General'));
  const language = button(page, /^Language/);
  const row = (await language.boundingBox()) ?? { x: 0, y: 0, height: 0 };
  // Four pixels left of the row, so it hits nothing there. The next click is 8 pixels and 200 ms
  // away, like half of a double click, but must count.
  await click({ x: row.x - 4, y: row.y + row.height / 2 }, 2000);
  await click({ x: row.x + 4, y: row.y + row.height / 2 }, 2200);
  await page.getByText('Deutsch').waitFor();
});

test('quick people can press what has just appeared, press the same thing several times, and select a word', async () => {
  const page = await openScreens('app.Settings.General');
  const click = await takeMouse(page);
  await click(await centreOf(button(page, /^Language/)), 0);
  await page.getByText('Deutsch').waitFor();
  await click(await centreOf(page.getByText('Deutsch')), 100);
  await page.getByText('Sprache').waitFor();

  await page.evaluate(() => {
    const { CoreRepository, Navigator } = window.inside;
    CoreRepository.saveSettings({ developerMode: true });
    return Navigator.push('app.Settings.Advanced');
  });
  const version = await centreOf(shown(page, 'version'));
  // Three clicks on the same spot within 200 ms must all count here, since none of the first two
  // brings up anything new.
  for (const time of [100_000, 100_100, 100_200]) await click(version, time);
  await shown(page, 'developer-settings-view').waitFor();

  await page.evaluate(() => window.inside.Navigator.push('app.Settings.AddressBook.Add'));
  const name = shown(page, 'name-input');
  await name.fill('Friend');
  // A real double click this time, with the count that makes the browser select a word. The
  // position lies within the text.
  await name.dblclick({ position: { x: 30, y: 20 } });
  expect(await page.evaluate(() => String(getSelection()))).toBe('Friend');
});
