/**
 * The pages of the sandbox in which people try the wallet: the demo shop and a Kiplet.
 */
import { expect, test } from 'vitest';
import { accounts } from '../sandbox/fixtures/accounts';
import { serveApp } from './support/app';
import { openBrowser } from './support/browser';

/**
 * The tests of this file share this app and its backend, while `open` gives them pages in a
 * browser. Because `app.backend.state` lives in the test's own process, a test can play the
 * wallet: it takes the request that the shop has made out of the backend, reports progress on it,
 * and watches the page follow.
 */
const app = serveApp();
const { open } = openBrowser();

test('the shop shows each step that the wallet takes with an order', async () => {
  const { requests } = app.backend.state;
  const page = await open(app.backend.url);
  await page.getByText('Open Kelvo').waitFor();
  // The wait starts before the tap. Started afterwards, it could miss an answer that comes
  // quickly.
  const answered = page.waitForResponse('**/sandbox/requests');
  await page.getByText('Coffee').tap();
  // The first `await` gets the response and the second one its parsed body. The uuid in it leads
  // to the backend's own record of the order, which the rest of the test passes through the
  // wallet's steps.
  const request = requests.get((await (await answered).json()).uuid);
  expect(request).toMatchObject({ force_network: 'MAINNET', request_json: { Amount: '1000000' } });
  await page.getByText('Waiting for your wallet').waitFor();
  await page.getByText('Show it in Kelvo').tap();
  await page.getByText("isn't allowed to show notifications. Copy the link").waitFor();

  // From here on the test does what a wallet would do. It waits for the page's text after each
  // report, so a step that the shop skips fails the test instead of being covered by the next one.
  request.origins.push('QR');
  await page.getByText('Slide to accept').waitFor();
  requests.report(request, { signed_blob: 'AB' });
  await page.getByText('Waiting for the ledger').waitFor();
  requests.report(request, { dispatched: { result: 'tesSUCCESS' } });
  await page.getByText('Enjoy your coffee').waitFor();
});

test('the shop offers to open the wallet only while it is closed, and an unfinished first run counts as open', async () => {
  const page = await open(app.backend.url);
  const offer = page.getByText('Open Kelvo');
  await offer.waitFor();
  // The wallet opens in the shop's own browser context, as a second tab of the same user.
  const wallet = await page.context().newPage();
  await wallet.goto(app.url);
  // The start button belongs to a wallet that hasn't been set up. The test goes no further,
  // because this state must already count as open.
  await wallet.getByTestId('start-button').waitFor();
  // Plays the return to the shop's tab, which bringing pages to the front wouldn't do reliably.
  // `dispatchEvent` returns true here, since a plain `Event` can't be cancelled, and the poll at
  // the end relies on that.
  const comeBack = () => page.evaluate(() => window.dispatchEvent(new Event('focus')));
  await comeBack();
  await offer.waitFor({ state: 'hidden' });
  await wallet.close();
  // Sends a new focus event in every round of the poll, so a look that comes too early, before the
  // closed wallet is gone, is followed by another one.
  await expect.poll(async () => (await comeBack()) && offer.isVisible()).toBe(true);
});

test('the shop shows the code of the offer that was chosen last, even when the code of an earlier one arrives late', async () => {
  const page = await open(app.backend.url);
  const [link, heading] = [page.locator('.link'), page.locator('.till h2')];
  let answerCoffee = () => {};
  // The function given to a promise runs at once, so `answerCoffee` already is the real `resolve`
  // when the route below starts to wait for `held`.
  const held = new Promise<void>((resolve) => {
    answerCoffee = resolve;
  });
  // With `times: 1` only the first request, the one for the coffee, is held back. The request for
  // the next offer passes untouched and so overtakes it.
  await page.route('**/sandbox/requests', (route) => held.then(() => route.continue()), { times: 1 });
  await page.getByText('Coffee').tap();
  await page.getByText('Anything else').tap();
  await page.getByText('Waiting for your wallet').waitFor();
  // The coffee's request is still held at this point, so this text can only be the code of the
  // second offer.
  const own = await link.innerText();
  // Listening starts before the held request is let go, and `finished` waits for the whole body.
  // The comparison below therefore happens after the late answer has reached the browser.
  const answered = page.waitForResponse('**/sandbox/requests');
  answerCoffee();
  await (await answered).finished();
  expect([await heading.innerText(), await link.innerText()]).toEqual(['Anything else', own]);

  // The code belongs to the text that was there when people asked for it.
  await page.getByLabel('Transaction').fill('{"TransactionType": "AccountSet"}');
  await link.waitFor({ state: 'hidden' });
  await page.getByText('Ask for it').tap();
  await link.waitFor();
  // Asking again makes a new request with a code of its own. The old text here would mean that the
  // page had just shown the hidden code once more.
  expect(await link.innerText()).not.toBe(own);
  await page.getByText('A good book').tap();
  await expect.poll(() => heading.innerText()).toBe('A good book');
});

test('the shop accepts a transaction that people write themselves, after mistakes, too', async () => {
  const page = await open(app.backend.url);
  await page.getByText('Anything else').tap();
  const own = page.getByLabel('Transaction');
  // The first three texts fail in different ways: one isn't complete JSON, one is valid JSON but
  // no object, and one is an object without `TransactionType`. The fourth can be used, and must
  // work although the others came before it.
  for (const text of [
    '{"TransactionType":',
    'null',
    '{"Transaction": "AccountSet"}',
    '{"TransactionType": "AccountSet"}',
  ]) {
    await own.fill(text);
    await page.getByText('Ask for it').tap();
  }
  await page.getByText('Waiting for your wallet').waitFor();
});

test('the shop sends test money to an account', async () => {
  const page = await open(app.backend.url);
  const { entries } = app.ledger.node.ledger('XAHAU');
  // Looks the entry up anew on each call. The ledger also holds entries without `Balance` or
  // `Account`, so both are checked before the address is compared. The result is the whole entry,
  // not just the number in it.
  const balance = () =>
    [...entries.values()].find(
      (entry) => 'Balance' in entry && 'Account' in entry && entry.Account === accounts.shop.address,
    );
  const before = balance();
  await page.getByText('XAHAU').tap();
  await page.getByLabel('Address').fill(accounts.shop.address);
  await page.getByText('Get 100 XAH').tap();
  // The shop's own confirmation has to come first, because the entry is read only once after it.
  await page.getByText('100 XAH are there').waitFor();
  expect(balance()).not.toEqual(before);
});

/** Opens the page of a Kiplet without the wallet, and collects what it tells the wallet. */
async function openKiplet(kiplet: string) {
  // The launch has to be registered before the page opens, because the address carries its token.
  // It states for which account and network the Kiplet runs.
  const token = app.backend.state.launches.add({
    kiplet,
    body: { account: accounts.alice.address, nodetype: 'MAINNET' },
  });
  const told: string[] = [];
  const page = await open(`${app.backend.url}/detect/kiplet:${kiplet}?kipletToken=${token}`, {
    // Collects the messages that the page sends to the wallet's web view.
    prepare: async (target) => {
      // Makes `hear` a function of the page that adds to `told` in the test's process. `prepare`
      // sets it up together with the listener below, before the page's own scripts can send
      // anything.
      await target.exposeFunction('hear', (text: string) => told.push(text));
      await target.addInitScript(() => {
        // The page gets its connection as a port inside a message. Setting `onmessage` also starts
        // the port, so messages that were queued in it before are still delivered.
        window.addEventListener('message', ({ ports: [port] }) => {
          // The rest comes from the script that connects the page with the web view.
          if (port) port.onmessage = ({ data }) => typeof data === 'string' && Object(window).hear(data);
        });
      });
    },
  });
  return { page, told };
}

test('a Kiplet asks the wallet to open the request that its form has made', async () => {
  const { requests } = app.backend.state;
  const { page, told } = await openKiplet('kelvo.tokens');
  await page.getByText('Add it').tap();
  // Two messages are expected: the greeting of the loaded page, and the one that carries the uuid
  // of the new request.
  await expect.poll(() => told).toHaveLength(2);
  const [ready, opening] = told.map((text) => JSON.parse(text));
  expect(ready).toEqual({ command: 'ready' });
  // Looking the uuid up in the backend shows that the request really exists there and holds the
  // transaction of the form.
  expect(requests.get(opening.uuid)).toMatchObject({ request_json: { TransactionType: 'TrustSet' } });
});

test('a double click on the button of a form does not press the button that comes in its place', async () => {
  const { page, told } = await openKiplet('demo.bank');
  // The new button ignores presses for half a second. That ends when the test says so, not when the machine is slow.
  const animations = await page.context().newCDPSession(page);
  await animations.send('Animation.enable');
  // At rate 0 the animations stand still, so the time in which the new button ignores presses
  // can't run out before the second click.
  await animations.send('Animation.setPlaybackRate', { playbackRate: 0 });
  await page.getByText('Continue').click();
  const back = page.getByText('Back to my wallet');
  await back.waitFor();
  // `boundingBox` can return null, hence the fallbacks. The click then goes to plain coordinates,
  // because `back.click()` would wait until the button accepts it, and this click must come too
  // early.
  const { x = 0, y = 0 } = (await back.boundingBox()) ?? {};
  await page.mouse.click(x + 20, y + 20);
  // This message arrives after one that the click may have sent.
  await page.evaluate(() => Object(window).ReactNativeWebView.postMessage('{"command":"share"}'));
  await animations.send('Animation.setPlaybackRate', { playbackRate: 1 });
  await back.click();
  await expect.poll(() => told.at(-1)).toContain('close');
  // An early click that got through would put a `close` before `share`. This order shows that only
  // the last click closed the page.
  expect(told.map((text) => JSON.parse(text).command)).toEqual(['ready', 'share', 'close']);
});
