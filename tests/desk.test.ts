/**
 * The phone that a wide window draws, with the mouse and the keyboard of whoever sits before it.
 */
import type { Frame, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { accounts } from '../sandbox/fixtures/accounts';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { lockApp } from './support/from-outside';
import { serveInside } from './support/inside';
import { passcode } from './support/new-user';

const app = serveInside();
const { open } = openBrowser();

async function openDesk(password?: string) {
  const laptop = { viewport: { width: 1440, height: 780 }, hasTouch: false };
  const desk = await open(app.url, { ...laptop, permissions: ['notifications'] });
  const screen = await desk.waitForSelector('iframe');
  const phone = (await screen.contentFrame()) as Frame;
  await phone.getByTestId('start-button').waitFor();
  await phone.evaluate(async (code) => {
    const { CoreRepository, Navigator } = window.inside;
    await CoreRepository.setPasscode(code);
    CoreRepository.saveSettings({ biometricMethod: 'None' });
    await Navigator.push('app.Setup.Finish');
  }, passcode);
  await phone.getByRole('button', { name: 'Confirm' }).click();
  await phone.getByTestId('tab-Home').waitFor();
  await addAccount(phone, accounts.alice, password ? { encryptionLevel: 'Passphrase' } : {}, password);

  const shown = (id: string) => phone.getByTestId(id).filter({ visible: true });
  /** What has the focus on the phone, by its test id or its text. */
  const focused = () =>
    phone.evaluate(() => {
      const { activeElement } = document;
      return activeElement?.getAttribute('data-testid') ?? activeElement?.textContent;
    });
  return {
    desk,
    phone,
    shown,
    press: (name: string) => phone.getByRole('button', { name, exact: true }).filter({ visible: true }).click(),
    focused,
    tabTo: (id: string) =>
      expect
        .poll(async () => {
          await desk.keyboard.press('Tab');
          return focused();
        })
        .toBe(id),
  };
}

const isToBeSeen = () =>
  document.querySelector('[data-testid=lock-overlay]')?.checkVisibility({ opacityProperty: true });

/** Nobody types into a lock that isn't to be seen yet. */
async function lock(phone: Frame): Promise<void> {
  await lockApp(phone);
  await phone.waitForFunction(isToBeSeen);
}

async function unlock(desk: Page, phone: Frame): Promise<void> {
  // A key that goes to a page which has just been covered is never answered.
  for (const digit of passcode) void desk.keyboard.press(digit).catch(() => undefined);
  await phone.getByTestId('lock-overlay').waitFor({ state: 'detached' });
}

test('a passcode goes to the phone, whatever was pressed beside it or took the focus before', async () => {
  const { desk, phone, shown, press } = await openDesk();
  const link = desk.getByLabel('Open a link on the phone');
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
    expect(await link.inputValue()).toBe('');
  }

  await lock(phone);
  await link.fill('no link');
  await desk.getByRole('button', { name: 'Open' }).dblclick();
  await unlock(desk, phone);
  expect(await link.inputValue()).toBe('');
  // Whoever presses it anew has forgotten the link.
  await desk.getByRole('button', { name: 'Open' }).click();
  await link.and(desk.locator(':focus')).waitFor();

  // Whoever was there when he left the window finds the phone's lock when he comes back.
  await lock(phone);
  await desk.getByRole('button', { name: 'Back' }).focus();
  await desk.evaluate(() => dispatchEvent(new Event('focus')));
  await unlock(desk, phone);

  await shown('tab-Kiplets').click();
  await press('Search');
  await phone.getByPlaceholder('Search').fill('workbench');
  const list = shown('kiplets-list');
  await list.getByRole('button', { name: /^About/ }).waitFor();
  await list.locator('[data-testid^="kiplet-"]').click();
  await shown('kiplet-page').waitFor();
  await shown('kiplet-loading-view').waitFor({ state: 'detached' });
  await desk
    .frames()
    .at(-1)
    ?.evaluate(() => {
      const field = document.body.appendChild(document.createElement('input'));
      const steal = () => {
        window.focus();
        field.focus();
      };
      setInterval(steal, 10);
      steal();
    });
  await lock(phone);
  // Keys may go to the page beneath until the browser's window has heard of the lock: nobody types that soon.
  const heard = await phone.evaluateHandle(() => {
    const keys = { count: 0 };
    addEventListener('keydown', () => {
      keys.count += 1;
    });
    return keys;
  });
  const pressShift = () => {
    void desk.keyboard.press('Shift').catch(() => undefined);
    return heard.evaluate(({ count }) => count);
  };
  await expect.poll(pressShift).toBeGreaterThan(10);
  await unlock(desk, phone);
});

test('the focus goes on with its user: to the next step, and back to what was cancelled', async () => {
  const { desk, phone, shown, press, focused, tabTo } = await openDesk();
  await shown('send-button').click();
  await shown('amount-input').click();
  // Whoever comes back to a field goes on there.
  await desk.keyboard.type('1');
  await lock(phone);
  await unlock(desk, phone);
  await expect.poll(focused).toBe('amount-input');
  await desk.keyboard.type('2.5');
  expect(await shown('amount-input').inputValue()).toBe('12.5');
  await desk.keyboard.press('Control+A');
  await desk.keyboard.type('5000000');
  // The press that leads to the question doesn't answer it, however long it lasts.
  await desk.keyboard.down('Enter');
  const question = phone.getByText('The maximum amount you can send');
  await question.waitFor();
  await expect.poll(() => phone.evaluate(() => document.activeElement?.tagName)).toBe('BUTTON');
  await desk.keyboard.down('Enter');
  await desk.keyboard.up('Enter');
  expect(await question.isVisible()).toBe(true);
  await desk.keyboard.press('Escape');
  await expect.poll(focused).toBe('amount-input');
  await desk.keyboard.press('Control+A');
  await desk.keyboard.type('5\n');
  await expect.poll(focused).toBe('Recipient');
  await shown('destination-input').click();
  await desk.keyboard.type(accounts.bob.address);
  await phone.locator('[data-testid^="recipient-"][aria-current="true"]').waitFor();
  // The first one ends typing, as a phone's key first puts its keyboard away.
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
  expect(await send.innerText()).toBe('Send');
  await phone.getByText('Summary').click();
  await phone.getByText('Slide to send').waitFor();

  // What the phone's back key leads to is read, and used, on the phone.
  await desk.getByRole('button', { name: 'Back' }).press('Enter');
  await expect.poll(() => desk.evaluate(() => document.activeElement?.tagName)).toBe('IFRAME');
});

test('by keys alone, the button below a page is reached, however fast they come', async () => {
  const desk = await open(app.url, { viewport: { width: 1440, height: 780 }, hasTouch: false });
  const phone = desk.frameLocator('iframe');
  await phone.getByTestId('start-button').waitFor();
  await phone.locator('body').evaluate(() => window.inside.Navigator.push('app.Setup.Finish'));
  const terms = phone.frameLocator('iframe');
  await terms.getByRole('heading').first().waitFor();
  const confirm = phone.getByRole('button', { name: 'Confirm', disabled: false });
  await confirm.waitFor();
  await desk.keyboard.press('Tab');
  // Before the browser has got there, the next key would still go to the phone.
  await terms.locator(':focus').waitFor({ state: 'attached' });
  await desk.keyboard.press('Tab');
  await confirm.and(phone.locator(':focus')).waitFor();
});

test('a digit too many of the passcode is no part of the amount beneath the lock, and typing goes on there', async () => {
  const { desk, phone, shown, focused } = await openDesk();
  await shown('send-button').click();
  const amount = shown('amount-input');
  await amount.click();
  await desk.keyboard.type('5');
  await lock(phone);
  // All digits come in quick succession, also on a busy machine.
  await phone.evaluate(() => {
    const now = performance.now();
    performance.now = () => now;
  });
  await unlock(desk, phone);
  await phone.locator('input:focus').waitFor({ state: 'attached' });
  await desk.keyboard.type('4');
  expect(await amount.inputValue()).toBe('5');
  await phone.evaluate(() => Reflect.deleteProperty(performance, 'now'));
  await expect.poll(focused).toBe('amount-input');
  await desk.keyboard.type('0');
  expect(await amount.inputValue()).toBe('50');
});

test('whoever types while an alert comes up does not answer it, and goes on after it', async () => {
  const { desk, phone, shown, focused, press } = await openDesk();
  await phone.evaluate(() => void window.inside.Navigator.push('app.Settings.AddressBook.Add'));
  const name = shown('name-input');
  await name.click();
  await desk.keyboard.type('Anna');
  const isDropped = (key: string) =>
    phone.evaluate((key) => {
      const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
      // In quick succession, also on a busy machine.
      Object.defineProperty(event, 'timeStamp', { value: 1 });
      return !document.activeElement?.dispatchEvent(event);
    }, key);
  expect(await isDropped('a')).toBe(false);
  await phone.evaluate((detail) => {
    window.dispatchEvent(new CustomEvent('kelvo:open-link', { detail }));
  }, accounts.bob.address);
  await expect.poll(focused).toBe('Cancel');
  expect(await isDropped(' ')).toBe(true);
  await press('Cancel');
  await expect.poll(focused).toBe('name-input');
  await desk.keyboard.type(' M');
  expect(await name.inputValue()).toBe('Anna M');
});

test('a new field has the focus from its first key on, and what was typed before it is there is no part of its text', async () => {
  const { desk, phone, shown, focused, tabTo } = await openDesk();
  await phone.evaluate(() => {
    const account = window.inside.CoreRepository.getDefaultAccount();
    if (account) void window.inside.Navigator.push('app.Account.Settings', { account });
  });
  await phone.getByRole('button', { name: /^Account label/ }).waitFor();
  await phone.evaluate(() => {
    // Letters with an accent, and those of many scripts, are put together where they have begun.
    const leave = ({ target }: Event) => target instanceof HTMLInputElement && target.setAttribute('data-left', '');
    document.addEventListener('focusout', leave);
  });
  await phone.getByRole('button', { name: /^Account label/ }).press('Enter');
  const label = phone.getByRole('dialog').locator('input:focus');
  await label.waitFor();
  await desk.keyboard.type('Purse');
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
  const isDropped = await phone.evaluate(() => {
    const type = (key: string) => {
      const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
      // In quick succession, also on a busy machine.
      Object.defineProperty(event, 'timeStamp', { value: 1 });
      return !document.activeElement?.dispatchEvent(event);
    };
    const button = document.activeElement as HTMLElement;
    button.click();
    button.blur();
    type('1');
    type(' ');
    return new Promise((resolve) => {
      document.addEventListener('focusin', ({ target }) => {
        if (target instanceof HTMLInputElement) resolve(type('2'));
      });
    });
  });
  expect(isDropped).toBe(true);
  await shown('destination-tag-input').click();
  await desk.keyboard.type('1234\n');
  await expect.poll(focused).toBe('Summary');
});

test('the return key ends forms and alerts, and a wrong password is followed by the next one', async () => {
  const { desk, phone, shown, press, focused, tabTo } = await openDesk('correct horse');
  await phone.evaluate(() => void window.inside.Navigator.push('app.Settings.AddressBook.Add'));
  await shown('name-input').click();
  await desk.keyboard.type('My exchange');
  await shown('address-input').click();
  await desk.keyboard.type(`${accounts.exchange.address}\n`);
  await shown('name-input').waitFor({ state: 'detached' });

  await phone.evaluate(() =>
    window.inside.Navigator.showAlertModal({ type: 'info', text: 'Read this', buttons: [{ text: 'Ok' }] }),
  );
  const alert = phone.getByRole('dialog');
  await alert.waitFor();
  await desk.keyboard.press('Enter');
  await alert.waitFor({ state: 'detached' });

  await shown('send-button').click();
  await shown('amount-input').click();
  await desk.keyboard.type('5\n');
  await shown('destination-input').click();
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
  for (const [password, result] of [
    ['wrong', phone.getByText('Try again')],
    ['correct horse', shown('submitting-view').or(shown('outcome-succeeded'))],
  ] as const) {
    await expect.poll(focused).toBe('passphrase-input');
    await desk.keyboard.type(`${password}\n`);
    await result.waitFor();
    if (password !== 'wrong') continue;
    // An alert is heard before it takes an answer.
    await expect.poll(focused).toBe('Try again');
    await desk.keyboard.press('Enter');
  }
});

test('the keys that scroll a page move the list in front, and in a row of tabs they lead on', async () => {
  const { desk, phone, shown } = await openDesk();
  await shown('tab-Events').click();
  const list = shown('events-list');
  await list.locator('[data-testid^="event-"]').nth(8).waitFor();
  const tab = (name: string) => phone.getByRole('tab', { name, exact: true });
  const way = () => list.evaluate(({ scrollTop }) => scrollTop);
  for (const key of ['PageDown', 'ArrowDown']) {
    await tab('Planned').focus();
    const before = await way();
    await expect.poll(() => desk.keyboard.press(key).then(way)).toBeGreaterThan(before);
  }

  await tab('Planned').focus();
  await desk.keyboard.press('ArrowRight');
  await desk.keyboard.press('Enter');
  await expect.poll(() => tab('Requests').getAttribute('aria-selected')).toBe('true');
});
