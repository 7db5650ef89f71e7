/**
 * The life of a token in an account. At each step, the list, the reserve and the ledger must agree.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { AccountLib } from '#/ledger/account';
import { accounts, type KnownAccount } from '../sandbox/fixtures/accounts';
import { findAccount } from '../sandbox/ledger/accounts';
import { type Draft, signFor } from '../sandbox/ledger/signer';
import { TrustLine } from '../sandbox/ledger/trust-line';
import { View } from '../sandbox/ledger/view';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { holdAnswer } from './support/hold-answer';
import { serveInside } from './support/inside';
import { pressUntil } from './support/press-until';
import { signReview } from './support/sign-review';
import { wallets } from './support/wallet';

/**
 * The tests of this file share this app and its ledger. Opening a wallet puts back its storage and
 * what the backend knows of the device, but not the ledger. So tests that change the ledger do it
 * with a fresh account from `newcomer`.
 */
const app = serveInside();
const open = wallets(app, openBrowser());
const { bank } = accounts;
/**
 * The issuer's address, a dot and the currency make up the id of a token. The app uses it as the
 * test id of a row, and after `currency-` in the list of tokens to add.
 */
const euro = `${bank.address}.EUR`;

/**
 * Playwright refuses to act when a locator matches several elements, so hidden ones with the same
 * id are left out. The locator searches again at each use, so it can be kept while its element
 * goes and comes back.
 */
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
/**
 * Without `exact`, a name matches any button that contains it in upper or lower case: "Fix" would
 * also find "More info & fix".
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).tap();
const sign = (page: Page) => signReview(page, app.ledger);

/** Makes an account with 100 XRP and nothing else. */
function newcomer(): Required<Pick<KnownAccount, 'address' | 'seed' | 'name'>> {
  const { address = '', secret } = AccountLib.generate.familySeed();
  app.ledger.node.fund(address);
  return { address, seed: secret.familySeed ?? '', name: 'Everyday' };
}

/**
 * Changes the ledger without the wallet, in the name of whoever owns the seed. The ledger is
 * closed at once, so the next call can build on the result, such as a payment on a trust line.
 */
const submit = (seed: string, draft: Draft) => {
  const ledger = app.ledger.node.ledger();
  ledger.submit(signFor(ledger, seed, draft));
  app.ledger.node.closeLedger();
};
const euros = (value: string) => ({ currency: 'EUR', issuer: bank.address, value });

/**
 * Reads the entries anew at each call, so the result is never older than the last transaction. It
 * is undefined when the ledger has no such line.
 */
const lineOf = (address: string) =>
  TrustLine.find(new View(app.ledger.node.ledger().entries), address, bank.address, 'EUR');

/** Confirms that the token is to go, and that its rest of 0.00005 EUR is given up. */
async function remove(page: Page): Promise<void> {
  // The card of the token must be open, and its balance must be exactly 0.00005 EUR, or the text
  // below never appears.
  await shown(page, 'line-remove-button').tap();
  await press(page, "Yes, I'm sure");
  await page.getByText('really small amount of 0.00005 EUR').waitFor();
  await press(page, 'Continue');
}

/** Signs both transactions that remove the token. */
async function signRemoval(page: Page): Promise<void> {
  // A trust line can't be deleted while it holds a balance. So the first signature gives up the
  // rest, and the second one removes the line.
  await sign(page);
  await page.getByText('The TrustLine can now be eliminated').waitFor();
  await press(page, 'Continue');
  await page.getByText('Removed a token').first().waitFor();
  await sign(page);
  await page.getByText('removed successfully').waitFor();
  await press(page, 'OK');
  // `expectAgreement` looks for the rows that should be there, and wouldn't notice one that is
  // left over in the list. That is checked here.
  await shown(page, euro).waitFor({ state: 'detached' });
}

/** Compares the list, the reserve and the ledger. The reserve is 1 XRP for the account, and 0.2 XRP for each token. */
async function expectAgreement(page: Page, address: string, tokens: string[]): Promise<void> {
  // `OwnerCount` counts whatever the account owns on the ledger, not just tokens. The comparison
  // holds for accounts that own nothing else, such as those from `newcomer`.
  const ledger = new View(app.ledger.node.ledger().entries);
  expect(findAccount(ledger, address)?.OwnerCount).toBe(tokens.length);
  for (const id of tokens) await shown(page, id).waitFor();
  const overlay = shown(page, 'explain-balance-overlay');
  await pressUntil(shown(page, 'native-currency').getByText('XRP', { exact: true }), overlay);
  const rows = overlay.locator('[data-testid^="reserve-"]');
  // The texts are polled because names may load late, and line breaks become spaces. One token
  // gives a total of 1 + 0.2 = 1.2, and none gives 1. The expected rows name the bank's EUR
  // whatever the ids are, so another token would need another text.
  await expect
    .poll(() => rows.allInnerTexts().then((texts) => texts.map((text) => text.replace(/\s+/g, ' '))))
    .toEqual([
      `Total Reserved ${1 + 0.2 * tokens.length}`,
      'Wallet reserve 1',
      ...tokens.map(() => 'Token (Demo Bank EUR) 0.2'),
    ]);
  await press(page, 'Close');
  // The next step must not tap while the overlay still covers the list.
  await rows.first().waitFor({ state: 'detached' });
}

test('a token is added, received, made a favorite, repaired, sent back and removed', async () => {
  const { address, seed, name } = newcomer();
  const page = await open({ permissions: ['notifications'] });
  await addAccount(page, { address, seed, name });
  await expectAgreement(page, address, []);

  await shown(page, 'add-token-button').tap();
  await shown(page, `currency-${euro}`).tap();
  await shown(page, 'add-and-sign-button').tap();
  await page.getByText('increase your enforced account reserve by 0.2 XRP').first().waitFor();
  await page.getByText('Added a token').first().waitFor();
  await sign(page);
  expect(lineOf(address)?.limit.toFixed()).toBe('1000000000');
  await expectAgreement(page, address, [euro]);

  submit(bank.seed, { TransactionType: 'Payment', Destination: address, Amount: euros('0.00003') });
  await shown(page, euro).getByText('0.00003').waitFor();
  // Another wallet with the same account gives the token a dangerous configuration.
  submit(seed, { TransactionType: 'TrustSet', LimitAmount: euros('0'), Flags: 0x40000 });
  // The limit is 0 now, but the line stays on the ledger because it holds 0.00003 EUR. It still
  // costs its 0.2 XRP.
  await expectAgreement(page, address, [euro]);

  await shown(page, euro).tap();
  await shown(page, 'favorite-button').getByText('Add to favorites').tap();
  await shown(page, 'favorite-button').getByText('Favorite', { exact: true }).waitFor();
  // The single transaction above causes both faults. They are repaired one after the other, each
  // with its own signature.
  for (const fault of ['Dangerous', 'Restricting']) {
    await page.getByText(`${fault} configuration detected`).waitFor();
    await press(page, 'More info & fix');
    await press(page, 'Fix');
    await sign(page);
    // Signing leaves the card, so it is opened again for the next fault. After the last round it
    // stays open for the steps below.
    await pressUntil(shown(page, euro), shown(page, 'currency-settings-overlay'));
  }
  expect(lineOf(address)?.has('noRipple')).toBe(true);
  expect(lineOf(address)?.limit.toFixed()).toBe('1000000000');

  const card = shown(page, 'currency-settings-overlay');
  // 0.00003 and 0.00002 make the 0.00005 EUR that `remove` waits for. The card is open meanwhile,
  // so it must follow the ledger.
  submit(bank.seed, { TransactionType: 'Payment', Destination: address, Amount: euros('0.00002') });
  await card.getByText('0.00005').waitFor();
  await remove(page);
  await shown(page, 'fee-picker').waitFor();
  // Once the card is gone, "Close" can only mean the review.
  await card.waitFor({ state: 'detached' });
  await press(page, 'Close');
  // People who cancel are back on the card of the token.
  await card.getByText('Favorite', { exact: true }).waitFor();
  await remove(page);
  await signRemoval(page);
  expect(lineOf(address)).toBeUndefined();
  await expectAgreement(page, address, []);
});

test('a token that its issuer has frozen can be removed, and sets its reserve free', async () => {
  const me = newcomer();
  submit(me.seed, { TransactionType: 'TrustSet', LimitAmount: euros('1000') });
  submit(bank.seed, { TransactionType: 'Payment', Destination: me.address, Amount: euros('0.00005') });
  // This is the same trust line from the bank's side. There, the `issuer` of the limit is the
  // other party, so it names the holder.
  const holder = { ...euros('0'), issuer: me.address };
  // The freeze comes after the payment, so the account has a rest to give up. A frozen line still
  // lets its holder pay the issuer.
  submit(bank.seed, { TransactionType: 'TrustSet', LimitAmount: holder, Flags: 0x100000 });
  const page = await open({ permissions: ['notifications'] });
  await addAccount(page, me);
  await pressUntil(shown(page, euro), shown(page, 'currency-settings-overlay'));
  await remove(page);
  await signRemoval(page);
  await expectAgreement(page, me.address, []);
});

// The last two columns are what the overlay shows before and after the names arrive: the bare
// code, then "Euro"; or a shortened address such as "(rAbc...", then the name of the bank.
test.each([
  ['card', euro, 'currency-settings-overlay', /^EUR$/, ['Euro', 'Demo Bank']],
  ['list of reserves', 'native-currency', 'explain-balance-overlay', /\(r\w+\.{3}/, ['(Demo Bank EUR)']],
])('names that load late appear on the open %s', async (_, item, overlay, before, after) => {
  const me = newcomer();
  submit(me.seed, { TransactionType: 'TrustSet', LimitAmount: euros('1000') });
  const page = await open({ permissions: ['notifications'] });
  // The answer is held before the account is added, so that the request for the names can't slip
  // through.
  const names = holdAnswer(page, app, 'GET /curated-ious');
  await addAccount(page, me);
  await shown(page, euro).waitFor();
  await pressUntil(shown(page, item), shown(page, overlay));
  await shown(page, overlay).getByText(before).first().waitFor();
  // This makes sure that a request was really held. The names are let go while the overlay is
  // open, so it must update itself.
  await names.asked;
  await names.letGo();
  for (const name of after) await shown(page, overlay).getByText(name).first().waitFor();
});

test('the list of tokens can be loaded again, and no token can be added twice', async () => {
  const page = await open({ permissions: ['notifications'], expected: /503/ });
  await addAccount(page, accounts.alice);
  await shown(page, euro).waitFor();
  // Only this request fails. Others for tokens still work.
  await page.route(/promoted=true/, (route) => route.fulfill({ status: 503 }), { times: 1 });
  // This sends the request that fails. The route above serves once, so "Try again" gets the real
  // list.
  await shown(page, 'add-token-button').tap();
  await shown(page, 'add-asset-overlay').getByText('Unable to load the list of tokens!').waitFor();
  await press(page, 'Try again');
  await shown(page, `currency-${euro}`).tap();
  await shown(page, 'add-and-sign-button').tap();
  await page.getByText('This token already exists').waitFor();
});

test('while people sort their tokens, the arrow keys move the page after a click, and a token after a key', async () => {
  const page = await open({ permissions: ['notifications'], hasTouch: false, viewport: { width: 390, height: 600 } });
  await addAccount(page, accounts.alice);
  const list = shown(page, 'token-list-container');
  // The dot is needed, because other ids begin with "r", too, such as `reorder-save-button`.
  const rows = list.locator('[data-testid^="r"][data-testid*="."]');
  // The order may be read only after at least four tokens have loaded.
  await rows.nth(3).waitFor();
  const firstTwo = () => rows.evaluateAll((all) => all.slice(0, 2).map((row) => row.dataset.testid));
  const before = await firstTwo();
  const sort = page.getByRole('button', { name: 'Change the order' });
  const isScrolled = () => list.locator('div').evaluateAll((all) => all.some(({ scrollTop }) => scrollTop > 0));

  await sort.click();
  const { x, y, width, height } = (await shown(page, euro).boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  // This is the handle by which the mouse drags the row.
  await page.mouse.click(x + width - 35, y + height / 2);
  await page.keyboard.press('ArrowDown');
  await expect.poll(isScrolled).toBe(true);
  expect(await firstTwo()).toEqual(before);
  await shown(page, 'reorder-save-button').click();

  await sort.click();
  // The focus moves to a handle by key, so the arrow now moves the first token down: [a, b]
  // becomes [b, a].
  await page.keyboard.press('Tab');
  await page.keyboard.press('ArrowDown');
  await expect.poll(firstTwo).toEqual(before.toReversed());
  await shown(page, 'reorder-save-button').click();

  // When sorting starts with a key, the arrow works without Tab. It moves the first token down
  // again, which restores the old order.
  await sort.press('Enter');
  await page.keyboard.press('ArrowDown');
  await expect.poll(firstTwo).toEqual(before);
});
