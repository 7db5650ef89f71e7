/**
 * The phone that a wide window draws, used with a mouse and a keyboard. All keys must get to the right place.
 */
import type { Frame, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { accounts } from '../sandbox/fixtures/accounts';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { lockApp } from './support/from-outside';
import { serveInside } from './support/inside';
import { forgetPress } from './support/look-first';
import { passcode } from './support/new-user';

/**
 * The phone is an iframe in the desk's page. Keys are sent to the desk, and the browser passes
 * them to whatever has the focus, so these tests are mostly about where the focus is. `openDesk`
 * brings the phone past its setup and returns helpers that look into the frame, while `lock` and
 * `unlock` surround the steps in which the focus must move away and come back. `window.inside`
 * lets a test reach pages of the app directly instead of tapping its way there.
 */
const app = serveInside();
const { open } = openBrowser();

/**
 * Returns a phone that is set up, with one account. With a password, that account is encrypted
 * with it as a passphrase; without one, the account keeps the defaults of `addAccount`.
 */
async function openDesk(password?: string) {
  const laptop = { viewport: { width: 1440, height: 780 }, hasTouch: false };
  const desk = await open(app.url, { ...laptop, permissions: ['notifications'] });
  const screen = await desk.waitForSelector('iframe');
  // `contentFrame` may return null for other elements, but the selector matches only an iframe, so
  // the cast holds.
  const phone = (await screen.contentFrame()) as Frame;
  await phone.getByTestId('start-button').waitFor();
  await phone.evaluate(async (code) => {
    const { CoreRepository, Navigator } = window.inside;
    // Skips the earlier pages of the setup by storing their results directly. The passcode has to
    // be there before the last page is confirmed, and it is the same one that `unlock` types
    // later.
    await CoreRepository.setPasscode(code);
    CoreRepository.saveSettings({ biometricMethod: 'None' });
    await Navigator.push('app.Setup.Finish');
  }, passcode);
  await phone.getByRole('button', { name: 'Confirm' }).click();
  await phone.getByTestId('tab-Home').waitFor();
  await addAccount(phone, accounts.alice, password ? { encryptionLevel: 'Passphrase' } : {}, password);

  // Pages can stay in the document beneath others, so an id may occur twice. Playwright refuses to
  // act on a locator with several matches, and the filter leaves the visible one.
  const shown = (id: string) => phone.getByTestId(id).filter({ visible: true });
  /** Returns what has the focus on the phone: its test id, or else its text. */
  const focused = () =>
    phone.evaluate(() => {
      const { activeElement } = document;
      // The text is used only if the attribute is missing. A field gives `amount-input`, for
      // example, while a heading without a test id gives `Summary`.
      return activeElement?.getAttribute('data-testid') ?? activeElement?.textContent;
    });
  return {
    desk,
    phone,
    shown,
    // `exact` keeps a name such as `Next` or `Send` from matching longer names that contain it.
    press: (name: string) => phone.getByRole('button', { name, exact: true }).filter({ visible: true }).click(),
    focused,
    // Presses Tab once in each round until the element with this id has the focus, so a test
    // needn't know how many stops lie between. It moves on before it looks, even if the focus is
    // already there.
    tabTo: (id: string) =>
      expect
        .poll(async () => {
          await desk.keyboard.press('Tab');
          return focused();
        })
        .toBe(id),
  };
}

/**
 * Runs inside the phone. Without an overlay the result is undefined, which counts as not yet
 * visible. `opacityProperty` makes an overlay with opacity 0 count as hidden too, so one that is
 * still fully transparent doesn't end the wait.
 */
const isToBeSeen = () =>
  document.querySelector('[data-testid=lock-overlay]')?.checkVisibility({ opacityProperty: true });

/** Locks the app, and waits until the lock is visible. People don't type before that. */
async function lock(phone: Frame): Promise<void> {
  // `lockApp` alone isn't enough for the tests: a digit typed before the overlay can be seen could
  // still go to the page beneath.
  await lockApp(phone);
  await phone.waitForFunction(isToBeSeen);
}

async function unlock(desk: Page, phone: Frame): Promise<void> {
  // Doesn't wait for the keys: if a key goes to a page that has just been covered, the browser never confirms it.
  for (const digit of passcode) void desk.keyboard.press(digit).catch(() => undefined);
  // The overlay disappears only when the digits have reached it, so this wait is the real check in
  // many of the tests below.
  await phone.getByTestId('lock-overlay').waitFor({ state: 'detached' });
}

test("the passcode gets to the phone's lock, wherever the focus was before", async () => {
  const { desk, phone, shown, press } = await openDesk();
  const link = desk.getByLabel('Open a link on the phone');
  // Each function leaves the focus somewhere else after the click on the link field: in the field
  // itself, off it after a click on the page, on a button that was clicked, on a button that was
  // only focused, and wherever it is after a link that failed.
  for (const leave of [
    () => Promise.resolve(),
    () => desk.mouse.click(60, 60),
    () => desk.getByRole('button', { name: 'Back' }).click(),
    () => desk.getByRole('button', { name: 'Back' }).focus(),
    async () => {
      await desk.keyboard.type('no link');
      await desk.keyboard.press('Enter');
      await phone.getByText('Cannot open link!').waitFor();
    },
  ]) {
    await link.click();
    await leave();
    await lock(phone);
    await unlock(desk, phone);
    // An empty field shows that no digit of the passcode ended up in it. After the last way it
    // also shows that the text of the failed link is gone.
    expect(await link.inputValue()).toBe('');
  }

  await lock(phone);
  await link.fill('no link');
  // Tries to open a link while the phone is locked, twice in quick succession. Neither press may
  // keep the passcode from reaching the lock.
  await desk.getByRole('button', { name: 'Open' }).dblclick();
  await unlock(desk, phone);
  expect(await link.inputValue()).toBe('');
  // Without a link, the button only moves the focus to the field for it.
  await desk.getByRole('button', { name: 'Open' }).click();
  // `and` matches only if the link field itself is the focused element of the desk.
  await link.and(desk.locator(':focus')).waitFor();

  // The user leaves the window while the focus is outside the phone. After the return, the keys must get to the lock.
  await lock(phone);
  await desk.getByRole('button', { name: 'Back' }).focus();
  // A test can't leave the browser's window, so it sends the desk the event that a return would
  // cause. The event goes to the outer page, not to the phone.
  await desk.evaluate(() => dispatchEvent(new Event('focus')));
  await unlock(desk, phone);

  await shown('tab-Kiplets').click();
  await press('Search');
  // Narrows the list to one Kiplet, because the click below needs a single match.
  await phone.getByPlaceholder('Search').fill('workbench');
  const list = shown('kiplets-list');
  await list.getByRole('button', { name: /^About/ }).waitFor();
  await list.locator('[data-testid^="kiplet-"]').click();
  await shown('kiplet-page').waitFor();
  await shown('kiplet-loading-view').waitFor({ state: 'detached' });
  // The Kiplet's page is a frame inside the phone's frame. Once it has loaded, it is the last one
  // in the list of frames.
  await desk
    .frames()
    .at(-1)
    ?.evaluate(() => {
      // Makes the Kiplet take the focus for itself every 10 milliseconds: `window.focus` brings it
      // to this frame, and `field.focus` to the field in it. The timer is never stopped, so the
      // lock has to hold the keys against it until the test ends.
      const field = document.body.appendChild(document.createElement('input'));
      const steal = () => {
        window.focus();
        field.focus();
      };
      setInterval(steal, 10);
      steal();
    });
  await lock(phone);
  // For a moment, keys may still go to the page beneath the lock. People don't type that soon, so the test waits until
  // the phone gets its keys.
  const heard = await phone.evaluateHandle(() => {
    // The handle refers to this living object in the phone, so each later read through it gives
    // the current count.
    const keys = { count: 0 };
    addEventListener('keydown', () => {
      keys.count += 1;
    });
    return keys;
  });
  // Shift types nothing, so it can be pressed any number of times without being taken for a digit
  // of the passcode. The press isn't awaited, because a key that goes to a covered page may never
  // be confirmed.
  const pressShift = () => {
    void desk.keyboard.press('Shift').catch(() => undefined);
    return heard.evaluate(({ count }) => count);
  };
  // The poll presses the key again in each round. More than ten arrivals show that the phone gets
  // its keys steadily, not just once by chance between two grabs of the Kiplet.
  await expect.poll(pressShift).toBeGreaterThan(10);
  await unlock(desk, phone);
});

test('the focus moves to the next step, and returns when a step is cancelled', async () => {
  const { desk, phone, shown, press, focused, tabTo } = await openDesk();
  await shown('send-button').click();
  await shown('amount-input').click();
  // After the lock, the user continues in the same field.
  await desk.keyboard.type('1');
  await lock(phone);
  await unlock(desk, phone);
  await expect.poll(focused).toBe('amount-input');
  await desk.keyboard.type('2.5');
  // The 1 from before the lock and the 2.5 from after it make 12.5. Another value would mean that
  // the text was replaced, or that the cursor had moved to the front.
  expect(await shown('amount-input').inputValue()).toBe('12.5');
  await desk.keyboard.press('Control+A');
  await desk.keyboard.type('5000000');
  // The key press that opens the question must not answer it, even if the key is held down.
  await desk.keyboard.down('Enter');
  const question = phone.getByText('The maximum amount you can send');
  await question.waitFor();
  // The question must have taken the focus before the key repeats. Otherwise the repeated press
  // would go to the amount field and show nothing about the button.
  await expect.poll(() => phone.evaluate(() => document.activeElement?.tagName)).toBe('BUTTON');
  // A second `down` without an `up` between them is sent as a repeat, as a keyboard does while a
  // key is held. Neither it nor the release may press the focused button.
  await desk.keyboard.down('Enter');
  await desk.keyboard.up('Enter');
  expect(await question.isVisible()).toBe(true);
  await desk.keyboard.press('Escape');
  await expect.poll(focused).toBe('amount-input');
  await desk.keyboard.press('Control+A');
  // In typed text, `\n` stands for the Enter key. This amount is accepted, so the next step opens,
  // and its heading gets the focus.
  await desk.keyboard.type('5\n');
  await expect.poll(focused).toBe('Recipient');
  await shown('destination-input').click();
  await desk.keyboard.type(accounts.bob.address);
  // Waits until the typed address has become the chosen recipient, which the next step needs.
  await phone.locator('[data-testid^="recipient-"][aria-current="true"]').waitFor();
  // The first Escape only ends typing, as the back key of a phone first closes its keyboard.
  await desk.keyboard.press('Escape');
  expect(await shown('destination-input').inputValue()).toBe(accounts.bob.address);
  await press('Next');
  await expect.poll(focused).toBe('Summary');
  await shown('fee-picker').waitFor();

  await phone.getByText('Slide to send').waitFor();
  const send = phone.getByRole('button', { name: 'Send', exact: true }).filter({ visible: true });
  await tabTo('slide-to-send');
  await desk.keyboard.press('Enter');
  await shown('passcode-method').waitFor();
  await desk.keyboard.press('Escape');
  await shown('passcode-method').waitFor({ state: 'detached' });
  await expect.poll(focused).toBe('slide-to-send');
  // With the keyboard's focus on it, the control reads "Send", because it is pressed instead of
  // slid. The click on the heading below takes the focus away, and the text for sliding returns.
  expect(await send.innerText()).toBe('Send');
  await phone.getByText('Summary').click();
  await phone.getByText('Slide to send').waitFor();

  // After the phone's back key, the focus moves to the phone, because people continue there.
  await desk.getByRole('button', { name: 'Back' }).press('Enter');
  // While the focus is anywhere inside the phone, the desk's own document reports the iframe as
  // its active element.
  await expect.poll(() => desk.evaluate(() => document.activeElement?.tagName)).toBe('IFRAME');
});

test('a short message appears where people see it if the phone is larger than the window', async () => {
  const { desk, phone } = await openDesk();
  await desk.setViewportSize({ width: 1440, height: 500 });
  // Scrolls down to the end, so that the top of the phone lies above the visible part of the
  // window.
  await desk.locator('main').evaluate((page) => page.scrollTo(0, page.scrollHeight));
  // The message disappears after two seconds, so the page itself looks where it is.
  const place = await phone.evaluateHandle(() => {
    // NaN is not greater than or equal to anything, so the poll below goes on until the message
    // has really been measured.
    const place = { y: Number.NaN };
    new MutationObserver((_, observer) => {
      const message = document.querySelector<HTMLElement>('[role="status"] > :last-child');
      if (!message?.textContent?.startsWith('Press back')) return;
      // Adds the place in the phone to the place of the phone in the window. With the frame's top
      // at -280, a message at 300 lies at 20 and can be seen, while one at 100 would lie at -180,
      // above the edge.
      place.y = message.offsetTop + (window.frameElement?.getBoundingClientRect().top ?? 0);
      observer.disconnect();
    }).observe(document, { subtree: true, childList: true });
    return place;
  });
  // The observer is already running at this point, so it sees the message from the moment it is
  // added.
  await desk.keyboard.press('Escape');
  await expect.poll(() => place.evaluate(({ y }) => y)).toBeGreaterThanOrEqual(0);
});

test('the Tab key gets through an embedded page to the button below it', async () => {
  // This test stays in the setup, so it opens the page itself instead of using `openDesk`, which
  // would confirm the very page that is needed here.
  const desk = await open(app.url, { viewport: { width: 1440, height: 780 }, hasTouch: false });
  const phone = desk.frameLocator('iframe');
  await phone.getByTestId('start-button').waitFor();
  // Evaluating on the phone's `body` runs the function in the frame, where `window` is the phone's
  // and not the desk's.
  await phone.locator('body').evaluate(() => window.inside.Navigator.push('app.Setup.Finish'));
  const terms = phone.frameLocator('iframe');
  await terms.getByRole('heading').first().waitFor();
  // A disabled button is skipped by the Tab key, so the test has to wait until this one can be
  // pressed.
  const confirm = phone.getByRole('button', { name: 'Confirm', disabled: false });
  await confirm.waitFor();
  await desk.keyboard.press('Tab');
  // Waits until the focus is in the embedded page. Before that, the next key would still go to the phone.
  await terms.locator(':focus').waitFor({ state: 'attached' });
  // The first Tab went into the embedded page, and this one has to leave it again, landing on the
  // button rather than getting stuck.
  await desk.keyboard.press('Tab');
  await confirm.and(phone.locator(':focus')).waitFor();
});

test("an extra digit after the passcode doesn't get into the amount beneath the lock, and later digits do", async () => {
  const { desk, phone, shown, focused } = await openDesk();
  await shown('send-button').click();
  const amount = shown('amount-input');
  await amount.click();
  await desk.keyboard.type('5');
  await lock(phone);
  // Stops the page's clock, so that all digits seem to follow quickly, even on a busy machine.
  await phone.evaluate(() => {
    const now = performance.now();
    // This puts a property on the `performance` object itself, which hides the inherited method.
    // Deleting it later brings the real clock back.
    performance.now = () => now;
  });
  await unlock(desk, phone);
  // After the unlock an input has the focus, though it needn't be visible, so the wait asks only
  // that it is attached. It takes the extra digit.
  await phone.locator('input:focus').waitFor({ state: 'attached' });
  await desk.keyboard.type('4');
  expect(await amount.inputValue()).toBe('5');
  await phone.evaluate(() => Reflect.deleteProperty(performance, 'now'));
  // With the clock running again, the pause after the last digit can end. Only then does the
  // amount field get the focus back, and a typed 0 turns 5 into 50.
  await expect.poll(focused).toBe('amount-input');
  await desk.keyboard.type('0');
  expect(await amount.inputValue()).toBe('50');
});

test("keys that are typed while an alert opens don't answer it, and typing continues after it", async () => {
  const { desk, phone, shown, focused, press } = await openDesk();
  await phone.evaluate(() => void window.inside.Navigator.push('app.Settings.AddressBook.Add'));
  const name = shown('name-input');
  await name.click();
  await desk.keyboard.type('Anna');
  // `dispatchEvent` returns false if a listener has prevented the default, so true means that the
  // app has dropped the key. An event made by a script types no text, so these checks leave the
  // field's value alone.
  const isDropped = (key: string) =>
    phone.evaluate((key) => {
      const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
      // All keys get the same time, so that they seem to follow quickly, even on a busy machine.
      Object.defineProperty(event, 'timeStamp', { value: 1 });
      return !document.activeElement?.dispatchEvent(event);
    }, key);
  // This key isn't dropped, but it marks the start of quick typing. The space below carries the
  // same time and therefore counts as its continuation.
  expect(await isDropped('a')).toBe(false);
  await phone.evaluate((detail) => {
    // Sends the app an address as an opened link, which brings up the alert while the user is
    // typing.
    window.dispatchEvent(new CustomEvent('kelvo:open-link', { detail }));
  }, accounts.bob.address);
  await expect.poll(focused).toBe('Cancel');
  // A space would press the focused Cancel button, so it must be dropped here.
  expect(await isDropped(' ')).toBe(true);
  await press('Cancel');
  await expect.poll(focused).toBe('name-input');
  await desk.keyboard.type(' M');
  // The name continues where it stopped, so both the text and the position of the cursor have
  // survived the alert.
  expect(await name.inputValue()).toBe('Anna M');
});

test('a new field gets all keys from the first one on, and none that were typed before it appeared', async () => {
  const { desk, phone, shown, focused, tabTo } = await openDesk();
  await phone.evaluate(() => {
    const account = window.inside.CoreRepository.getDefaultAccount();
    if (account) void window.inside.Navigator.push('app.Account.Settings', { account });
  });
  await phone.getByRole('button', { name: /^Account label/ }).waitFor();
  await phone.evaluate(() => {
    // Marks a field that loses the focus. An accented letter can take several keys, and all of them must go to the same
    // field.
    const leave = ({ target }: Event) => target instanceof HTMLInputElement && target.setAttribute('data-left', '');
    // `focusout` bubbles, unlike `blur`, so a single listener on the document also covers fields
    // that are added later.
    document.addEventListener('focusout', leave);
  });
  await phone.getByRole('button', { name: /^Account label/ }).press('Enter');
  const label = phone.getByRole('dialog').locator('input:focus');
  await label.waitFor();
  await desk.keyboard.type('Purse');
  // The exact value shows that the first letter isn't lost. The missing mark below shows that the
  // letters didn't reach the field by way of a second one.
  expect(await label.inputValue()).toBe('Purse');
  expect(await label.getAttribute('data-left')).toBeNull();
  await desk.keyboard.press('Enter');
  await phone.evaluate(() => window.inside.Navigator.popToRoot());

  await shown('send-button').click();
  await shown('amount-input').click();
  await desk.keyboard.type('5\n');
  await shown('destination-input').click();
  await desk.keyboard.type('Demo Exch');
  await phone.locator('[data-testid^="recipient-"][aria-current="true"]').waitFor();
  await tabTo('next-button');
  // Everything up to the promise runs without a pause, so the keys surely fall into the gap
  // between two steps. The click starts the next step, `blur` leaves no field focused, and `1` and
  // the space are typed into nothing.
  const isDropped = await phone.evaluate(() => {
    const type = (key: string) => {
      const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
      // All keys get the same time, so that they seem to follow quickly, even on a busy machine.
      Object.defineProperty(event, 'timeStamp', { value: 1 });
      return !document.activeElement?.dispatchEvent(event);
    };
    const button = document.activeElement as HTMLElement;
    button.click();
    button.blur();
    type('1');
    type(' ');
    return new Promise((resolve) => {
      // Waits for the moment when the new step focuses an input, and types `2` right then. It has
      // the same time as the keys before it, so it still belongs to them and must be dropped too.
      document.addEventListener('focusin', ({ target }) => {
        if (target instanceof HTMLInputElement) resolve(type('2'));
      });
    });
  });
  expect(isDropped).toBe(true);
  await shown('destination-tag-input').click();
  // Digits that are typed later, with real times, do arrive: the tag is accepted and the summary
  // opens.
  await desk.keyboard.type('1234\n');
  await expect.poll(focused).toBe('Summary');
});

test('the return key submits forms and closes alerts, and after a wrong password the next one can be typed', async () => {
  const { desk, phone, shown, press, focused, tabTo } = await openDesk('correct horse');
  await phone.evaluate(() => void window.inside.Navigator.push('app.Settings.AddressBook.Add'));
  await shown('name-input').click();
  await desk.keyboard.type('My exchange');
  await shown('address-input').click();
  // Enter in the last field submits the form, and the wait below sees the form disappear.
  await desk.keyboard.type(`${accounts.exchange.address}\n`);
  await shown('name-input').waitFor({ state: 'detached' });

  await phone.evaluate(() =>
    window.inside.Navigator.showAlertModal({ type: 'info', text: 'Read this', buttons: [{ text: 'Ok' }] }),
  );
  const alert = phone.getByRole('dialog');
  await alert.waitFor();
  await phone.evaluate(forgetPress);
  await desk.keyboard.press('Enter');
  await alert.waitFor({ state: 'detached' });

  await shown('send-button').click();
  await shown('amount-input').click();
  await desk.keyboard.type('5\n');
  await shown('destination-input').click();
  // Finds the recipient by the name that was saved in the address book above, although the case
  // differs and the name isn't complete.
  await desk.keyboard.type('my exch');
  await phone.locator('[data-testid^="recipient-"][aria-current="true"]').waitFor();
  await press('Next');
  await shown('destination-tag-input').click();
  await desk.keyboard.type('1234\n');
  await expect.poll(focused).toBe('Summary');

  await shown('fee-picker').waitFor();
  await tabTo('slide-to-send');
  await desk.keyboard.press('Enter');
  await press('Looks good');
  // The wrong password comes first. The second round then starts from the state that the failure
  // leaves behind, which is what this test is about.
  for (const [password, result] of [
    ['wrong', phone.getByRole('button', { name: 'Try again' })],
    ['correct horse', shown('submitting-view').or(shown('outcome-succeeded'))],
  ] as const) {
    // In both rounds the field must have the focus by itself, since nothing clicks on it.
    await expect.poll(focused).toBe('passphrase-input');
    await desk.keyboard.type(`${password}\n`);
    await result.waitFor();
    // Only the wrong password goes on from here: Enter on the focused "Try again" leads back to
    // the field for the second round.
    if (password !== 'wrong') continue;
    await expect.poll(focused).toBe('Try again');
    await phone.evaluate(forgetPress);
    await desk.keyboard.press('Enter');
  }
});

test('Page Down and the arrow keys scroll the list, and in a row of tabs the right arrow moves to the next tab', async () => {
  const { desk, phone, shown } = await openDesk();
  await shown('tab-Events').click();
  const list = shown('events-list');
  // Waits for the ninth event, so that the list is long enough to be scrolled.
  await list.locator('[data-testid^="event-"]').nth(8).waitFor();
  const tab = (name: string) => phone.getByRole('tab', { name, exact: true });
  const way = () => list.evaluate(({ scrollTop }) => scrollTop);
  for (const key of ['PageDown', 'ArrowDown']) {
    // The focus is put on a tab, not in the list, and the keys must scroll the list all the same.
    // It is set again for each key, so that both start from the same place.
    await tab('Planned').focus();
    const before = await way();
    // Presses the key in each round and then reads the position, because scrolling may take a
    // moment to begin.
    await expect.poll(() => desk.keyboard.press(key).then(way)).toBeGreaterThan(before);
  }

  await tab('Planned').focus();
  // The arrow takes the focus to the neighbouring tab, and Enter then acts on whatever has it.
  await desk.keyboard.press('ArrowRight');
  await desk.keyboard.press('Enter');
  await expect.poll(() => tab('Requests').getAttribute('aria-selected')).toBe('true');
});
