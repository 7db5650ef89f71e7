/**
 * Small tasks that people do now and then: ask for money, scan a code, read the help.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { accounts } from '../sandbox/fixtures/accounts';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { openLink } from './support/from-outside';
import { serveInside } from './support/inside';
import { openExchange } from './support/open-exchange';
import { pressUntil } from './support/press-until';
import { awaitToast } from './support/toast';
import { wallets } from './support/wallet';

/**
 * All tests in this file share this one server and browser. Each test calls `open` for a page of
 * its own and adds the accounts that it needs.
 */
const app = serveInside();
const open = wallets(app, openBrowser());
const { alice, bob } = accounts;

/**
 * The tests read and write the real clipboard from inside the page, so both clipboard permissions
 * have to be granted. The test about denied access takes them back later.
 */
const permissions = ['notifications', 'clipboard-read', 'clipboard-write'];
/**
 * Playwright refuses to tap or fill when a locator matches several elements. The filter leaves out
 * hidden ones with the same id. A locator looks for its element only when it is used, so it can be
 * created before its screen opens.
 */
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
/**
 * Without `exact`, a name also matches as a part of a longer one, so "Copy" could find other
 * buttons whose names contain it.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).tap();
const copied = (page: Page) => page.evaluate(() => navigator.clipboard.readText());

test('people can copy their address or a request link, and others can pay with the link', async () => {
  const page = await open({ permissions });
  await addAccount(page, bob);
  await shown(page, 'request-button').tap();
  const sheet = shown(page, 'share-account-overlay');
  await sheet.getByText(bob.address).waitFor();
  await press(page, 'Copy');
  await awaitToast(page, 'Account address copied to the clipboard');
  await expect.poll(() => copied(page)).toBe(bob.address);

  await press(page, 'Create Request Link');
  await shown(page, 'amount-input').fill('2.5');
  await shown(page, 'copy-button').tap();
  await awaitToast(page, 'Request link copied to your clipboard');
  // Until the link is written, the clipboard still holds Bob's address from the first copy. Only
  // after this poll is it certain that the next line reads the link.
  await expect.poll(() => copied(page)).toContain('amount=2.5');
  const link = await copied(page);
  await press(page, 'Back');

  // Bob asks for the money, so somebody else has to pay. Alice becomes the default account before
  // the link opens, and the review must then show Bob's address from the link.
  await addAccount(page, alice);
  await page.evaluate((address) => {
    const { AccountRepository, CoreRepository } = window.inside;
    const account = AccountRepository.findOne({ address });
    if (account) CoreRepository.setDefaultAccount(account);
  }, alice.address);
  await openLink(page, link);
  const review = shown(page, 'review-transaction-modal');
  await review.getByText('2.5 XRP').first().waitFor();
  expect(await review.innerText()).toContain(bob.address);
});

test('the tab in the middle leads to the scanner, which accepts copied links and addresses', async () => {
  const page = await open({ permissions });
  await addAccount(page, alice);
  // The real answer is fetched and then changed, so the entries keep their real form. Of the three
  // featured entries, the one with nothing but an identifier must not appear. The one that lost
  // its title stays as a button without text, hence the expected list of "Split the bill" and an
  // empty string.
  await page.route('**/kiplet/shortlist?*', async (route) => {
    const response = await route.fetch();
    const [named, pictured] = (await response.json()).featured;
    // People would see nothing of the first one.
    const featured = [{ identifier: 'demo.unseen' }, named, { ...pictured, title: undefined }];
    await route.fulfill({ response, json: { apps: [], featured } });
  });
  await shown(page, 'tab-Actions').tap();
  // The pattern leaves out buttons whose name begins with "Scan", because the scan button is in
  // the same overlay and isn't a kiplet.
  const kiplets = shown(page, 'home-actions-overlay').getByRole('button', { name: /^(?!Scan)/ });
  await expect.poll(() => kiplets.allInnerTexts()).toEqual(['Split the bill', '']);
  const scan = () => pressUntil(shown(page, 'scan-button'), shown(page, 'clipboard-button'));
  await scan();
  await page.evaluate(() => navigator.clipboard.writeText('https://kelvo.example/about'));
  await shown(page, 'clipboard-button').tap();
  // The browser only opens a new page because people press this button.
  const opened = page.context().waitForEvent('page');
  // The wait for the new page begins before this press. An event that came before the wait would
  // be lost, and the test would hang.
  await press(page, 'Continue');
  await (await opened).close();

  await shown(page, 'scan-modal').waitFor({ state: 'detached' });
  await shown(page, 'tab-Actions').tap();
  await scan();
  await page.evaluate((address) => navigator.clipboard.writeText(address), bob.address);
  await shown(page, 'clipboard-button').tap();
  await shown(page, 'send-view').waitFor();
  await shown(page, 'amount-input').fill('1');
  await shown(page, 'next-button').tap();
  await shown(page, `recipient-${bob.address}`).waitFor();
});

test('people who have refused the camera can allow it, also on a low screen', async () => {
  const page = await open({ permissions });
  await page.setViewportSize({ width: 320, height: 480 });
  // The reload comes before the camera functions are replaced, since a new document would bring
  // back the real ones.
  await page.reload();
  await shown(page, 'tab-Home').waitFor();
  await page.evaluate(() => {
    // The list contains a camera, but its use is refused. This makes the case one of a refused
    // permission and not of a device without a camera.
    navigator.mediaDevices.enumerateDevices = async () => [{ kind: 'videoinput' } as MediaDeviceInfo];
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('', 'NotAllowedError'));
    void window.inside.Navigator.showModal('modal.Scan');
  });
  await press(page, 'Approve Permissions');
  await page.getByText('open the site settings').waitFor();
});

test('a new address for a contact replaces the scanned name and tag, but not a tag that was typed', async () => {
  const page = await open({ permissions });
  await addAccount(page, alice);
  await page.evaluate(() => window.inside.Navigator.push('app.Settings.AddressBook.Add'));
  // Each scan goes through the clipboard button and ends when the scanner has gone, so that the
  // fields are read on the contact screen and the next scan starts from there.
  const scan = async (text: string) => {
    await page.evaluate((text) => navigator.clipboard.writeText(text), text);
    const scanner = shown(page, 'add-contact-view').getByRole('button', { name: 'Scan QR code' });
    await pressUntil(scanner, shown(page, 'clipboard-button'));
    await shown(page, 'clipboard-button').tap();
    await shown(page, 'scan-modal').waitFor({ state: 'detached' });
  };
  const fields = () => Promise.all(['name-input', 'tag-input'].map((id) => shown(page, id).inputValue()));
  // The part `dt=7` of the scanned text fills the tag. The next scan has no such part, so the 7
  // must go along with the old name.
  await scan(`${accounts.exchange.address}?dt=7`);
  await expect.poll(fields).toEqual(['Demo Exchange', '7']);
  await scan(bob.address);
  await expect.poll(fields).toEqual(['Bob', '']);
  // Now the tag comes from the keyboard. When the address changes, the name "Bob" goes because it
  // came with the old address, but 777 stays.
  await shown(page, 'tag-input').fill('777');
  await shown(page, 'address-input').fill(accounts.shop.address);
  await expect.poll(fields).toEqual(['', '777']);
});

test('if the browser denies access to the clipboard, the app says so instead of "copied"', async () => {
  const page = await open({ permissions });
  await addAccount(page, bob);
  await page.context().clearPermissions();
  // After this call, the browser denies all permissions that aren't granted.
  await page.context().grantPermissions(['notifications']);
  await shown(page, 'request-button').tap();
  await shown(page, 'share-account-overlay').getByText(bob.address).waitFor();
  await press(page, 'Copy');
  const refusal = 'No access to the clipboard.';
  await awaitToast(page, refusal);
  const toasts = () => page.evaluate((): string[] => Object(window).toasts);
  expect((await toasts()).join()).not.toContain('copied');

  // The first refusal has to leave the screen, and the list of toasts is emptied below. Otherwise,
  // the old message could pass for the answer to the second attempt.
  await page.getByText(refusal).waitFor({ state: 'detached' });
  await page.evaluate(async () => {
    // Setting the length empties the same array, so code that already holds a reference to it goes
    // on adding to the one that the test reads.
    Object(window).toasts.length = 0;
    await window.inside.Navigator.dismissTopOverlay();
    await window.inside.Navigator.showModal('modal.Scan');
  });
  await shown(page, 'clipboard-button').tap();
  await awaitToast(page, refusal);
  expect(await shown(page, 'scan-modal').isVisible()).toBe(true);
});

test('people can open the help, the support page and the credits', async () => {
  const page = await open({ permissions });
  const { abandoned } = accounts;
  await addAccount(
    page,
    { ...alice, address: abandoned.address },
    { accessLevel: 'Readonly', encryptionLevel: 'None' },
  );
  await page.getByText('What are other (non-XRP) tokens?').tap();
  await shown(page, 'modal.Help').getByText('tokens').last().waitFor();
  await shown(page, 'close-button').tap();
  // In other languages, the question needs two lines.
  const title = 'Che cosa sono le altre risorse digitali?';
  // The function runs in the page, where the variables of the test don't exist. That's why the
  // title is handed over as an argument.
  await page.evaluate((title) => void window.inside.Navigator.showModal('modal.Help', { title, content: '' }), title);
  const heading = page.getByRole('heading', { name: title });
  // The difference is above 0 as soon as a word is wider than the heading. A title that wraps onto
  // a second line gives 0.
  expect(await heading.evaluate((text) => text.scrollWidth - text.clientWidth)).toBe(0);
  await shown(page, 'close-button').tap();

  await shown(page, 'tab-Settings').tap();
  await page.getByRole('button', { name: 'Questions & Support' }).tap();
  await page.frameLocator('iframe').getByLabel('Your question').waitFor();
  await shown(page, 'close-button').tap();

  await page.getByRole('button', { name: 'Advanced' }).tap();
  await page.getByRole('button', { name: 'Credits' }).tap();
  await shown(page, 'credits-view').waitFor();
  await page.frameLocator('iframe').getByText('the work of many people').waitFor();
});

test('long words leave an amount its size, and a question is shown whole', async () => {
  const page = await open({ permissions });
  await addAccount(page, alice);
  // Its words are the longest.
  await page.evaluate(async () => {
    // The change has to reach the disk before the reload, or else the app could start again in the
    // old language.
    window.inside.CoreRepository.saveSettings({ language: 'ta-IN' });
    await window.inside.disk.settled();
  });
  await page.reload();
  await shown(page, 'send-button').waitFor();
  await openExchange(page);
  await shown(page, 'amount-input').fill('12.5');
  const sizeOf = (id: string) => shown(page, id).evaluate((amount) => getComputedStyle(amount).fontSize);
  // Both amounts must have the same computed font size, so an amount that shrinks to make room for
  // a long label fails here. The poll gives the layout time to settle.
  await expect.poll(async () => (await sizeOf('minimum-outcome')) === (await sizeOf('exchange-rate'))).toBe(true);

  await page.evaluate(() => void window.inside.Navigator.showOverlay('overlay.RequestDecline', {}));
  const question = shown(page, 'request-decline-overlay').getByRole('heading');
  await expect.poll(() => question.evaluate((text) => text.scrollWidth - text.clientWidth)).toBe(0);
});
