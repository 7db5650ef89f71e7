/**
 * Amounts that people type, paste or enter with an input method, on a phone with German number format. The amount in
 * the field must be the amount that is paid.
 */
import { isDeepStrictEqual } from 'node:util';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { accounts } from '../sandbox/fixtures/accounts';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { openLink } from './support/from-outside';
import { serveInside } from './support/inside';
import { openExchange } from './support/open-exchange';
import { pressUntil } from './support/press-until';
import { acceptReview, confirmReview, slideToAccept } from './support/sign-review';
import { drag } from './support/touch';
import { wallets } from './support/wallet';

/**
 * Types, pastes and composes amounts in the fields for payments, checks, swaps and requests, and
 * compares the field with what comes out at the other end: a transaction on the sandbox ledger or
 * a copied link. The page speaks English but writes numbers the German way, with a comma for
 * decimals and a point for thousands, so that texts can be misread. `openWallet` starts each test
 * with the same funded account. The ledger is shared, so a test that spends something others count
 * on has to restore it.
 */
const app = serveInside();
const open = wallets(app, openBrowser());
const { alice, bank, bob } = accounts;
/**
 * The ledger describes issued money by currency, issuer and value together. The value is a string
 * in the notation of the ledger, whatever the language of the phone is.
 */
const dollars = (value: string) => ({ currency: 'USD', issuer: bank.address, value });

const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const amount = (page: Page) => shown(page, 'amount-input');

async function openWallet(): Promise<Page> {
  const page = await open({
    locale: 'en-DE',
    permissions: ['notifications', 'clipboard-read', 'clipboard-write'],
  });
  await addAccount(page, alice);
  // The balance of 2520 appears only after the ledger has answered, and the point shows that the
  // German format is in use.
  await shown(page, 'token-list-container').getByText('2.520', { exact: true }).waitFor();
  return page;
}

test('the amount that the field shows is paid', async () => {
  const page = await openWallet();
  await page.evaluate(() => window.inside.Navigator.push('app.Transaction.Payment', {}));
  await amount(page).click();
  // A point with two digits after it can't separate thousands, so it is taken as the decimal sign
  // and shown as a comma.
  await page.keyboard.type('1500.50');
  expect(await amount(page).inputValue()).toBe('1500,50');
  // Here the comma comes before a point, so it separates thousands and the point marks the
  // decimals. The result is 1000,50.
  await page.evaluate(() => navigator.clipboard.writeText('1,000.50'));
  await page.keyboard.press('Control+A');
  await page.keyboard.press('Control+V');
  await expect.poll(() => amount(page).inputValue()).toBe('1000,50');

  // This can mean one thousand or one.
  await page.keyboard.press('Control+A');
  await page.keyboard.type('1.000');
  await page.getByText('1.000 can be read in two ways. Please write 1000 or 1,000.').waitFor();
  expect(await shown(page, 'next-button').getAttribute('aria-disabled')).toBe('true');
  // The added comma settles the doubt: in '1.000,25' the point can only stand for thousands.
  await page.keyboard.type(',25');
  expect(await amount(page).inputValue()).toBe('1000,25');
  await shown(page, 'next-button').click();
  await shown(page, `recipient-${bob.address}`).or(shown(page, 'destination-input')).first().waitFor();
  await shown(page, 'destination-input').fill(bob.address);
  await pressUntil(shown(page, 'next-button'), shown(page, 'summary-destination'));
  await shown(page, 'send-view').getByText('1.000,25 XRP').waitFor();

  // The position of the thumb is measured once below. What can still move the layout has to be
  // there before.
  await shown(page, 'fee-picker').waitFor();
  const thumb = shown(page, 'slide-to-send');
  await thumb.scrollIntoViewIfNeeded();
  const { x = 0, y = 0, width = 0, height = 0 } = (await thumb.boundingBox()) ?? {};
  await drag(page, { x: x + width / 2, y: y + height / 2 }, { x: 370, y: y + height / 2 });
  await shown(page, 'passcode-method').waitFor();
  await confirmReview(page, app.ledger);
  // 1000,25 XRP times 1,000,000 drops gives 1000250000. The list holds other transactions too, so
  // it only has to contain this one.
  const paid = [...app.ledger.node.ledger().transactions.values()].map(({ tx }) => tx.Amount);
  expect(paid).toContain('1000250000');
});

test('whoever cashes a part of a check gets the amount that was typed', async () => {
  // The other tests expect what Alice has at the start.
  onTestFinished(() => app.ledger.node.replaceLedgers());
  // Both collections are taken before the check is cashed. The last lines read `transactions`
  // again and find the new entry in it.
  const { entries, transactions } = app.ledger.node.ledger();
  const isForAlice = (entry: object) => isDeepStrictEqual(Object(entry).SendMax, dollars('50'));
  // The key of the ledger entry is the id of the check. It is found by the largest amount that the
  // check allows, 50 dollars.
  const CheckID = [...entries].find(([, entry]) => isForAlice(entry))?.[0];
  const page = await openWallet();
  const { link } = app.backend.createRequest({ request_json: { TransactionType: 'CheckCash', CheckID } });
  await openLink(page, link);
  // The request names no amount, so the app has to suggest one. The number fits a fee of 0.2 %: 50
  // / 1.002 is about 49,9001996.
  await expect.poll(() => amount(page).inputValue()).toBe('49,9001996');

  // The bank takes a part of the 50 dollars, so they can't all arrive.
  await amount(page).fill('50');
  await slideToAccept(page);
  await page.getByText('cashable amount:  49,9001996 USD').waitFor();
  await page.getByRole('button', { name: 'OK' }).click();
  await amount(page).fill('10');
  await acceptReview(page);
  await shown(page, 'passcode-method').getByText('Cash check: ').getByText('10 USD').waitFor();
  await confirmReview(page, app.ledger);
  const cashed = [...transactions.values()].find(({ tx }) => tx.CheckID === CheckID);
  // Compares the amount that was asked for with the amount that arrived. Both must be exactly the
  // 10 dollars that were typed.
  expect([cashed?.tx.Amount, cashed?.meta.delivered_amount]).toEqual([dollars('10'), dollars('10')]);
});

test('a key changes only the digits at the caret', async () => {
  const page = await openWallet();
  await page.evaluate(() => window.inside.Navigator.push('app.Transaction.Payment', {}));
  const field = amount(page);
  await field.click();
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
  };
  const left = (times: number) => Array.from({ length: times }, () => 'ArrowLeft');

  // An amount has at most six decimals, so the new digits push out the last ones.
  await page.keyboard.type('2520,123456');
  // Six steps to the left put the caret right behind the comma. The three digits first give
  // ',250123456', which is then cut to ',250123'.
  await press(...left(6), '2', '5', '0');
  expect(await field.inputValue()).toBe('2520,250123');

  await press('Control+A');
  await page.keyboard.type('1,234567');
  // Three steps to the left put the caret before '567', so the new comma makes '1,234,567'. The
  // field keeps this text and refuses it, instead of turning it into another number.
  await press(...left(3), ',');
  await page.getByText("1,234,567 can't be read as an amount.").waitFor();
  expect(await shown(page, 'next-button').getAttribute('aria-disabled')).toBe('true');
  // The caret still stands after the comma, so Backspace removes it.
  await press('Backspace');
  expect(await field.inputValue()).toBe('1,234567');

  // Leading zeros stay while the field has the focus, because the user may type a digit before them.
  await press('Control+A');
  await page.keyboard.type('1000,5');
  await press('Home', 'Delete');
  expect(await field.inputValue()).toBe('000,5');
  await press('2');
  expect(await field.inputValue()).toBe('2000,5');
  // Backspace removes the 2 and leaves '000,5' again. Leaving the field with Tab is what shortens
  // it to '0,5'.
  await press('Backspace', 'Tab');
  expect(await field.inputValue()).toBe('0,5');

  await field.click();
  // Two commas were refused above when one was typed into a decimal number. Pasted as a whole,
  // such a text is read as one million.
  await page.evaluate(() => navigator.clipboard.writeText('1,000,000'));
  await press('Control+A', 'Control+V');
  await expect.poll(() => field.inputValue()).toBe('1000000');
});

test('a swap and a request use the amount that was entered with an input method', async () => {
  const page = await openWallet();
  // Sends each text as an unfinished composition, as an input method does while people still
  // choose characters, and then commits the last one. No ordinary key events announce these
  // digits, so the field has to read them from the text.
  const compose = async (...texts: string[]) => {
    const input = await page.context().newCDPSession(page);
    await amount(page).focus();
    for (const text of texts) {
      await input.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });
    }
    await input.send('Input.insertText', { text: texts.at(-1) ?? '' });
  };
  await openExchange(page);
  // Full-width digits and the ideographic full stop have to end up as the ordinary '1,5'.
  await compose('１', '１。', '１。５');
  await expect.poll(() => amount(page).inputValue()).toBe('1,5');
  await pressUntil(shown(page, 'exchange-button'), page.getByText('exchange 1,5 XRP for'));
  await page.getByRole('button', { name: 'Cancel' }).click();

  // The refused text was meant for the other asset, so the switch empties the field.
  await amount(page).click();
  await page.keyboard.press('Control+A');
  await page.keyboard.type('1.000');
  const refusal = page.getByText('1.000 can be read in two ways.');
  await refusal.waitFor();
  await shown(page, 'switch-button').click();
  await refusal.waitFor({ state: 'detached' });
  expect(await amount(page).inputValue()).toBe('');

  await page.evaluate(async () => {
    await window.inside.Navigator.pop();
    await window.inside.Navigator.push('app.Transaction.Request');
  });
  await amount(page).waitFor();
  // Waits for the price, because the second field appears with it.
  await shown(page, 'amount-rate-input').waitFor();
  // The digits and the comma are converted, but the stray letter stays, so the message shows
  // '2,5x'. One Backspace then leaves a valid amount.
  await compose('２', '２，', '２，５x');
  await page.getByText("2,5x can't be read as an amount.").waitFor();
  // Without its amount, the link would ask for any amount.
  expect(await shown(page, 'copy-button').getAttribute('aria-disabled')).toBe('true');
  await page.keyboard.press('Backspace');
  await shown(page, 'copy-button').click();
  const copied = () => page.evaluate(() => navigator.clipboard.readText());
  await expect.poll(copied).toContain('amount=2.5');

  // The link carries a point as the decimal sign in every language. Here it is changed to a
  // negative amount with a comma, and the app must show it as refused rather than correct it.
  await openLink(page, (await copied()).replace('2.5', '-2,5'));
  await page.getByText("-2,5 can't be read as an amount.").waitFor();
});

test('a request has the digits and the limits of the asset that is chosen', async () => {
  const page = await openWallet();
  await page.evaluate(() => window.inside.Navigator.push('app.Transaction.Request'));
  const choose = async (asset: string) => {
    await shown(page, 'asset-button').click();
    await page.getByRole('radio', { name: asset }).click();
  };
  // Copies and reads in one step. The clipboard may still hold the link from before, so the
  // callers poll, which copies again each time.
  const link = async () => {
    await shown(page, 'copy-button').click();
    return page.evaluate(() => navigator.clipboard.readText());
  };
  // There are fewer XRP than that.
  await amount(page).fill('200000000000');
  const refusal = page.getByText("200000000000 can't be read as an amount.");
  await refusal.waitFor();
  await choose('US dollar');
  await refusal.waitFor({ state: 'detached' });
  // The '&' marks the end of the number. Without it, 'amount=0.123456' below would also fit a link
  // with '0.12345678'.
  await expect.poll(link).toContain('amount=200000000000&');
  await amount(page).fill('0,12345678');
  await expect.poll(link).toContain('amount=0.12345678&');
  // XRP has six decimals, so the last two digits are cut off, in the link as well as in the field.
  await choose('XRP');
  await expect.poll(link).toContain('amount=0.123456&');
  expect(await amount(page).inputValue()).toBe('0,123456');
});

test('after a switch of the network, a request uses the price of the new asset', async () => {
  const page = await openWallet();
  await page.evaluate(() => window.inside.Navigator.push('app.Transaction.Request'));
  const worth = shown(page, 'amount-rate-input');
  await worth.waitFor();
  await page.evaluate(async () => {
    const { NetworkRepository, NetworkService } = window.inside;
    const xahau = NetworkRepository.findOne({ key: 'XAHAU' });
    if (xahau) await NetworkService.switchNetwork(xahau);
  });
  // The new price arrives some time after the switch, and the amount is worked out when the value
  // is entered. Each round therefore empties the field and enters 49 again, until the new price of
  // 0.49 turns it into 100.
  await expect
    .poll(async () => {
      await worth.fill('');
      await worth.fill('49');
      return amount(page).inputValue();
    })
    .toBe('100');
});
