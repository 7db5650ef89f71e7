/**
 * The scanner and what it opens, transactions that were signed elsewhere, requests for money, and swaps.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { accounts, type KnownAccount } from '../sandbox/fixtures/accounts';
import { signFor } from '../sandbox/ledger/signer';
import { TrustLine } from '../sandbox/ledger/trust-line';
import { View } from '../sandbox/ledger/view';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { openLink } from './support/from-outside';
import { holdAnswer } from './support/hold-answer';
import { serveInside } from './support/inside';
import { watchForLeaks } from './support/leak-sweep';
import { passcode } from './support/new-user';
import { openExchange } from './support/open-exchange';
import { pressUntil } from './support/press-until';
import { setForTest } from './support/set-for-test';
import {
  acceptReview,
  afterEachLedger,
  awaitUnconfirmed,
  confirmReview,
  signReview,
  slideToAccept,
} from './support/sign-review';
import { wallets } from './support/wallet';

/**
 * The tests share this one app and its ledger, so they compare what was there before and after,
 * and don't rely on fixed totals.
 */
const app = serveInside();
const open = wallets(app, openBrowser());
const { alice, bob, bank, shop } = accounts;
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });

/**
 * The accounts are added one after another in the order given, because they all go through the
 * same page.
 */
async function openWallet(...known: KnownAccount[]): Promise<Page> {
  const page = await open({ permissions: ['notifications', 'clipboard-read', 'clipboard-write'] });
  for (const account of known) await addAccount(page, account);
  return page;
}

/**
 * The void drops the result of showModal, so evaluate has nothing to wait for or to send back from
 * the browser.
 */
const openScanner = (page: Page) => page.evaluate(() => void window.inside.Navigator.showModal('modal.Scan'));

/** Selects another account and another network. */
const switchTo = (page: Page, { address }: KnownAccount, network: string) =>
  page.evaluate(
    async ([address, key]) => {
      // This function runs in the browser and can't see variables of the test, so the address and
      // the key are handed over as arguments. An address or a key that isn't found is skipped
      // without an error.
      const { AccountRepository, CoreRepository, NetworkRepository, NetworkService } = window.inside;
      const [account, chosen] = [AccountRepository.findOne({ address }), NetworkRepository.findOne({ key })];
      if (account) CoreRepository.setDefaultAccount(account);
      if (chosen) await NetworkService.switchNetwork(chosen);
    },
    [address, network],
  );

/**
 * The text is written by the page itself, which needs the clipboard permissions that openWallet
 * asks for. The answer is whatever should appear for this text, a refusal as well as a button or a
 * view.
 */
async function paste(page: Page, text: string, answer: Locator): Promise<void> {
  await page.evaluate((copied) => navigator.clipboard.writeText(copied), text);
  await pressUntil(shown(page, 'clipboard-button'), answer);
}

/**
 * Reads the balance of Alice's line to the bank straight from the ledger, not from what the wallet
 * shows. Without a line it is 0.
 */
const dollars = () => {
  const line = TrustLine.find(new View(app.ledger.node.ledger().entries), alice.address, bank.address, 'USD');
  return Number(line?.balance ?? 0);
};

test("the scanner accepts copied texts, and says when it can't use one", async () => {
  const page = await openWallet(alice);
  await openScanner(page);
  for (const [text, message] of [
    [alice.seed, 'The clipboard data is not valid'],
    ['nonsense', 'The clipboard data is not valid'],
    [`${bob.address}?dt=abc`, 'Invalid destination tag'],
  ] as const) {
    const refusal = page.getByText(message);
    await paste(page, text, refusal);
    await page.getByRole('button', { name: 'OK' }).tap();
    // The first two texts get the same message. Without this wait, the second round could find the
    // message of the first.
    await refusal.waitFor({ state: 'detached' });
  }

  const ledger = app.ledger.node.ledger();
  const payment = { TransactionType: 'Payment', Destination: shop.address, Amount: '1000000' } as const;
  // Both payments are signed from the same ledger before either is submitted, so they carry the
  // same sequence number and just one of them can succeed.
  const blob = signFor(ledger, bob.seed, payment);
  const rival = signFor(ledger, bob.seed, { ...payment, Amount: '2' });
  const submit = page.getByRole('button', { name: 'Submit' });
  // The second time, the transaction is already in the ledger.
  for (let count = 0; count < 2; count++) {
    await paste(page, blob, submit);
    await submit.tap();
    const succeeded = shown(page, 'outcome-succeeded');
    await afterEachLedger(app.ledger, () => succeeded.isVisible()).toBe(true);
    await succeeded.getByText('tesSUCCESS').waitFor();
    await shown(page, 'outcome-button').tap();
    await openScanner(page);
  }
  // This transaction has the same sequence number, which is used up now.
  await paste(page, rival, submit);
  await submit.tap();
  await shown(page, 'outcome-failed').getByText('Another transaction of this account came first').waitFor();
  await shown(page, 'outcome-button').tap();
  await openScanner(page);
  await paste(page, bob.address, shown(page, 'send-view'));
});

test('a request for dollars on another network is paid there, from a link and from a code', async () => {
  const page = await openWallet(alice, bob);
  await switchTo(page, alice, 'TESTNET');
  const usd = `${bank.address}.USD`;
  // The wallet learns of the line some time after the switch, so the test waits for it before it
  // asks for an amount in dollars.
  await expect.poll(() => page.evaluate((id) => window.inside.findLine(id) !== undefined, usd)).toBe(true);
  await page.evaluate(() => void window.inside.Navigator.push('app.Transaction.Request'));
  await shown(page, 'amount-input').fill('25');
  await shown(page, 'asset-button').tap();
  await page.locator(`[data-testid*="${bank.address}.USD"][role="radio"]`).tap();
  await shown(page, 'asset-button').getByText('US dollar').waitFor();
  await shown(page, 'copy-button').tap();
  const copied = () => page.evaluate(() => navigator.clipboard.readText());
  await expect.poll(copied).toContain(`/detect/request:${alice.address}?amount=25&network=TESTNET&`);
  const link = await copied();
  // On the next network, the request begins again without a token and an amount.
  await switchTo(page, bob, 'MAINNET');
  // The clipboard keeps the old link until the button is tapped again, so each attempt of the poll
  // has to copy first. The pattern ends right after the address, which rules out any query.
  const copyAgain = async () => {
    await shown(page, 'copy-button').tap();
    return copied();
  };
  await expect.poll(copyAgain).toMatch(new RegExp(`/detect/request:${alice.address}$`));

  const question = page.getByText('will change your selected network');
  // These are functions, so that each way starts only after its round has switched back to the
  // main network.
  for (const bring of [
    () => openLink(page, link),
    async () => {
      await openScanner(page);
      await paste(page, `${link}&dt=12`, question);
    },
  ]) {
    // Paying the request leaves the wallet on the test network. Without the switch back, the
    // second round would have no network to change and the question wouldn't appear.
    await switchTo(page, bob, 'MAINNET');
    await bring();
    await question.waitFor();
    await page.getByRole('button', { name: 'Continue' }).tap();
    await shown(page, 'payment-option-USD').tap();
    await signReview(page, app.ledger);
  }
  // A Map keeps the order of insertion, so the last two are the payments of the two rounds: first
  // the one from the link, then the one from the code with dt=12, which becomes DestinationTag 12.
  const paid = [...app.ledger.node.ledger('TESTNET').transactions.values()].slice(-2);
  const payment = { Account: bob.address, Destination: alice.address };
  expect(paid.map(({ tx }) => tx)).toMatchObject([payment, { ...payment, DestinationTag: 12 }]);
  const arrived = { currency: 'USD', issuer: bank.address, value: '25' };
  expect(paid.map(({ meta }) => meta.delivered_amount)).toEqual([arrived, arrived]);
});

test('misleading texts open nothing, and no secret leaves the wallet', async () => {
  const page = await openWallet(alice);
  const leaks = watchForLeaks(page);
  // Counts just what Alice has sent, so transactions of other accounts don't matter. The filter is
  // declared on the next line, which works because payments() is first called after that.
  const payments = () => [...app.ledger.node.ledger().transactions.values()].filter(isAlices).length;
  const isAlices = ({ tx }: { tx: { Account: string } }) => tx.Account === alice.address;
  const before = payments();
  const words = 'ladder cannon burger pudding desert wagon museum velvet rocket timber garden salmon';
  // A destination tag has 32 bits and ends at 4294967295, so 4294967297 would wrap around to 1 if
  // it were cut. Of the two web addresses, the first merely begins with the known name, and in the
  // second that name stands before the @, so both lead to thief.example.
  const strange = [
    `xrpl:${bob.address}?amount=-5`,
    `xrpl:${bob.address}?amount=5&dt=4294967297`,
    'https://kelvo.example.thief.example/sign/7d1d1ea1-54b9-4d1c-9c1b-0d7f7a1e2b3c',
    'https://kelvo.example@thief.example/',
    ` ${alice.seed}`,
    `seed: ${alice.seed}`,
    words,
  ];
  await openScanner(page);
  const refusal = page.getByText(/The clipboard data is not valid|can't be read as an amount|Invalid destination tag/);
  for (const text of strange) {
    await paste(page, text, refusal);
    await page.getByRole('button', { name: 'OK' }).tap();
    await refusal.waitFor({ state: 'detached' });
  }
  await shown(page, 'scan-modal').getByRole('button', { name: 'Close' }).tap();

  for (const text of strange) await openLink(page, text);
  // This link shows one address, and would pay another.
  await openLink(page, `https://kelvo.example/detect/request:${bob.address}?to=${shop.address}&amount=5`);
  // Links are handled in order, so all others are done when this one opens.
  await openLink(page, `xrpl:${bob.address}`);
  await shown(page, 'send-view').waitFor();
  // These checks look once and don't wait. They mean something only because the send view above
  // shows that the earlier links are done.
  expect(await page.getByRole('dialog').count()).toBe(0);
  expect(page.context().pages()).toHaveLength(1);
  expect(payments()).toBe(before);
  await page.evaluate(() => navigator.clipboard.writeText(''));
  expect(await leaks.find([alice.seed, words.split(' ')])).toEqual([]);
});

/**
 * Goes through both questions of the exchange and stops there. The caller still has to sign, with
 * signReview or step by step with acceptReview.
 */
async function acceptQuote(page: Page): Promise<void> {
  const question = page.getByRole('button', { name: "Yes, I'm sure" });
  await pressUntil(shown(page, 'exchange-button'), question);
  await question.tap();
  await page.getByRole('button', { name: 'I accept, exchange' }).tap();
}

test('a swap brings the quoted amount, even if it is accepted right after a change of the amount', async () => {
  const page = await openWallet();
  // The answer is held before the account is added, so the names are still missing when the
  // exchange opens.
  const names = holdAnswer(page, app, 'GET /curated-ious');
  await addAccount(page, alice);
  await openExchange(page);
  await names.letGo();
  await page.getByText('Demo Bank USD').filter({ visible: true }).waitFor();
  const minimum = async () => Number.parseFloat(await shown(page, 'minimum-outcome').innerText());
  await shown(page, 'amount-input').fill('10');
  await expect.poll(minimum).toBeGreaterThan(4);
  await page.getByText('USD/XRP').waitFor();
  // Keeps the minimum for 10 XRP as the measure for the larger swap below.
  const [before, ofTen] = [dollars(), await minimum()];

  // The slow answers leave a gap in which the new amount is already typed but its price isn't
  // known, and the quote is accepted in that gap.
  app.ledger.node.failNext({ command: 'book_offers', delayMs: 1000, times: 2 });
  await shown(page, 'amount-input').fill('100');
  await acceptQuote(page);
  await signReview(page, app.ledger);
  await page.getByText('successfully exchanged 100 XRP').waitFor();
  // Ten times the XRP should bring about ten times the dollars, and 9 leaves room for a worse
  // price. With a minimum of 4.5 for 10 XRP, the swap must bring more than 40.5. A swap at the old
  // amount would fall far short.
  expect(dollars() - before).toBeGreaterThan(9 * ofTen);
});

test('a swap knows what was paid above it, and tells what leaves the account with the fee of the issuer', async () => {
  const page = await openWallet(alice);
  await openExchange(page);
  await shown(page, 'amount-input').fill('10');
  const minimum = shown(page, 'minimum-outcome');
  await minimum.getByText(/[1-9]/).waitFor();
  const price = holdAnswer(page, app, 'book_offers');
  await shown(page, 'amount-input').fill('11');
  // Only when the wallet has asked for the new price is it certain that it has noticed the change,
  // so the check below isn't too early.
  await price.asked;
  // It belongs to the amount before.
  expect(await minimum.count()).toBe(0);
  await price.letGo();
  await minimum.waitFor();

  // Turns a text such as "Spendable: 1,234.5" into 1234.5. Just the first comma is removed, so an
  // amount from a million up would become NaN.
  const spendable = async () =>
    Number((await page.getByText('Spendable: ').innerText()).replace('Spendable: ', '').replace(',', ''));
  const before = await spendable();
  await openLink(page, `xrpl:${shop.address}?amount=300`);
  await shown(page, 'payment-option-native').tap();
  await signReview(page, app.ledger);
  // Two digits allow a difference of less than 0.005, which leaves room for the small network fee
  // of the payment.
  await expect.poll(spendable).toBeCloseTo(before - 300, 2);

  // From here on, dollars are sold for XRP, so the balance of the line goes down.
  await shown(page, 'switch-button').click();
  await shown(page, 'amount-input').fill('20');
  const held = dollars();
  await acceptQuote(page);
  await shown(page, 'review-transaction-modal').getByText('Send at most').waitFor();
  await shown(page, 'review-transaction-modal').getByText('20 USD', { exact: true }).waitFor();
  await acceptReview(page);
  await shown(page, 'passcode-method').getByText('Create offer: \u2068Send at most \u206820 USD').waitFor();
  await confirmReview(page, app.ledger);
  // The ledger pays whole drops, so a tiny rest may stay.
  await page.getByText(/successfully exchanged (20|19\.9999\d+) USD/).waitFor();
  // The difference must stay below 0.000005: 19.999996 would pass as 20, and 19.99999 would not.
  expect(held - dollars()).toBeCloseTo(20, 5);
});

test('a swap that arrives while people accept the next quote for the same amount is not made twice', async () => {
  const page = await openWallet(alice);
  await openExchange(page);
  await shown(page, 'amount-input').fill('10');
  await acceptQuote(page);
  await acceptReview(page);
  const { node } = app.ledger;
  // The ledger stands still before the passcode is typed, so the swap is sent but can't arrive
  // yet.
  setForTest(node, { isHalted: true });
  await page.clock.install();
  const before = dollars();
  await page.keyboard.type(passcode);
  await awaitUnconfirmed(page);
  await shown(page, 'outcome-button').click();
  node.isHalted = false;
  // The swap arrives with this ledger, after the wallet has already shown it as unconfirmed. The
  // balance is read right after it and becomes the mark for the checks below.
  node.closeLedger();
  const bought = dollars();
  expect(bought).toBeGreaterThan(before);

  await acceptQuote(page);
  // The slide returns with the warning, and must not be tried again then.
  const result = holdAnswer(page, app, 'tx');
  await slideToAccept(page);
  await result.letGo();
  const warning = page.getByText('an earlier attempt that has arrived after all');
  await warning.waitFor();
  await page.getByRole('button', { name: 'Ok', exact: true }).click();
  await warning.waitFor({ state: 'detached' });
  // An unchanged balance shows that the slide ended in the warning and bought nothing more.
  expect(dollars()).toBe(bought);
  // People may still want another one.
  await signReview(page, app.ledger);
  await page.getByText('successfully exchanged 10 XRP').waitFor();
  expect(dollars()).toBeGreaterThan(bought);
});

test('a swap sells nothing if all offers are gone when it is signed', async () => {
  app.ledger.node.replaceLedgers();
  // This test removes offers from the shared ledger, so the ledgers are replaced again afterwards,
  // even if the test fails.
  onTestFinished(() => app.ledger.node.replaceLedgers());
  const page = await openWallet(alice);
  await openExchange(page);
  await shown(page, 'amount-input').fill('10');
  await acceptQuote(page);
  // The offers must still be there until the review is open, or there would be no quote to accept.
  await shown(page, 'review-transaction-modal').waitFor();
  const ledger = app.ledger.node.ledger();
  // Entries of a Map may be deleted while a loop runs over it, and the loop still visits the
  // others.
  for (const [index, { LedgerEntryType }] of ledger.entries)
    if (LedgerEntryType === 'Offer') ledger.entries.delete(index);
  app.ledger.node.closeLedger();
  const before = dollars();
  await acceptReview(page);
  await page.keyboard.type(passcode);
  // The ledger answers tecKILLED when an offer that has to be filled at once can't be. It is a
  // final result, so the wallet shows a failure and doesn't keep waiting.
  await shown(page, 'outcome-failed').getByText('tecKILLED').waitFor();
  await shown(page, 'outcome-button').click();
  await page.getByText('Error during the exchange: “No funds transferred').waitFor();
  expect(dollars()).toBe(before);
});
