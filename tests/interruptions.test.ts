/**
 * Links and push messages that arrive while the user is busy. Only one thing may be on the screen, nothing may get lost
 * without a question, and people must be able to get back to the home screen.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { accounts } from '../sandbox/fixtures/accounts';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { openLink } from './support/from-outside';
import { serveInside } from './support/inside';
import { wallets } from './support/wallet';

/**
 * Brings links and push messages into a wallet that is already showing something, and checks when
 * the app asks before it gives the screen away. The tables `begun` and `newcomers` are crossed by
 * one test, which derives from the `lies` of both sides whether a question must come. Other tests
 * cover places with nothing to lose, repeated links, a detour to add an account, a change of
 * network and a back press during an opening animation. Backend and ledger belong to `app` and are
 * shared, while each test opens its own page.
 */
const app = serveInside();
const open = wallets(app, openBrowser());
const { alice, bob, shop } = accounts;

/**
 * Covered screens can stay in the document, so a test id alone might find an element that nobody
 * sees.
 */
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const question = (page: Page) => page.getByRole('dialog').getByText('needs this screen');

async function openWallet(): Promise<Page> {
  const page = await open({ permissions: ['notifications', 'clipboard-read', 'clipboard-write'] });
  await addAccount(page, alice);
  const ready = () => page.evaluate(() => window.inside.AccountRepository.getSpendableAccounts().length);
  // The payments and reviews below need an account that can pay, so this waits until the app
  // itself counts Alice as spendable.
  await expect.poll(ready).toBe(1);
  return page;
}

type Place = 'modal' | 'screen';

/**
 * Something the user has begun. `open` runs again for each newcomer, so it must work repeatedly
 * from the home screen of the same page.
 */
interface Begun {
  lies: Place;
  open(page: Page): Promise<unknown>;
  /** Checks that nothing the user has entered is lost. */
  isThere(page: Page): Promise<void>;
}

const payee = (page: Page) => page.locator('[data-testid^="recipient-"][aria-current="true"]');
const review = (page: Page) => shown(page, 'review-transaction-modal');
/**
 * Amounts of XRP are given in drops, a millionth each, so '1250000' is shown as 1.25 XRP. Each
 * call creates a new request with its own link.
 */
const ask = (Amount: string) =>
  app.backend.createRequest({ request_json: { TransactionType: 'Payment', Destination: bob.address, Amount } });

/**
 * Ends at the choice of the recipient: the amount is already filled in, so one press of the next
 * button is enough, and Bob is selected because he came with the scan result.
 */
async function payBob(page: Page): Promise<void> {
  const props = { amount: '5', scanResult: { to: bob.address } };
  await page.evaluate((given) => void window.inside.Navigator.push('app.Transaction.Payment', given), props);
  await shown(page, 'next-button').click();
  await payee(page).getByText(bob.address).waitFor();
}

const begun: Record<string, Begun> = {
  'a payment to Bob': { lies: 'screen', open: payBob, isThere: (page) => payee(page).getByText(bob.address).waitFor() },
  'the summary of a payment': {
    lies: 'screen',
    async open(page) {
      await payBob(page);
      await shown(page, 'next-button').click();
    },
    isThere: (page) => shown(page, 'summary-destination').getByText(bob.address).waitFor(),
  },
  'an import': {
    lies: 'screen',
    // Stops with the address typed but not submitted, so the text exists only in the field and
    // would be gone if the screen closed.
    async open(page) {
      await page.evaluate(() => window.inside.Navigator.push('app.Account.Import'));
      await page.getByText('Read only', { exact: true }).click();
      await shown(page, 'next-button').click();
      await shown(page, 'address-input').fill(bob.address);
    },
    // The text in a field is its value and not part of the page's text, so it has to be read with
    // `inputValue`.
    isThere: (page) => expect.poll(() => shown(page, 'address-input').inputValue()).toBe(bob.address),
  },
  'a review': {
    lies: 'modal',
    open: (page) => openLink(page, ask('1250000').link),
    isThere: (page) => review(page).getByText('1.25 XRP').first().waitFor(),
  },
  'a Kiplet': {
    lies: 'modal',
    open: (page) => openLink(page, 'https://kelvo.example/detect/kiplet:demo.workbench'),
    isThere: (page) => shown(page, 'kiplet-page').waitFor(),
  },
};

/**
 * Something that arrives from outside. `bring` must work a second time after people have refused
 * the first one, and `leave` must end on the home screen if nothing else is open.
 */
interface Newcomer {
  lies: Place;
  bring(page: Page): Promise<unknown>;
  /** Checks whom it pays, and goes back. */
  leave(page: Page): Promise<void>;
}

async function closeReview(page: Page, text: string): Promise<void> {
  // Looking for the text first makes sure that this is the newcomer's review and not one that was
  // open before.
  await review(page).getByText(text).first().waitFor();
  await review(page).getByRole('button', { name: 'Close' }).click();
}

const newcomers: Record<string, Newcomer> = {
  'an address': {
    lies: 'screen',
    bring: (page) => openLink(page, `xrpl:${shop.address}`),
    // Walks on to the choice of the recipient to see that the shop is paid and not Bob. A single
    // Escape must then lead back to the home screen.
    async leave(page) {
      await shown(page, 'amount-input').fill('3');
      await shown(page, 'next-button').click();
      await payee(page).getByText(shop.address).waitFor();
      await page.keyboard.press('Escape');
    },
  },
  'a payment link': {
    lies: 'modal',
    // With an amount the link opens a review in a modal. Without one, as in the entry above, it
    // opens the payment screen, where the amount is still to be typed.
    bring: (page) => openLink(page, `xrpl:${shop.address}?amount=2`),
    leave: (page) => closeReview(page, shop.address),
  },
  'a pushed request': {
    lies: 'modal',
    // `ask` is called inside the poll, so each further attempt pushes a new request.
    bring: () => expect.poll(() => app.backend.push(ask('7000000'), true)).toBe(true),
    async leave(page) {
      await closeReview(page, '7 XRP');
      await shown(page, 'decline-button').click();
    },
  },
  'a pushed transaction': {
    lies: 'modal',
    // The message has to name a transaction that exists, so the hash is taken from Alice's own
    // history on the ledger.
    async bring(page) {
      const tx = await page.evaluate(async (account) => {
        const reply = await window.inside.NetworkService.send({ command: 'account_tx', account, limit: 1 });
        return String(Object(reply.transactions)[0].tx.hash);
      }, alice.address);
      const data = { category: 'TXPUSH', tx, account: alice.address, network: 'MAINNET' };
      await expect.poll(() => app.backend.sendPush({ title: 'Paid', data, opened: true })).toBe(true);
    },
    async leave(page) {
      await shown(page, 'transaction-details-view').waitFor();
      await page.keyboard.press('Escape');
      await shown(page, 'transaction-details-view').waitFor({ state: 'detached' });
    },
  },
};

// One wallet meets all newcomers in turn, so each round has to end on the home screen. For
// example, an address that arrives during an import raises the question, Cancel keeps the typed
// address, and the same link asks again before Continue lets it in.
test.each(Object.entries(begun))('asks before a link or message closes %s', async (_, { lies, open, isThere }) => {
  const page = await openWallet();
  for (const newcomer of Object.values(newcomers)) {
    await open(page);
    await isThere(page);
    await newcomer.bring(page);
    // A modal leaves the screens beneath it as they are.
    const isSafe = lies === 'screen' && newcomer.lies === 'modal';
    // Only a modal above a screen does no harm. A review that is open is a modal itself, so even
    // another modal must ask first.
    if (!isSafe) {
      await question(page).waitFor();
      await press(page, 'Cancel');
      await isThere(page);
      await newcomer.bring(page);
      await question(page).waitFor();
      await press(page, 'Continue');
    }
    await newcomer.leave(page);
    // Nothing was closed in this case, so what the user had begun must reappear, and the test has
    // to remove it before the next round. Otherwise Continue has already closed it.
    if (isSafe) {
      await isThere(page);
      await page.evaluate(() => window.inside.Navigator.popToRoot());
    }
    await shown(page, 'tab-Home').waitFor();
    expect(await question(page).count()).toBe(0);
  }
});

const nothingToLose: Record<string, (page: Page) => Promise<unknown>> = {
  'an empty payment': async (page) => {
    await page.evaluate(() => void window.inside.Navigator.push('app.Transaction.Payment'));
    await shown(page, 'amount-input').waitFor();
  },
  'the scanner': (page) => page.evaluate(() => window.inside.Navigator.showModal('modal.Scan')),
  'a request that has failed': async (page) => {
    // This is one drop more than the 100 billion XRP that exist at most, so the review can only
    // end in an error.
    await openLink(page, ask('100000000000000001').link);
    await shown(page, 'review-error-view').waitFor();
  },
};

// A question would hold the link back, so the waits for the review and for the payment screen
// would time out if one appeared. Each place is opened twice, because one newcomer is a modal and
// the other a screen.
test("doesn't ask when nothing can get lost, or when the same link is already open", async () => {
  const page = await openWallet();
  for (const openPlace of Object.values(nothingToLose)) {
    await openPlace(page);
    await openLink(page, `xrpl:${shop.address}?amount=2`);
    await review(page).getByText(shop.address).first().waitFor();
    await review(page).getByRole('button', { name: 'Close' }).click();
    await review(page).waitFor({ state: 'detached' });

    await openPlace(page);
    await newcomers['an address']?.bring(page);
    await newcomers['an address']?.leave(page);
    await shown(page, 'tab-Home').waitFor();
  }

  const request = ask('1250000');
  await openLink(page, request.link);
  await review(page).waitFor();
  // The request is already on the screen, so its own link must neither ask nor open it again.
  await openLink(page, request.link);
  // One answer is enough for all links that have arrived by then.
  for (const amount of [1, 2, 3]) await openLink(page, `xrpl:${bob.address}?amount=${amount}`);
  await question(page).waitFor();
  await press(page, 'Cancel');
  // If the three links had queued up separately, the next one would ask again here.
  await question(page).waitFor({ state: 'detached' });
  // This is another link to the same request.
  await openLink(page, `kelvo://${request.uuid}`);
  await newcomers['an address']?.bring(page);
  await question(page).waitFor();
  await press(page, 'Continue');
  await newcomers['an address']?.leave(page);
  // Three links to this request were opened, but it may be recorded as opened only once.
  expect(request.origins).toHaveLength(1);
});

test('people who add an account during a payment are back there afterwards', async () => {
  const page = await openWallet();
  await payBob(page);
  await page.evaluate(() => window.inside.Navigator.push('app.Account.Add'));
  await shown(page, 'account-import-button').click();
  await page.getByText('Read only', { exact: true }).click();
  await shown(page, 'next-button').click();
  await shown(page, 'address-input').fill(shop.address);
  await shown(page, 'next-button').click();
  await shown(page, 'label-input').waitFor();
  await shown(page, 'next-button').click();
  await shown(page, 'finish-button').click();
  await payee(page).getByText(bob.address).waitFor();
  // This counts hidden elements too: the screens for adding an account must be gone and not just
  // covered.
  expect(await page.getByTestId('account-add-view').count()).toBe(0);
});

// Two questions follow each other, first about the payment that has begun and then about the
// network. Both have a Continue button, so the test waits for the second text before it presses
// again. Alice gets funds on the test network first, because her account has to exist there.
test('a link to a payment on a new network can replace a payment that has begun', async () => {
  app.ledger.node.fund(alice.address, 50, 'TESTNET');
  const page = await openWallet();
  await payBob(page);
  await openLink(page, `xrpl:${shop.address}?network=TESTNET`);
  await question(page).waitFor();
  await press(page, 'Continue');
  await page.getByText('will change your selected network').waitFor();
  await press(page, 'Continue');
  await shown(page, 'amount-input').fill('3');
  await shown(page, 'next-button').click();
  await payee(page).getByText(shop.address).waitFor();
});

test('a back press while a screen is still opening closes it for good', async () => {
  // With reduced motion the opening might be too short for a key press in between, so animations
  // are switched on.
  const page = await open({ reducedMotion: 'no-preference' });
  await addAccount(page, alice);
  for (const [id, show] of [
    ['review-transaction-modal', () => openLink(page, `xrpl:${shop.address}?amount=2`)],
    ['scan-modal', () => page.evaluate(() => void window.inside.Navigator.showModal('modal.Scan'))],
  ] as const) {
    // Not awaited yet, because the observer has to be in place before `show` adds the element. It
    // presses Escape as soon as the test id appears in the document, long before an animation
    // could end.
    const pressed = page.evaluate(
      (testId) =>
        new Promise<void>((resolve) => {
          const press = () => {
            if (!document.querySelector(`[data-testid="${testId}"]`)) return;
            // Disconnecting first keeps later changes of the document from sending a second
            // Escape.
            observer.disconnect();
            window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
            resolve();
          };
          const observer = new MutationObserver(press);
          observer.observe(document, { subtree: true, childList: true });
        }),
      id,
    );
    await show();
    await pressed;
    // The missing filter for visible elements is deliberate: the modal must leave the document,
    // even if it was still on its way in.
    await page.getByTestId(id).waitFor({ state: 'detached' });
    await shown(page, 'tab-Home').waitFor();
  }
});
