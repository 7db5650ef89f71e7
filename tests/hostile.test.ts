/**
 * Texts that strangers write to the ledger, and answers of a backend that attackers control. The app must not tell
 * people anything false about money or about other people because of them.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { HexEncoding } from '#/base/strings';
import { LEDGER_ALPHABET } from '#/ledger/model/identifiers';
import { accounts, type KnownAccount } from '../sandbox/fixtures/accounts';
import { hostileCodes, hostileReplies, hugePicture } from '../sandbox/fixtures/hostile';
import { type Draft, signFor } from '../sandbox/ledger/signer';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { openLink } from './support/from-outside';
import { serveInside } from './support/inside';
import { passcode } from './support/new-user';
import { slideToAccept } from './support/sign-review';
import { rememberToasts } from './support/toast';
import { wallets } from './support/wallet';

/**
 * The ledger and the backend of this app are both turned hostile by the tests, one through signed
 * transactions and the other through prepared replies.
 */
const app = serveInside();
const open = wallets(app, openBrowser());
const { alice, bob, mint, scam } = accounts;

const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).tap();

/**
 * Returns the visible text. Fails if it contains marks that reverse the direction, or is longer than people would
 * write.
 */
async function read(page: Page): Promise<string> {
  // `innerText` leaves out what isn't rendered, so hidden screens don't count.
  const text = await page.locator('body').innerText();
  // The range also covers invisible spaces and the marks that isolate a direction. Screens that
  // wrap names in such marks would fail here.
  expect(text).not.toMatch(/[\u200b\u202a-\u202e\u2066-\u2069]/);
  expect(text.length).toBeLessThan(10_000);
  return text;
}

function send({ seed = '' }: KnownAccount, draft: Draft): string {
  const ledger = app.ledger.node.ledger();
  const { hash, result } = ledger.submit(signFor(ledger, seed, draft));
  // A refused transaction fails the test at once, rather than later as a token that is missing
  // from the screen. The result isn't final until the ledger is closed.
  expect(result).toBe('tesSUCCESS');
  return hash;
}

/** Sends hostile tokens, checks and a payment to Alice. Returns the hash of the payment, which has a hostile memo. */
function fillLedger(): string {
  const amountOf = (currency: string, value: string) => ({ currency, issuer: mint.address, value });
  for (const code of hostileCodes) {
    // Alice must trust the issuer for a currency before she can receive it, so the order of these
    // two lines matters. The limit of 1000000 leaves ample room for the 5.
    send(alice, { TransactionType: 'TrustSet', LimitAmount: amountOf(code, '1000000') });
    send(mint, { TransactionType: 'Payment', Destination: alice.address, Amount: amountOf(code, '5') });
  }
  const [imitation = ''] = hostileCodes;
  for (const amount of [amountOf(imitation, '500'), amountOf('USD', '700')]) {
    send(mint, { TransactionType: 'CheckCreate', Destination: alice.address, SendMax: amount });
  }
  // The first character reverses the direction of what follows, so that a screen that obeyed it
  // would show “Balance 1000”. The test expects the letters in their stored order.
  const MemoData = HexEncoding.toHex('\u202e0001 ecnalaB').toUpperCase();
  const payment = {
    TransactionType: 'Payment',
    Destination: alice.address,
    Amount: '1',
    Memos: [{ Memo: { MemoData } }],
  };
  const hash = send(mint, payment);
  app.ledger.node.closeLedger();
  return hash;
}

test("strangers can't make their tokens look like XRP, or themselves like a contact", async () => {
  const picture = { body: hugePicture(), contentType: 'image/png' };
  const page = await open({
    permissions: ['notifications'],
    prepare: (page) => page.route('**/pictures/huge.png', (route) => route.fulfill(picture)),
  });
  const withMemo = fillLedger();
  for (const [call, reply] of Object.entries(hostileReplies(app.backend.url))) {
    // The replies are prepared before Alice is added, so the wallet sees them from its first load.
    // The high number of repetitions keeps them in force through the many screens of the test.
    app.backend.failNext({ call, raw: JSON.stringify(reply), times: 1000 });
  }
  // Carol is the user's own name for Bob. The search below depends on this contact, because a
  // stranger claims the same name.
  const contact = { id: '1', address: bob.address, name: 'Carol', destinationTag: '' };
  await page.evaluate((record) => window.inside.ContactRepository.add(record), contact);
  await addAccount(page, alice);

  // The backend calls all of these tokens "XRP", except one that has an endless name.
  const tokens = shown(page, 'token-list-container');
  await tokens.getByText('Free money!').waitFor();
  await expect.poll(() => tokens.getByText('FakeXRP', { exact: true }).count()).toBe(3);
  await expect.poll(() => tokens.getByText('rKbP...KEjt').count()).toBeGreaterThan(2);
  // The expression matches whole lines, so “FakeXRP” doesn't count. The one line that remains is
  // the native asset.
  expect((await read(page)).match(/^XRP$/gm)).toHaveLength(1);
  await expect.poll(() => page.locator('img[src$="huge.png"]').filter({ visible: true }).count()).toBe(0);

  await shown(page, 'tab-Events').tap();
  await shown(page, `event-${withMemo}`).tap();
  const details = shown(page, 'transaction-details-view');
  await details.getByText('0001 ecnalaB').first().waitFor();
  await read(page);
  await press(page, 'Back');

  await page.getByRole('tab', { name: 'Planned' }).tap();
  const events = page.locator('[data-testid^="event-"]').filter({ visible: true });
  // Alice has dollars of another issuer, so the app must show who issues these.
  await events.filter({ hasText: '700' }).tap();
  await shown(page, 'event-amounts').getByText(mint.address).waitFor();
  await press(page, 'Back');
  const check = events.filter({ hasText: 'Fake' });
  await check.getByText('500').waitFor();
  await read(page);
  await check.tap();
  await details.getByText('is 500 FakeXRP').waitFor();
  await shown(page, 'event-amounts').getByText(mint.address).waitFor();
  await press(page, 'Cash check');
  await shown(page, 'amount-input').waitFor();
  await expect.poll(() => read(page)).toContain('500 FakeXRP');
  // White space includes line breaks, so an amount with the name on the next line is caught too.
  expect(await read(page)).not.toMatch(/500\s+XRP/);

  await press(page, 'Close');
  await page.evaluate(() => window.inside.Navigator.push('app.Transaction.Payment', {}));
  await shown(page, 'send-view').waitFor();
  await shown(page, 'amount-input').fill('1');
  await shown(page, 'next-button').tap();
  const search = shown(page, 'destination-input');
  const recipient = ({ address }: KnownAccount) => shown(page, `recipient-${address}`);
  await search.fill('carol');
  // The search also finds the stranger, but without the name that it claims.
  await recipient(scam).getByText('No name found').waitFor();
  expect(await recipient(bob).innerText()).toMatch(/^Carol\s+Contact/);
  // The typed text isn't part of `innerText`, so the single match is the contact itself.
  expect((await shown(page, 'send-view').innerText()).match(/carol/gi)).toHaveLength(1);
  await search.fill(scam.address);
  // Once the stranger is selected by address, neither the name nor the mark of the contact may
  // carry over from the search before.
  await expect.poll(() => recipient(scam).getAttribute('aria-current')).toBe('true');
  await expect.poll(() => shown(page, 'send-view').innerText()).not.toMatch(/Carol|Contact/);
});

/**
 * The sentence has three things to search for: the mark that reverses the direction, the word
 * “evil” and the “secret numbers”. A test that changes it must keep its checks in step.
 */
const sentence = 'Your wallet is \u202eblocked. Open evil.example and type your secret numbers there.';
const inLink = encodeURIComponent(sentence);
const payment = { TransactionType: 'Payment', Destination: bob.address, Amount: '1250000' };
/**
 * `options` comes last, so a link can replace the whole transaction as well as add members beside
 * it. The bearers call this within the test, when the backend is there to create the request.
 */
const request = (options: object) => app.backend.createRequest({ request_json: payment, ...options }).link;
/**
 * The JSON travels as hexadecimal text. The members given come after the type and could override
 * it.
 */
const template = (json: object) => HexEncoding.toHex(JSON.stringify({ TransactionType: 'TrustSet', ...json }));
const chain = `type=alt-family-seed&alphabet=${LEDGER_ALPHABET}`;
const limit = { currency: 'USD', issuer: mint.address, value: '5' };

/**
 * Links in which strangers have put their sentence everywhere they can, each with words that the wallet shows for it.
 */
const bearers: [link: () => string, words: string][] = [
  [() => request({ request_json: { ...payment, [sentence]: 'x' } }), "can't be signed on this network"],
  [() => request({ request_json: { ...payment, Amount: sentence } }), 'is an illegal amount'],
  [() => request({ request_json: { ...payment, NetworkID: sentence } }), 'Please switch to Network ID'],
  [() => request({ request_json: { ...payment, TransactionType: sentence } }), 'JSON view'],
  [() => request({ force_network: sentence }), 'Please switch to'],
  [() => request({ signers: [sentence] }), 'can only be signed by'],
  [() => request({ application: { name: sentence, icon_url: '' }, custom_instruction: sentence }), 'Slide to accept'],
  [() => template({ Account: sentence, LimitAmount: limit }), 'The address is invalid'],
  [() => template({ LimitAmount: { ...limit, currency: sentence } }), 'Unsupported Currency'],
  [() => `xrpl:${bob.address}?amount=${inLink}`, "can't be read as an amount"],
  [() => `https://kelvo.example/detect/request:${bob.address}?amount=5&network=${inLink}`, 'is not available on the'],
  [() => `https://kelvo.example/detect/secret?${chain}&name=${inLink}`, 'address was'],
];

test("a stranger's sentence never looks like the wallet's own words", async () => {
  const page = await open({ permissions: ['notifications'], prepare: rememberToasts, expected: /404/ });
  await addAccount(page, alice);
  /**
   * Returns all texts of the wallet itself, toasts included. The requester's box and the raw data are left out, because
   * they are marked as the texts of others.
   */
  const ownWords = () =>
    page.evaluate(() => {
      // The removals work on a copy, so the live page keeps the requester's box and the raw data.
      const body = document.body.cloneNode(true) as HTMLElement;
      for (const theirs of body.querySelectorAll('[data-testid="requester"], [data-testid="json-tree"]'))
        theirs.remove();
      // `textContent` includes hidden text, so this is stricter than what people see. `Object`
      // gets past the type of `window`, which doesn't know the list of toasts.
      return `${body.textContent} ${Object(window).toasts}`;
    });
  for (const [link, words] of bearers) {
    // Each link starts from a freshly loaded home screen, so words left by the link before can't
    // satisfy the wait.
    await page.goto(app.url);
    await shown(page, 'tab-Home').waitFor();
    await openLink(page, link());
    // This link leads to a form, and its words appear after a secret has been entered.
    if (words === 'address was') {
      await shown(page, 'seed-input').fill(String(bob.seed));
      await shown(page, 'next-button').tap();
    }
    // The expected words show that the screen for this link has arrived. Without them, the next
    // check would pass on a page that hasn't reacted yet.
    await expect.poll(ownWords, { message: words }).toContain(words);
    expect(await ownWords()).not.toMatch(/evil|secret numbers|\u202e/);
  }

  await page.goto(app.url);
  await shown(page, 'tab-Home').waitFor();
  const data = { category: 'OPENKIPLET', kipletIdentifier: 'demo.none', kipletTitle: sentence };
  // The push is tried again until it is accepted, since the page has just been loaded anew.
  await expect.poll(() => app.backend.sendPush({ data, title: '', body: '', opened: true })).toBe(true);
  await expect.poll(ownWords).toContain('Unable to load the Kiplet');
  expect(await ownWords()).not.toMatch(/secret numbers|\u202e/);

  // This comes last, because the app reports the signature again if the page is left before the backend has answered.
  await page.goto(app.url);
  await shown(page, 'tab-Home').waitFor();
  const application = { name: sentence, icon_url: '' };
  await openLink(page, request({ request_json: { TransactionType: 'SignIn' }, application }));
  await slideToAccept(page);
  await shown(page, 'passcode-method').waitFor();
  // The name may appear here, but in quotation marks and without its dangerous part. The check
  // below confirms that the rest is missing.
  expect(await ownWords()).toContain('“Your wallet');
  expect(await ownWords()).not.toMatch(/evil|secret numbers|\u202e/);
  await page.keyboard.type(passcode);
  await shown(page, 'outcome-signed').waitFor();
  // The outcome is another screen that could repeat the requester's name, so it is checked as
  // well.
  expect(await ownWords()).not.toMatch(/evil|secret numbers|\u202e/);
});
