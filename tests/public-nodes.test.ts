/**
 * The most important actions with both kinds of servers that stand behind public addresses, and a change from one kind
 * to the other.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { AccountLib } from '#/ledger/account';
import { accounts, type KnownAccount } from '../sandbox/fixtures/accounts';
import { characterOf } from '../sandbox/ledger/characters';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { passcode } from './support/new-user';
import { openExchange } from './support/open-exchange';
import { pressUntil } from './support/press-until';
import { openRequest, shown } from './support/sign-examples';
import { acceptReview, awaitSuccess, confirmReview, signReview } from './support/sign-review';
import { drag } from './support/touch';
import { wallets } from './support/wallet';

const app = serveInside();
const open = wallets(app, openBrowser());
const { alice, bank, bob, spammer } = accounts;
/**
 * An amount of an issued token names its currency and issuer, unlike XRP, which is a plain string
 * of drops.
 */
const dollars = (value: string) => ({ currency: 'USD', issuer: bank.address, value });

/**
 * Sets how the node behaves at the path `/`. A later call replaces the earlier behaviour, which
 * some tests use to change it midway.
 */
const begin = (kind: string) => app.ledger.node.characters.set('/', characterOf(kind));
// All tests share one ledger, so without this a behaviour would carry over to the next test.
afterEach(() => app.ledger.node.characters.clear());

/**
 * Failed connections are expected, because a test here hangs up on the app. They must not count as
 * errors of the page.
 */
async function openWallet(account: KnownAccount): Promise<Page> {
  const page = await open({ permissions: ['notifications'], expected: /WebSocket connection/ });
  await addAccount(page, account);
  return page;
}

/** The next submission gets a bad answer, as this kind of server sometimes gives. */
function muddle(kind: string): void {
  // Holds for the next `submit`, so the roads call it shortly before the step that sends the
  // transaction.
  app.ledger.node.failNext({ command: 'submit', ...characterOf(kind).thirds.submit });
}

/**
 * Part of the text is enough, so `99` also matches an amount with decimals after it.
 */
const balance = (page: Page, amount: string) => shown(page, 'account-native-balance').getByText(amount).waitFor();

/** Returns the id of Alice's oldest event that this kind of server still has. */
function oldestEvent(kind: string): string {
  const { closed, last } = app.ledger.node.ledger();
  // A kind that sets no limit keeps all closed ledgers.
  const { ledgersKept = closed.length } = characterOf(kind);
  // With a last index of 100 and 10 kept ledgers, those from 91 to 100 remain. `find` takes the
  // first match, so this relies on the ledgers being ordered from old to new.
  const oldest = closed
    .filter(({ index }) => index > last.index - ledgersKept)
    .flatMap(({ transactions }) => transactions)
    .find(({ accounts, tx, meta }) => {
      // Payments by the spammer touch Alice's account too, but don't count as the end of her list.
      // Failed transactions are passed over as well.
      const isHers = accounts.has(alice.address) && tx.Account !== spammer.address;
      return isHers && meta.TransactionResult === 'tesSUCCESS';
    });
  // If nothing matches, the id is `event-undefined`. No such element appears, and the reader below
  // fails after its timeout.
  return `event-${oldest?.hash}`;
}

async function readToTheEnd(page: Page, oldest: string): Promise<void> {
  const end = page.getByTestId(oldest);
  await expect
    .poll(async () => {
      // Each poll moves to the current end. When older events are added the end moves down, so the
      // next poll goes further, until the wanted event is visible.
      await shown(page, 'events-list').evaluate((list) => {
        // The list only reacts when it moves, so it has to move back a little at its end.
        const end = list.scrollHeight - list.clientHeight;
        // With a height of 3000 and a window of 800, the end is 2200. A list that is already there
        // goes to 2191, and the next poll returns it to 2200. The comparison with 1 allows for
        // fractions of a pixel.
        list.scrollTop = end - list.scrollTop < 1 ? end - 9 : end;
      });
      return end.isVisible();
    })
    .toBe(true);
}

/** Each action has its own wallet. */
const roads: [name: string, road: (kind: string) => Promise<void>][] = [
  [
    'an account is activated',
    async () => {
      // A freshly generated address is unknown to the ledger, so the app must first offer to
      // activate it. The balance then has to appear without a reload, once the ledger has funded
      // it.
      const { address = '', secret } = AccountLib.generate.familySeed();
      const page = await openWallet({ address, seed: secret.familySeed ?? '', name: 'Everyday' });
      await shown(page, 'activate-account-button').waitFor();
      app.ledger.node.fund(address);
      await balance(page, '99');
    },
  ],
  [
    'a payment succeeds, and the app says so',
    async (kind) => {
      const page = await openWallet(alice);
      await shown(page, 'account-native-balance').waitFor();
      await page.evaluate(() => window.inside.Navigator.push('app.Transaction.Payment'));
      await shown(page, 'amount-input').fill('5');
      await shown(page, 'next-button').click();
      await shown(page, 'destination-input').fill(bob.address);
      await shown(page, `recipient-${bob.address}`).waitFor();
      await shown(page, 'next-button').click();
      await shown(page, 'fee-picker').waitFor();
      const thumb = shown(page, 'slide-to-send');
      // `boundingBox` gives null for an element that isn't visible, so the defaults keep the types
      // simple. A box at 20, 700 that is 60 wide and high is dragged from 50, 730 straight to 370,
      // 730.
      const { x = 0, y = 0, width = 0, height = 0 } = (await thumb.boundingBox()) ?? {};
      await drag(page, { x: x + width / 2, y: y + height / 2 }, { x: 370, y: y + height / 2 });
      await shown(page, 'passcode-method').waitFor();
      // The payment is sent after the passcode, so the bad answer is prepared just before it. The
      // app must still find out that the payment succeeded.
      muddle(kind);
      await page.keyboard.type(passcode);
      await awaitSuccess(page, app.ledger);
    },
  ],
  [
    'a request is signed',
    async (kind) => {
      const page = await openWallet(alice);
      const payment = { TransactionType: 'Payment', Account: alice.address, Destination: bob.address, Amount: '7' };
      const { reports } = await openRequest(app, page, { request_json: payment });
      muddle(kind);
      await signReview(page, app.ledger);
      // The report to the backend may follow later than the success on the screen, so it is
      // polled.
      await expect.poll(() => reports[0]).toMatchObject({ signed_blob: expect.any(String) });
    },
  ],
  [
    "a payment is signed for a network with hooks, even if the node doesn't list its field types",
    async () => {
      const page = await openWallet(alice);
      // The wallet moves to the network that the request below demands. This road doesn't use
      // `kind`, as the hook before each test has already set it.
      await page.evaluate(async () => {
        const { NetworkRepository, NetworkService } = window.inside;
        const [network] = NetworkRepository.findBy('key', 'XAHAU');
        if (network) await NetworkService.switchNetwork(network);
      });
      const payment = { TransactionType: 'Payment', Account: alice.address, Destination: bob.address, Amount: '7' };
      await openRequest(app, page, { request_json: payment, force_network: 'XAHAU' });
      await signReview(page, app.ledger);
    },
  ],
  [
    'a token is paid with another asset',
    async (kind) => {
      const page = await openWallet(alice);
      const payment = { TransactionType: 'Payment', Account: alice.address, Destination: bob.address };
      const request_json = { ...payment, Amount: dollars('5') };
      // The choice of the asset comes up while the request is still opening. Both run together, so
      // that neither has to finish before the other starts.
      await Promise.all([
        openRequest(app, page, { request_json, pathfinding: true }),
        shown(page, 'payment-option-native').tap(),
      ]);
      // Accepting and confirming are separate steps here, so that the bad answer can be prepared
      // between them.
      await acceptReview(page);
      muddle(kind);
      await confirmReview(page, app.ledger);
    },
  ],
  [
    'a token is bought',
    async (kind) => {
      const page = await openWallet(alice);
      await openExchange(page);
      await shown(page, 'amount-input').fill('5');
      const question = page.getByRole('button', { name: "Yes, I'm sure" });
      // One press may come before the button reacts, so it is repeated until the question is
      // there.
      await pressUntil(shown(page, 'exchange-button'), question);
      await question.tap();
      await page.getByRole('button', { name: 'I accept, exchange' }).tap();
      await acceptReview(page);
      muddle(kind);
      await confirmReview(page, app.ledger);
    },
  ],
  [
    'an issuer writes a check in its own token',
    async () => {
      const page = await openWallet(bank);
      // The account that writes the check is also the issuer of the dollars in `SendMax`, so it
      // needs no balance or trust line for them.
      const check = { TransactionType: 'CheckCreate', Account: bank.address, Destination: alice.address };
      await openRequest(app, page, { request_json: { ...check, SendMax: dollars('5') } });
      await signReview(page, app.ledger);
    },
  ],
  [
    'an escrow can be finished as soon as a node knows the transaction that created it',
    async (kind) => {
      app.ledger.node.replaceLedgers();
      const page = await openWallet(alice);
      const entries = [...app.ledger.node.ledger().entries.values()];
      const escrow = entries.find((entry) => entry.LedgerEntryType === 'Escrow' && entry.Account === bob.address);
      // `Object` turns a missing entry into an empty object, so reading the field gives undefined
      // instead of throwing.
      const { PreviousTxnID } = Object(escrow);
      const request_json = { TransactionType: 'EscrowFinish', Owner: bob.address, PreviousTxnID };
      // With only one ledger kept, the node no longer has the transaction that created the escrow.
      // The app must then say that it can't tell, instead of calling the request wrong.
      app.ledger.node.characters.set('/', { ...characterOf(kind), ledgersKept: 1 });
      // Not awaited yet, because the review first stops at the message. It can go on only after
      // the node has its usual behaviour back and `Try again` is pressed.
      const opening = openRequest(app, page, { request_json });
      await shown(page, 'review-transaction-modal').getByText("This node can't tell.").waitFor();
      begin(kind);
      await shown(page, 'review-transaction-modal').getByRole('button', { name: 'Try again' }).tap();
      await opening;
      await signReview(page, app.ledger);
    },
  ],
  [
    'the events can be read to their end',
    async (kind) => {
      const page = await openWallet(alice);
      await shown(page, 'tab-Events').tap();
      await readToTheEnd(page, oldestEvent(kind));
    },
  ],
  [
    'a balance is explained',
    async () => {
      const page = await openWallet(alice);
      const overlay = shown(page, 'explain-balance-overlay');
      await pressUntil(shown(page, 'native-currency').getByText('XRP', { exact: true }), overlay);
      await overlay.getByTestId('reserve-NFTokenPages').waitFor();
    },
  ],
];

describe.each(['full', 'api'])('with servers of the kind "%s"', (kind) => {
  // `void` drops what `set` returns, as Vitest may give a meaning to the return value of a hook.
  beforeEach(() => void begin(kind));
  test.each(roads)('%s', (_, road) => road(kind));
});

test('the wallet continues with a server of the other kind', async () => {
  begin('full');
  const page = await openWallet(alice);
  await shown(page, 'tab-Events').tap();
  await readToTheEnd(page, oldestEvent('full'));
  // The wallet begins with `full`, so these two rounds cover the change in both directions.
  for (const kind of ['api', 'full']) {
    begin(kind);
    // The new behaviour is set before the connections are cut. In the other order, the app could
    // reconnect to a server of the old kind.
    app.ledger.hangUp();
    await readToTheEnd(page, oldestEvent('api'));
    // Makes a new event after the change. Its hash is read from the last closed ledger, so `fund`
    // must have closed one by the time it returns.
    app.ledger.node.fund(alice.address, 1);
    const { hash } = app.ledger.node.ledger().last.transactions[0] ?? {};
    // Reading to the end has left the list at the bottom, while new events come in at the top. The
    // event arrives only if the app listens to the new connection too.
    await shown(page, 'events-list').evaluate((list) => {
      list.scrollTop = 0;
    });
    await page.getByTestId(`event-${hash}`).waitFor();
  }
});
