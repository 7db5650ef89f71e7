/**
 * A new user at a laptop, who clicks everything where it is, and types key by key. If a script filled the fields,
 * faults with the mouse or the keyboard would stay hidden.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { accounts } from '../sandbox/fixtures/accounts';
import { serveApp } from './support/app';
import { openBrowser } from './support/browser';
import { passcode, passcodeSteps } from './support/new-user';

const app = serveApp();
const { open } = openBrowser();

/**
 * Without touch, the app gets real mouse events. The phone is drawn in a frame of this page.
 */
const laptop = { viewport: { width: 1440, height: 780 }, hasTouch: false };
const { alice, bob, shop } = accounts;

/** What a hand can do on the phone that the page draws. */
function handsOn(desk: Page) {
  const phone = desk.frameLocator('iframe');
  // Playwright refuses to click if a locator matches several elements. Leaving out hidden ones
  // keeps an ID usable when another screen still holds the same one.
  const shown = (id: string) => phone.getByTestId(id).filter({ visible: true });
  return {
    phone,
    shown,
    press: (name: string) => phone.getByRole('button', { name, exact: true }).filter({ visible: true }).click(),
    async type(id: string, text: string): Promise<void> {
      // Keys go to whatever has the focus, so the click has to come first.
      await shown(id).click();
      await desk.keyboard.type(text);
    },
    async slide(id: string): Promise<void> {
      await shown('fee-picker').waitFor();
      const thumb = shown(id);
      await thumb.hover();
      // The box is measured from the corner of the whole page and not of the frame, so it fits the
      // mouse of the desk.
      const { x, y } = (await thumb.boundingBox()) ?? { x: 0, y: 0 };
      await desk.mouse.down();
      // Eight small moves instead of one jump, as a hand would do it. The pointer ends 330 pixels
      // to the right of the thumb's left edge and 20 below its top.
      await desk.mouse.move(x + 330, y + 20, { steps: 8 });
      await desk.mouse.up();
    },
    async sign(): Promise<void> {
      await shown('passcode-method').waitFor();
      await desk.keyboard.type(passcode);
      // The ledger may only be closed once the payment is on its way. If the outcome is already
      // there, the view for submitting may be gone, so either will do.
      await shown('submitting-view').or(shown('outcome-succeeded')).waitFor();
      // A ledger that closes by itself would take longer than a test should wait.
      app.ledger.node.closeLedger();
      await shown('outcome-succeeded').waitFor();
      await shown('outcome-button').click();
    },
  };
}

/**
 * Reads from the ledger, not from the screen, what Alice's latest payment to this address was
 * worth. The result is in drops, so 5 XRP are '5000000', and it is undefined if there is no such
 * payment.
 */
const received = ({ address }: { address: string }) =>
  [...app.ledger.node.ledger().transactions.values()]
    .filter(({ tx }) => tx.Account === alice.address && tx.Destination === address)
    .at(-1)?.tx.Amount;

test('imports an account, pays a contact, and buys a coffee in the demo shop', async () => {
  const desk = await open(app.url, { ...laptop, permissions: ['notifications'] });
  const { phone, shown, press, type, slide, sign } = handsOn(desk);

  await shown('start-button').click();
  await shown('go-button').click();
  const [[first], [again]] = passcodeSteps;
  await phone.getByText(first).waitFor();
  // The line break presses Enter after the first passcode. The repeated one below goes without it.
  await desk.keyboard.type(`${passcode}\n`);
  await phone.getByText(again).waitFor();
  await desk.keyboard.type(passcode);
  await press('Save');
  await press('Confirm');

  await shown('add-account-button-import').click();
  await press('Next');
  await phone.getByRole('radio', { name: 'Family seed' }).click();
  await press('Next');
  await type('seed-input', alice.seed);
  await desk.keyboard.press('Enter');
  await press('Confirm');
  await press('Next');
  // People who type fast don't click into the field first.
  await shown('label-input').waitFor();
  await desk.keyboard.type('Purse');
  await desk.keyboard.press('Enter');
  await shown('finish-button').click();
  await shown('account-native-balance').waitFor();
  await phone.getByText('Purse', { exact: true }).filter({ visible: true }).waitFor();

  await shown('tab-Settings').click();
  await phone.getByText('Address book').click();
  await press('Add contact');
  await type('name-input', 'My friend');
  await type('address-input', bob.address);
  await press('Save');
  // The form has to be gone before Back is pressed, so that the click reaches the screen behind
  // it.
  await shown('name-input').waitFor({ state: 'detached' });
  await press('Back');

  await shown('tab-Home').click();
  await shown('send-button').click();
  await type('amount-input', '5');
  await press('Next');
  await type('destination-input', 'my fr');
  // The only search result is selected automatically.
  await shown(`recipient-${bob.address}`).and(phone.locator('[aria-current=true]')).waitFor();
  await press('Next');
  await slide('slide-to-send');
  await sign();
  expect(received(bob)).toBe('5000000');

  // The shop's till is a second page beside the phone. Its link is typed into a field on the desk,
  // outside the frame of the phone.
  const till = await open(app.backend.url, laptop);
  await till.getByText('Coffee').click();
  const link = await till.locator('.link', { hasText: 'https:' }).innerText();
  await desk.getByLabel('Open a link on the phone').click();
  await desk.keyboard.type(link);
  await desk.keyboard.press('Enter');
  await slide('accept-button');
  await sign();
  await till.getByText('Paid. Enjoy your coffee!').waitFor();
  // The coffee costs 1 XRP, which is 1000000 drops.
  expect(received(shop)).toBe('1000000');
});
