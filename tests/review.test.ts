/**
 * From a request to the ledger. The ledger must get exactly what the review shows.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { AccountLib } from '#/ledger/account';
import { accounts, type KnownAccount } from '../sandbox/fixtures/accounts';
import { accountKey } from '../sandbox/ledger/keys';
import type { PlannedFailure } from '../sandbox/ledger/planned-failures';
import { type Draft, signFor } from '../sandbox/ledger/signer';
import { addAccount, addCard, holdCard } from './support/accounts';
import { openBrowser } from './support/browser';
import { lockApp } from './support/from-outside';
import { serveInside } from './support/inside';
import { passcode } from './support/new-user';
import { pressUntil } from './support/press-until';
import { setForTest } from './support/set-for-test';
import { afterEachLedger, awaitUnconfirmed } from './support/sign-review';
import { drag } from './support/touch';
import { wallets } from './support/wallet';

/**
 * Drives the app in a browser against a sandbox backend and ledger, and compares what the review
 * says with the signed blob that the backend receives and with the transactions in the ledger. A
 * typical test funds a newcomer, opens a page with that account, creates a request, reads the
 * review, slides, enters the passcode and closes a ledger to get the outcome. The tests share this
 * one app, so many of them make an account of their own and look only at its transactions.
 */
const app = serveInside();
const open = wallets(app, openBrowser());
const { alice, bob, bank, mint, maker, fees } = accounts;

type Request = ReturnType<typeof app.backend.createRequest>;
/**
 * The amount is in drops, so 1250000 is 1.25 XRP. Account, Fee and Sequence are left out on
 * purpose: the app must fill them in, and the user can still choose who pays.
 */
const payment = { TransactionType: 'Payment', Destination: bob.address, Amount: '1250000' };

/** Makes an account with 100 XRP. */
function newcomer(name: string): KnownAccount & { seed: string } {
  // A fresh random seed gives each caller its own address, so transactionsOf finds nothing from
  // other tests. The address is funded before it is returned, because a page may add it and pay
  // from it at once.
  const { address = '', secret } = AccountLib.generate.familySeed();
  app.ledger.node.fund(address);
  return { address, seed: secret.familySeed ?? '', name };
}

/**
 * Both numbers matter elsewhere: slide drags to x = 370, which lies within this width of 390, and
 * a test below compares the bottom of the slide with the height of 844.
 */
const openPhone = (...known: KnownAccount[]) => openPhoneOf({ width: 390, height: 844 }, ...known);

async function openPhoneOf(viewport: { width: number; height: number }, ...known: KnownAccount[]): Promise<Page> {
  // Accounts are added one after another, in the given order, because they all go through the same
  // page. Without accounts, the page opens with none, as the test of a transaction signed
  // elsewhere needs.
  const page = await open({ permissions: ['notifications'], viewport });
  for (const account of known) await addAccount(page, account);
  return page;
}

/**
 * The top level of json is copied, so a change to the request's own fields can't reach shared
 * constants such as payment. The options come last and can therefore replace submit.
 */
const askFor = (json: object, options = {}): Request =>
  app.backend.createRequest({ request_json: { ...json }, submit: true, ...options });

/**
 * The promise resolves when the event has been dispatched, not when the review is on the screen.
 * Callers must wait for something visible before they go on.
 */
const openLink = (page: Page, link: string) =>
  page.evaluate((detail) => window.dispatchEvent(new CustomEvent('kelvo:open-link', { detail })), link);

/**
 * The locator is evaluated again at each use, so it can be kept while the screen changes. Hidden
 * elements with the same test id are left out, because an action on two matches would throw.
 */
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });

/** Opens the request, and returns what people can read when it has loaded. */
async function read(page: Page, { link }: Request): Promise<string> {
  // The fee picker serves as the sign that the review has loaded. The returned text is a snapshot,
  // so a test can compare it later with what was signed.
  await openLink(page, link);
  await shown(page, 'fee-picker').waitFor();
  return shown(page, 'review-transaction-modal').innerText();
}

/**
 * Accepts the review by dragging the thumb from its centre to the right. What comes next depends
 * on the account: the question for the passcode, a password field or the card reader. Callers wait
 * for that themselves.
 */
async function slide(page: Page): Promise<void> {
  const thumb = shown(page, 'accept-button');
  // Another signer may have another fee. The slide is disabled until that has loaded.
  await page.getByRole('button', { name: 'Accept', exact: true, disabled: false }).waitFor();
  // The drag uses coordinates of the viewport, and scrolling changes them. The thumb must
  // therefore be in sight before its place is measured.
  await thumb.scrollIntoViewIfNeeded();
  // After a slide, the thumb takes a moment to return.
  await expect.poll(async () => (await thumb.boundingBox())?.x).toBeLessThan(50);
  const box = await thumb.boundingBox();
  if (!box) throw new Error('There is no slide.');
  const start = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  await drag(page, start, { x: 370, y: start.y });
}

/**
 * Switches through the app's own modules, without a tap, so a test can change the network while a
 * review or the question for the passcode is open. An unknown key changes nothing.
 */
const switchTo = (page: Page, key: string) =>
  page.evaluate(async (key) => {
    const { NetworkRepository, NetworkService } = window.inside;
    const network = NetworkRepository.findOne({ key });
    if (network) await NetworkService.switchNetwork(network);
  }, key);

/** Uses the mouse, because the browser may take a tap right after a drag for the end of a scroll. */
const cancel = (page: Page) => shown(page, 'cancel-button').click();

/**
 * The label is matched as a part of the radio's text, so the names of the accounts on one page
 * must differ enough to give a single match.
 */
async function chooseAccount(page: Page, label: string): Promise<void> {
  await shown(page, 'account-picker').tap();
  await page.getByRole('radio').filter({ hasText: label }).tap();
}

async function enterPasscode(page: Page): Promise<void> {
  // The digits go to the page and not to a field, so they count only when the question is there to
  // take them.
  await shown(page, 'passcode-method').waitFor();
  await page.keyboard.type(passcode);
}

/** Waits for the result. A ledger that closes by itself would take longer than a test should wait. */
async function awaitOutcome(page: Page, kind: string): Promise<void> {
  // A quick outcome may already have replaced the submitting view, so either one will do. Without
  // this wait, the ledger below could close while the passcode is still being checked.
  await shown(page, 'submitting-view')
    .or(shown(page, `outcome-${kind}`))
    .waitFor();
  app.ledger.node.closeLedger();
  await shown(page, `outcome-${kind}`).waitFor();
}

/**
 * Reports reach the backend some time after the signature, hence the poll. The first report
 * carries the signed blob; the result from the ledger follows in the second one, which tests read
 * as reports[1].
 */
async function signedBlob({ reports }: Request) {
  await expect.poll(() => reports).not.toHaveLength(0);
  return AccountLib.binary.decode(String(reports[0]?.signed_blob));
}

/**
 * Turns drops into XRP as the review writes them: '1250000' becomes '1.25', and '2000000' becomes
 * '2' without trailing zeros.
 */
const units = (drops: unknown) => String(Number(drops) / 1_000_000);

/**
 * Finds what the account has sent, not what it has received. It reads the ledger that the node
 * gives when no network is named, so transactions on TESTNET don't appear here.
 */
const transactionsOf = ({ address }: KnownAccount) =>
  [...app.ledger.node.ledger().transactions.values()].filter(({ tx }) => tx.Account === address);

test('a request from a link is read, signed, paid and reported', async () => {
  const payer = newcomer('Everyday');
  const page = await openPhone(payer);
  const request = askFor(payment, { custom_instruction: 'Two loaves' });
  const text = await read(page, request);
  await slide(page);
  await enterPasscode(page);
  await awaitOutcome(page, 'succeeded');

  const { Account, Destination, Amount, Fee } = await signedBlob(request);
  expect(Account).toBe(payer.address);
  // The expected texts come from the signed blob and not from the request, so a change between the
  // review and the signature would fail here. A Fee of 12 drops gives '0.000012 XRP'; the fixed
  // zeros fit fees of two digits.
  for (const part of [payer.address, Destination, `${units(Amount)} XRP`, `0.0000${Fee} XRP`, 'Two loaves']) {
    expect(text).toContain(part);
  }
  await expect.poll(() => request.reports[1]).toMatchObject({ dispatched: { result: 'tesSUCCESS' } });
  expect(transactionsOf(payer)).toHaveLength(1);
  await shown(page, 'outcome-button').tap();
  await shown(page, 'tab-Home').waitFor();
});

/** Holds back the key of the vault until the returned function is called. */
async function slowDownVault(page: Page): Promise<() => Promise<void>> {
  // Every call of Vault.open now waits for one gate, whose resolver is put on window so that a
  // later call into the page can reach it. A promise stays resolved, so once the gate is open,
  // further calls pass without delay.
  await page.evaluate(() => {
    const { Vault } = window.inside;
    const { open } = Vault;
    const gate = new Promise((resolve) => Object.assign(window, { letKeyThrough: resolve }));
    Vault.open = async (...vault) => {
      await gate;
      return open(...vault);
    };
  });
  // Object(window) returns the same window, but loosens its type, which doesn't know
  // letKeyThrough.
  return () => page.evaluate(() => Object(window).letKeyThrough());
}

test('a cancelled signature pays nothing, and another account can sign instead', async () => {
  const [first, second] = [newcomer('First'), newcomer('Second')];
  setForTest(app.backend.state, { serviceFee: '2000' });
  const page = await openPhone(first, second);
  // An account pays no service fee before its balance is known.
  const payers = () => page.evaluate(() => window.inside.AccountRepository.getSpendableAccounts().length);
  await expect.poll(payers).toBe(2);
  const request = askFor(payment);
  await read(page, request);
  await slide(page);
  await shown(page, 'passcode-method').waitFor();
  await cancel(page);

  // The first cancel came before any digit. This second one comes after the whole passcode, while
  // the key is still held back. When the key arrives at last, it must not sign for the first
  // account.
  const letKeyThrough = await slowDownVault(page);
  await slide(page);
  await enterPasscode(page);
  await cancel(page);
  await letKeyThrough();

  // The other account has another sequence number, too.
  await chooseAccount(page, 'Second');
  await slide(page);
  await enterPasscode(page);
  await awaitOutcome(page, 'succeeded');

  // signedBlob reads the first report, so a late signature of the first account would show up here
  // instead of the second account.
  expect(await signedBlob(request)).toMatchObject({ Account: second.address });
  // The service fee is a transaction of its own, whose blob the app sends to the backend. A single
  // call shows that the cancelled attempts have announced none.
  const announced = () => app.backend.log.filter(({ call }) => call === 'POST /signed-tx-blob');
  await expect.poll(announced).toHaveLength(1);
  expect(AccountLib.binary.decode(String(announced()[0]?.body.feeblob))).toMatchObject({ Amount: '2000' });
  expect(transactionsOf(first)).toEqual([]);
});

test('the service fee and the last ledger are those that the review has shown', async () => {
  setForTest(app.backend.state, { serviceFee: '2000000' });
  const payer = newcomer('Payer');
  const page = await openPhone(payer);
  const payers = () => page.evaluate(() => window.inside.AccountRepository.getSpendableAccounts().length);
  await expect.poll(payers).toBe(1);
  const last = app.ledger.node.ledger().last.index;
  // Without an Amount, the review asks for it in a field. Inside this test, open is this object
  // and no longer the function that opens a page; openPhone still uses that function.
  const { Amount: _, ...open } = payment;
  const request = askFor({ ...open, Account: payer.address, Fee: '12', LastLedgerSequence: last + 5 });
  await openLink(page, request.link);
  const serviceFee = (text: string) => page.getByText(text, { exact: true }).filter({ visible: true });
  await serviceFee('2 XRP').waitFor();
  // Without the reserve, the account has 99 XRP. After a payment of 97, a service fee of 2 and the network fee are too
  // much.
  await shown(page, 'amount-input').fill('97');
  await serviceFee('None').waitFor();
  // This is more than the 100 billion XRP that were ever created, so the field must refuse it as
  // unreadable instead of only dropping the service fee.
  await shown(page, 'amount-input').fill('200000000000');
  await page.getByText("200000000000 can't be read as an amount.").waitFor();
  // 96.9 + 2 + 0.000012 is 98.900012, which fits into the 99 XRP, so the service fee returns. With
  // 97, the sum was 99.000012.
  await shown(page, 'amount-input').fill('96.9');
  await serviceFee('2 XRP').waitFor();
  await slide(page);
  // Taken after the slide and before the passcode, so this is the text that the user agrees to.
  const text = await shown(page, 'review-transaction-modal').innerText();
  await enterPasscode(page);
  await awaitOutcome(page, 'succeeded');
  // The signed number is searched for in the text and not compared with last + 5. The app may
  // choose another last ledger, as long as the review has shown it.
  expect(text).toContain(String((await signedBlob(request)).LastLedgerSequence));

  // The payment itself goes to bob, so the destination tells the two transactions apart. Matching
  // an array also checks its length: exactly one service fee must be paid.
  const feesPaid = () => transactionsOf(payer).filter(({ tx }) => tx.Destination === fees.address);
  await afterEachLedger(app.ledger, feesPaid).toMatchObject([
    { tx: { Amount: '2000000' }, meta: { TransactionResult: 'tesSUCCESS' } },
  ]);
});

test('a payment uses the payment option that was chosen', async () => {
  const page = await openPhone(alice);
  // The clock must be replaced before the review opens, so that timers which the review starts can
  // be moved forward below.
  await page.clock.install();
  const Amount = { currency: 'USD', issuer: bank.address, value: '5' };
  const request = askFor({ ...payment, Amount }, { pathfinding: true });
  await read(page, request);
  const option = shown(page, 'payment-option-native');
  // Takes the first number in the text of the option, which is what the user expects to spend.
  const spent = (await option.innerText()).match(/[\d.]+/)?.[0];
  await option.tap();
  await slide(page);
  await shown(page, 'passcode-method').waitFor();
  // Lets 61 seconds pass while the question for the passcode is open. The options must not expire
  // then, because the chosen one is about to be signed.
  await page.clock.fastForward(61_000);
  expect(await page.getByText('Payment options expired').count()).toBe(0);
  await page.keyboard.type(passcode);
  await awaitOutcome(page, 'succeeded');
  const { SendMax, Paths } = await signedBlob(request);
  // SendMax is in drops here: '5050000' would have to match an option that showed 5.05. Some Paths
  // must be signed too, since the dollars have to be bought on the way.
  expect({ spent: units(SendMax), paths: Paths }).toEqual({ spent, paths: expect.any(Array) });
});

test('people who have dollars of two issuers choose whose they spend', async () => {
  const payer = newcomer('Payer');
  // Signs outside the app and demands success at once, so a mistake in the preparation fails here
  // and not later as a missing option.
  const submit = (account: KnownAccount, draft: Draft) => {
    const ledger = app.ledger.node.ledger();
    expect(ledger.submit(signFor(ledger, account.seed ?? '', draft)).result).toBe('tesSUCCESS');
  };
  // The order matters: an issuer can pay dollars only to an account that already trusts it. The
  // maker then offers 50 XRP for 50 dollars of each issuer, so either kind can be turned into the
  // XRP that bob gets.
  for (const issuer of [bank, mint]) {
    const dollars = { currency: 'USD', issuer: issuer.address, value: '50' };
    for (const one of [payer, maker]) submit(one, { TransactionType: 'TrustSet', LimitAmount: dollars });
    submit(issuer, { TransactionType: 'Payment', Destination: payer.address, Amount: dollars });
    submit(maker, { TransactionType: 'OfferCreate', TakerPays: dollars, TakerGets: '50000000' });
  }
  app.ledger.node.closeLedger();
  const page = await openPhone(payer);
  const request = askFor(payment, { pathfinding: true });
  await read(page, request);
  // Both options have the same test id, because both are USD. Only the name of the issuer tells
  // them apart.
  const option = (issuer: string) => shown(page, 'payment-option-USD').filter({ hasText: issuer });
  // The option that isn't chosen must be offered as well; otherwise there would be no choice to
  // test.
  await option('Demo Bank').waitFor();
  await option('Demo Mint').tap();
  await slide(page);
  await enterPasscode(page);
  await awaitOutcome(page, 'succeeded');
  expect((await signedBlob(request)).SendMax).toMatchObject({ currency: 'USD', issuer: mint.address });
});

test('a passcode that is completed twice pays once', async () => {
  const payer = newcomer('Everyday');
  const page = await openPhone(payer);
  const request = askFor(payment);
  await read(page, request);
  const letKeyThrough = await slowDownVault(page);
  await slide(page);
  await enterPasscode(page);
  // Removing the last digit and typing it again completes the passcode a second time, while the
  // first completion still waits for the key.
  await page.keyboard.press('Backspace');
  await page.keyboard.type(passcode.slice(-1));
  await letKeyThrough();
  await awaitOutcome(page, 'succeeded');
  // One signature gives two reports: the blob and the result.
  await expect.poll(() => request.reports).toHaveLength(2);
  expect(transactionsOf(payer)).toHaveLength(1);
});

test('the lock closes the question for the passcode, and a link that arrives meanwhile asks before it closes the review', async () => {
  const page = await openPhone(newcomer('Everyday'));
  const request = askFor(payment);
  await read(page, request);
  await slide(page);
  await shown(page, 'passcode-method').waitFor();
  // These digits must be forgotten after the lock.
  await page.keyboard.type('11');
  await lockApp(page);
  await shown(page, 'lock-overlay').waitFor();
  // Both the link and the pushed request arrive while the app is locked, so their question can't
  // be answered before the passcode below, which here unlocks the app and signs nothing.
  await openLink(page, `xrpl:${bob.address}?amount=5&network=TESTNET`);
  app.backend.push(askFor(payment), true);
  await page.keyboard.type(passcode);
  await shown(page, 'lock-overlay').waitFor({ state: 'detached' });

  await page.getByText('needs this screen').waitFor();
  // Cancel keeps the first review. The question for the passcode must not come back with it, so
  // the user has to slide again before anything is signed.
  await page.getByRole('button', { name: 'Cancel' }).click();
  expect(await shown(page, 'passcode-method').count()).toBe(0);
  await slide(page);
  await enterPasscode(page);
  await awaitOutcome(page, 'succeeded');
  expect((await signedBlob(request)).Destination).toBe(bob.address);
});

test('a lost answer is not reported as a failure, and nothing is paid twice', async () => {
  const payer = newcomer('Everyday');
  const page = await openPhone(payer);
  await read(page, askFor(payment));
  app.ledger.node.failNext({ command: 'submit', drop: true });
  await slide(page);
  await enterPasscode(page);
  // However often the app sends the transaction after the connection has ended, the ledger must
  // hold it once.
  await expect.poll(() => transactionsOf(payer)).toHaveLength(1);
  await awaitOutcome(page, 'succeeded');
  await shown(page, 'outcome-button').tap();

  const request = askFor(payment);
  await read(page, request);
  app.ledger.node.failNext({ command: 'submit', lose: true });
  await slide(page);
  await shown(page, 'passcode-method').waitFor();
  // Installed only now, after the question has appeared. In these tests, awaitUnconfirmed is used
  // only on pages whose clock was installed before.
  await page.clock.install();
  await page.keyboard.type(passcode);
  await awaitUnconfirmed(page);
  // Another node had it. People still look at the screen, and would pay again.
  await signedBlob(request);
  await arriveLate(page, String(request.reports[0]?.signed_blob));
});

/**
 * Puts the blob into the ledger without the app, then expects the success to replace the
 * unconfirmed outcome without any tap. The blob must already exist, so a caller that takes it from
 * a report has to wait for that report first.
 */
async function arriveLate(page: Page, blob: string): Promise<void> {
  app.ledger.node.ledger().submit(blob);
  await afterEachLedger(app.ledger, () => shown(page, 'outcome-succeeded').isVisible()).toBe(true);
}

test('a signed transaction from elsewhere shows its result, however late that is', async () => {
  const payer = newcomer('Everyday');
  // The page has no account at all. The link holds a finished blob, so the app only has to submit
  // it and follow its result.
  const page = await openPhone();
  const { node } = app.ledger;
  const blob = signFor(node.ledger(), payer.seed, payment);
  await openLink(page, blob);
  node.failNext({ command: 'submit', lose: true });
  await page.clock.install();
  await page.getByRole('button', { name: 'Submit' }).click();
  await awaitUnconfirmed(page);
  await arriveLate(page, blob);
});

test('only a certain failure is reported as a failure', async () => {
  const payer = newcomer('Everyday');
  const page = await openPhone(payer);
  const { node } = app.ledger;
  await page.clock.install();
  const burn = { TransactionType: 'NFTokenBurn', NFTokenID: '0'.repeat(64) };
  // A row holds the expected view, the planned answer to submit, the transaction and the code that
  // the outcome must name. The last two default to payment and to the planned engineResult. The
  // burn needs no planned answer: its token doesn't exist, so the ledger itself gives tecNO_ENTRY.
  const cases: [view: string, answer: PlannedFailure, json?: object, code?: string][] = [
    ['failed', { engineResult: 'temBAD_AMOUNT' }],
    ['failed', { engineResult: 'tefMASTER_DISABLED' }],
    ['failed', { engineResult: 'telINSUF_FEE_P' }],
    ['failed', { engineResult: 'tefPAST_SEQ' }],
    ['failed', { error: 'noPermission' }, payment, 'noPermission'],
    ['failed', {}, burn, 'tecNO_ENTRY'],
    ['unconfirmed', { engineResult: 'terQUEUED' }],
    ['unconfirmed', { error: { error: 'failedToForward' } }],
    // The connection ends before the answer, or the node is busy only at first.
    ['succeeded', { drop: true }],
    ['succeeded', { error: 'tooBusy' }],
  ];
  for (const [view, answer, json = payment, code = answer.engineResult] of cases) {
    await read(page, askFor(json));
    // Planned after the review has loaded and just before the slide, so that the answer meets the
    // submission of this row.
    app.ledger.node.failNext({ command: 'submit', ...answer });
    await slide(page);
    await enterPasscode(page);
    const outcome = shown(page, `outcome-${view}`);
    if (view === 'unconfirmed') await awaitUnconfirmed(page);
    else if (json === burn || view === 'succeeded') {
      // The text and the outcome may both be there for a moment, and waiting on two matches would
      // throw, hence first().
      await page.getByText('Verifying').or(outcome).first().waitFor();
      // After a lost connection, the app may not hear of the first ledger.
      await afterEachLedger(app.ledger, () => outcome.isVisible()).toBe(true);
    } else if (code?.startsWith('tef')) {
      await page.getByText('Sending').or(outcome).first().waitFor();
      // Another payment of the same payer, sent without the app, is the earlier attempt that the
      // outcome has to mention.
      if (code === 'tefPAST_SEQ') node.ledger().submit(signFor(node.ledger(), payer.seed, payment));
      // Only a closed ledger shows that these have really failed.
      await afterEachLedger(app.ledger, () => outcome.isVisible()).toBe(true);
    }
    await outcome.waitFor();
    if (view === 'failed') {
      // The pattern below covers codes such as temBAD_AMOUNT and tecNO_ENTRY, which are final. It
      // leaves out the tef and tel codes and noPermission, for which this text isn't checked.
      const text = await outcome.innerText();
      expect(text).toContain(code);
      if (code === 'tefPAST_SEQ') expect(text).toContain('an earlier attempt');
      // The transaction is in a ledger, or no ledger can accept it.
      if (/^te[cm]/.test(String(code))) expect(text).not.toContain('can still submit it');
    }
    await shown(page, 'outcome-button').click();
    // The next row may expect the same view. If the old outcome were still there, it would match
    // at once.
    await outcome.waitFor({ state: 'detached' });
  }
});

test('the user and the requester learn the code of a failure in the ledger', async () => {
  const page = await openPhone(newcomer('Everyday'));
  const request = askFor({ TransactionType: 'NFTokenBurn', NFTokenID: '0'.repeat(64) });
  await read(page, request);
  await slide(page);
  await enterPasscode(page);
  await awaitOutcome(page, 'failed');
  const text = await shown(page, 'outcome-failed').innerText();
  await expect.poll(() => request.reports).toHaveLength(2);
  // Object turns a missing dispatched into an empty object, so the test then fails at the
  // comparison below with a clear message.
  const { result } = Object(request.reports[1]?.dispatched);
  expect(result).toMatch(/^tec/);
  expect(text).toContain(result);
});

test('a partial payment shows the amount that has arrived', async () => {
  const page = await openPhone(alice);
  const Amount = { currency: 'USD', issuer: bank.address, value: '1000' };
  const tfPartialPayment = 0x20000;
  // Asks for 1000 dollars but spends at most 5 XRP, so only a small part can arrive. An outcome
  // that repeated Amount would show 1000.
  await read(page, askFor({ ...payment, Amount, SendMax: '5000000', Flags: tfPartialPayment }));
  await slide(page);
  await enterPasscode(page);
  await awaitOutcome(page, 'succeeded');
  // Other tests use alice as well, so only her latest transaction counts.
  const { value } = Object(transactionsOf(alice).at(-1)?.meta.delivered_amount);
  expect(Number(value)).toBeLessThan(10);
  await shown(page, 'outcome-succeeded').getByText(`${value} USD`).waitFor();
});

test('a request starts again after each change of the network', async () => {
  const payer = newcomer('Everyday');
  app.ledger.node.fund(payer.address, 100, 'TESTNET');
  const page = await openPhone(payer);
  await page.evaluate(() => window.inside.CoreRepository.saveSettings({ developerMode: true }));
  const request = askFor(payment, { force_network: 'TESTNET' });
  // The wait starts before the link opens and is awaited afterwards, so a message that disappears
  // quickly isn't missed.
  const said = page.getByRole('status').getByText('Please switch to').waitFor();
  await openLink(page, request.link);
  await said;
  await shown(page, 'switch-network-button').tap();
  await page.getByRole('button', { name: 'Switch', exact: true }).tap();
  await shown(page, 'fee-picker').waitFor();
  await slide(page);
  await shown(page, 'passcode-method').waitFor();

  // The network changes while the question for the passcode is open. The request is bound to
  // TESTNET, so the question must close and the review must ask for the switch again, with nothing
  // signed.
  await switchTo(page, 'MAINNET');
  await shown(page, 'switch-network-button').waitFor();
  await shown(page, 'passcode-method').waitFor({ state: 'detached' });
  expect(request.reports).toEqual([]);
  await shown(page, 'close-button').click();
  await shown(page, 'decline-button').click();

  // This request names no network, so after a switch the review loads again for the new one
  // instead of asking to go back. The earlier slide no longer counts.
  const open = askFor(payment);
  await read(page, open);
  await slide(page);
  await shown(page, 'passcode-method').waitFor();
  await switchTo(page, 'TESTNET');
  await shown(page, 'fee-picker').waitFor();
  await slide(page);
  await enterPasscode(page);
  await shown(page, 'submitting-view').or(shown(page, 'outcome-succeeded')).waitFor();
  // awaitOutcome can't be used here, because it closes a ledger without naming TESTNET.
  app.ledger.node.closeLedger('TESTNET');
  await shown(page, 'outcome-succeeded').waitFor();
  await expect.poll(() => open.reports[0]).toMatchObject({ environment: { nodetype: 'TESTNET' } });
  expect(transactionsOf(payer)).toEqual([]);
});

test('long texts of the requester cannot push the signer out of sight', async () => {
  const page = await openPhone(newcomer('Everyday'));
  const name = `Your bank \u202e${'safe and sound '.repeat(40)}`;
  // The 300 letters at the end have no space where a line could break, unlike the 600 words before
  // them.
  const custom_instruction = `${'word '.repeat(600)}${'W'.repeat(300)}`;
  const request = askFor(payment, { application: { name }, custom_instruction });
  const text = await read(page, request);
  expect(text).not.toContain('\u202e');
  const signer = await shown(page, 'account-picker').boundingBox();
  expect(signer?.y).toBeLessThan(500);
});

const dollars = (value: string) => ({ currency: 'USD', issuer: bank.address, value });

/**
 * The payment must stay first: a test below expects a large requester for the first entry and
 * small ones for the rest. Flags depend on the type of transaction, so 0x20000 in the TrustSet
 * isn't the partial payment from above.
 */
const ordinaryRequests = [
  payment,
  { TransactionType: 'TrustSet', LimitAmount: dollars('1000000'), Flags: 0x20000 },
  { TransactionType: 'OfferCreate', TakerGets: '10000000', TakerPays: dollars('4.8'), Flags: 0xa0000 },
  { TransactionType: 'Payment', Destination: bob.address, Amount: dollars('5'), SendMax: dollars('5.01') },
];

/**
 * Gives the lower edge of the slide. Without a visible slide the result is no number, and the
 * comparison in the test fails.
 */
const endOfSlide = async (page: Page) => {
  const slide = await shown(page, 'accept-button').boundingBox();
  return slide && slide.y + slide.height;
};

/**
 * Waits until the review has gone. Otherwise the next read could find the fee picker of the old
 * review and return its text.
 */
async function decline(page: Page): Promise<void> {
  await shown(page, 'close-button').click();
  await shown(page, 'decline-button').click();
  await shown(page, 'review-transaction-modal').waitFor({ state: 'detached' });
}

test('the whole slide is in sight when an ordinary request opens, and the requester is large where there is room', async () => {
  const page = await openPhone(alice);
  const custom_instruction = 'You get about 4.95 dollars, and at least 4.8 dollars';
  const requesters = [];
  for (const json of ordinaryRequests) {
    await read(page, askFor(json, { custom_instruction }));
    expect(await endOfSlide(page)).toBeLessThan(844);
    requesters.push((await shown(page, 'requester').boundingBox())?.height);
    await decline(page);
  }
  // A first requester without a measured height counts as 0 and fails the check for more than 150.
  const [large = 0, ...small] = requesters;
  expect(large).toBeGreaterThan(150);
  for (const height of small) expect(height).toBeLessThan(100);
});

test("the whole slide is in sight below the text about hooks, too, even on a laptop's lower phone", async () => {
  const page = await openPhoneOf({ width: 390, height: 760 }, alice);
  await switchTo(page, 'XAHAU');
  for (const json of ordinaryRequests) {
    await read(page, askFor(json, { custom_instruction: 'About 4.95 dollars', force_network: 'XAHAU' }));
    // The text about hooks loads in a frame of its own and may push the slide down, so the slide
    // is measured only after that text is there.
    await page.frameLocator('iframe').getByText('More about hooks').waitFor();
    await expect.poll(() => endOfSlide(page)).toBeLessThan(760);
    await decline(page);
  }
});

test('small amounts stand side by side, but no name of a token covers the other amount', async () => {
  const page = await openPhoneOf({ width: 390, height: 760 }, alice);
  const leftOf = async (caption: string) =>
    (await shown(page, 'review-transaction-modal').getByText(caption).boundingBox())?.x;
  // In many fonts, this one letter is a whole sentence.
  const wide = Buffer.from('\ufdfd\ufdfd').toString('hex').toUpperCase().padEnd(40, '0');
  // The second code is 40 hex digits long: the two letters give EFB7BDEFB7BD, and 28 zeros follow.
  // With it, the amounts must stand one below the other.
  for (const [currency, areBeside] of [
    ['USD', true],
    [wide, false],
  ] as const) {
    const TakerPays = { ...dollars('4.8'), currency };
    await read(page, askFor({ TransactionType: 'OfferCreate', TakerGets: '10000000', TakerPays, Flags: 0x80000 }));
    // Captions side by side have different left edges, while stacked ones share the same edge. The
    // currency is passed along so that a failure names its row.
    expect((await leftOf('Selling')) !== (await leftOf('In exchange for at least')), currency).toBe(areBeside);
    await decline(page);
  }
});

test('a long instruction stays in its place when people open it', async () => {
  const page = await openPhone(alice);
  // This text has 1330 characters, enough for the review to shorten it. The button that opens the
  // rest also shows that the request has loaded, so read and its fee picker aren't needed.
  const { link } = askFor({ TransactionType: 'SignIn' }, { custom_instruction: 'You agree to this. '.repeat(70) });
  await openLink(page, link);
  const readMore = page.getByRole('button', { name: 'Read more' });
  await readMore.waitFor();
  // The height is left out, because the text may grow downwards when it opens. Its left edge, top
  // and width must stay.
  const placeOfText = async () => {
    const { x, y, width } = (await shown(page, 'requester').getByText('You agree').first().boundingBox()) ?? {};
    return { x, y, width };
  };
  const place = await placeOfText();
  await readMore.click();
  await shown(page, 'more-below').waitFor();
  expect(await placeOfText()).toEqual(place);
});

test('a small phone shows all of a payment, and a notice while the account is not activated', async () => {
  // Made by hand, because newcomer would fund the account, and here it must not exist in the
  // ledger yet.
  const { address = '', secret } = AccountLib.generate.familySeed();
  const empty = { address, seed: secret.familySeed ?? '', name: 'Empty' };
  const page = await openPhoneOf({ width: 360, height: 740 }, newcomer('Everyday'), empty);
  await read(page, askFor(payment, { custom_instruction: 'Two loaves' }));
  const bottom = async () => {
    // NaN is never less than 740, so the poll goes on while there is no slide.
    const box = await shown(page, 'accept-button').boundingBox();
    return box ? box.y + box.height : Number.NaN;
  };
  await expect.poll(bottom).toBeLessThan(740);

  const isKnown = () =>
    page.evaluate(
      (address) => window.inside.AccountRepository.findOne({ address })?.getDetails() !== undefined,
      address,
    );
  await expect.poll(isKnown).toBe(true);
  await chooseAccount(page, 'Empty');
  const notice = page.getByText('Selected account is not activated');
  await notice.waitFor();
  // Funding activates the account, and the notice must then go away without any step by the user.
  app.ledger.node.fund(address);
  await notice.waitFor({ state: 'detached' });
});

/**
 * The key is set in the ledger, and the app learns of it some time later. A request opened before
 * that could find nobody who can sign for the account.
 */
const awaitRegularKey = (page: Page, address: string) =>
  expect
    .poll(() =>
      page.evaluate((address) => Boolean(window.inside.AccountRepository.findOne({ address })?.regularKey), address),
    )
    .toBe(true);

test('an account signs for another one with its regular key, and as one of several signers', async () => {
  const [owner, holder] = [newcomer('Owner'), newcomer('Holder')];
  const ledger = app.ledger.node.ledger();
  ledger.submit(signFor(ledger, owner.seed, { TransactionType: 'SetRegularKey', RegularKey: holder.address }));
  app.ledger.node.closeLedger();
  const page = await openPhone(holder);
  // The owner is added for reading only, so the signature has to come from the holder, whose key
  // the passcode opens. Account in the blob must still be the owner.
  await addAccount(page, owner, { accessLevel: 'Readonly', encryptionLevel: 'None' });
  await awaitRegularKey(page, owner.address);

  const own = askFor({ ...payment, Account: owner.address });
  await read(page, own);
  await slide(page);
  await enterPasscode(page);
  await awaitOutcome(page, 'succeeded');
  expect(await signedBlob(own)).toMatchObject({ Account: owner.address });
  await shown(page, 'outcome-button').tap();

  const Amount = { currency: 'USD', issuer: bank.address, value: '5' };
  // All fields are fixed, including Fee and Sequence, so that the signed transaction can be
  // compared with this object as a whole.
  const shared = { ...payment, Account: bob.address, Amount, SendMax: '11000000', Fee: '40', Sequence: 7 };
  // The only signer has a weight of 1 and the quorum is 1, so the holder's signature is enough.
  const SignerEntries = [{ SignerEntry: { Account: holder.address, SignerWeight: 1 } }];
  ledger.submit(signFor(ledger, bob.seed, { TransactionType: 'SignerListSet', SignerQuorum: 1, SignerEntries }));
  app.ledger.node.closeLedger();
  const several = askFor(shared, { multisign: true });
  // Bob's own signature wouldn't count, so his account must not be used.
  await addAccount(page, bob);
  await openLink(page, several.link);
  await page.getByText('Sign for').waitFor();
  // The payer doesn't sign, and pays with another asset than the one that arrives.
  const { Balance = 0, OwnerCount = 0 } = Object(ledger.entries.get(accountKey(bob.address)));
  // One XRP is the reserve of the account, and each object it owns adds 0.2. With a balance of 100
  // XRP and two objects, 98.6 would be available.
  const available = Number(units(Balance)) - 1 - 0.2 * OwnerCount;
  await page.getByText(`Available: ${available.toLocaleString('en', { maximumFractionDigits: 6 })} XRP`).waitFor();
  await slide(page);
  // This isn't Bob's next sequence number, so the app asks.
  await page.getByText('Sequence: 7').waitFor();
  await page.getByRole('button', { name: 'Continue' }).click();
  await enterPasscode(page);
  await shown(page, 'outcome-signed').waitFor();
  // Signing adds these two fields, so they are taken out before the rest is compared with the
  // request.
  const { Signers, SigningPubKey, ...signed } = await signedBlob(several);
  expect(signed).toEqual(shared);
  expect(Signers).toMatchObject([{ Signer: { Account: holder.address } }]);
  expect(several.reports[0]).toMatchObject({ multisigned: holder.address });
});

test('an account can need its own password, and six wrong passcodes block the signature', async () => {
  const page = await openPhone(newcomer('Everyday'));
  await addAccount(page, newcomer('Savings'), { encryptionLevel: 'Passphrase' }, 'a long password');
  const savings = askFor(payment);
  await read(page, savings);
  await chooseAccount(page, 'Savings');
  await slide(page);
  await shown(page, 'passphrase-input').fill('a wrong one');
  await pressUntil(shown(page, 'sign-button'), page.getByText('Incorrect password'));
  await page.getByRole('button', { name: 'Try again' }).click();
  await shown(page, 'passphrase-input').fill('a long password');
  // People who unlock the app with the passcode may not know this password, so the app must forget it.
  await lockApp(page);
  await shown(page, 'lock-overlay').waitFor();
  await page.keyboard.type(passcode);
  await shown(page, 'lock-overlay').waitFor({ state: 'detached' });
  await slide(page);
  expect(await shown(page, 'passphrase-input').inputValue()).toBe('');
  await shown(page, 'passphrase-input').fill('a long password');
  // The submitting view may be gone before it is noticed, so the outcome also ends the pressing.
  await pressUntil(shown(page, 'sign-button'), shown(page, 'submitting-view').or(shown(page, 'outcome-succeeded')));
  await awaitOutcome(page, 'succeeded');
  await shown(page, 'outcome-button').tap();

  await read(page, askFor(payment));
  await slide(page);
  await shown(page, 'passcode-method').waitFor();
  // Each round waits for the message to go away. Otherwise the next round would take the old
  // message for its own, and fewer than six attempts might count.
  for (let attempt = 0; attempt < 6; attempt++) {
    await page.keyboard.type('000000');
    await page.getByText('Incorrect passcode').waitFor();
    await page.getByRole('button', { name: 'Try again' }).click();
    await page.getByText('Incorrect passcode').waitFor({ state: 'detached' });
  }
  // This is the right passcode, and it must be refused all the same.
  await page.keyboard.type(passcode);
  await page.getByText('Too many failed attempts').waitFor();
});

test('the passcode still signs when a fingerprint does not open the vault', async () => {
  const page = await openPhone(newcomer('Everyday'));
  // The fingerprint itself is accepted, but the vault gives no key the first time. The replacement
  // puts the real open back during that call, so the passcode afterwards meets a working vault.
  await page.evaluate(() => {
    const { BiometricModule, CoreRepository, Vault } = window.inside;
    CoreRepository.saveSettings({ biometricMethod: 'TouchID' });
    BiometricModule.isSensorAvailable = async () => 'TouchID';
    BiometricModule.authenticate = async () => 'TouchID';
    const { open } = Vault;
    Vault.open = async () => {
      Vault.open = open;
      return undefined;
    };
  });
  await read(page, askFor(payment));
  await slide(page);
  await page.getByRole('button', { name: 'Try again' }).click();
  await enterPasscode(page);
  await awaitOutcome(page, 'succeeded');
});

test('a card signs, and people can cancel the card reader', async () => {
  const page = await openPhone(newcomer('Everyday'));
  const { address, publicKey } = await addCard(page, app.ledger);
  // The request names the account of the card, because the page also has one that signs with the
  // passcode.
  const request = askFor(payment, { signers: [address] });
  await read(page, request);
  await slide(page);
  // Cancelling and holding the wrong card both lead back to the review, so each attempt starts
  // with a new slide.
  await holdCard(page, 'Cancel');
  await shown(page, 'tangem-method').waitFor({ state: 'detached' });
  await slide(page);
  await holdCard(page, 'Small card');
  await page.getByText('This is the wrong card.').waitFor();
  await page.getByRole('button', { name: 'OK' }).click();
  await slide(page);
  // People find the card so late that the transaction has expired.
  await shown(page, 'tangem-method').waitFor();
  await page.getByRole('button', { name: 'Older card' }).waitFor();
  // These ledgers close while the reader is open, so the card arrives after the last ledger of the
  // prepared transaction. The next slide must prepare a new one.
  for (let ledger = 0; ledger < 150; ledger++) app.ledger.node.closeLedger();
  await holdCard(page, 'Older card');
  await page.getByText('nothing was signed').waitFor();
  await page.getByRole('button', { name: 'OK' }).click();
  // None of the three attempts so far may have reported a signature.
  expect(request.reports).toEqual([]);
  await slide(page);
  await holdCard(page, 'Older card');
  await awaitOutcome(page, 'succeeded');
  expect(await signedBlob(request)).toMatchObject({ Account: address, SigningPubKey: publicKey });
  expect(request.reports[0]).toMatchObject({ signmethod: 'TANGEM' });
  await shown(page, 'outcome-button').tap();

  // The card also has the regular key of another account. People get the same time to find it.
  const owner = newcomer('Owner');
  const ledger = app.ledger.node.ledger();
  ledger.submit(signFor(ledger, owner.seed, { TransactionType: 'SetRegularKey', RegularKey: address }));
  app.ledger.node.closeLedger();
  await addAccount(page, owner, { accessLevel: 'Readonly', encryptionLevel: 'None' });
  await awaitRegularKey(page, owner.address);
  const last = ledger.last.index;
  const own = askFor({ ...payment, Account: owner.address, LastLedgerSequence: last + 30 });
  await read(page, own);
  await slide(page);
  await holdCard(page, 'Older card');
  await awaitOutcome(page, 'succeeded');
  // The request allowed only 30 ledgers, but the signed number must lie more than 150 after last.
  // The app has to extend the time for a card here too, although the account isn't the card's own.
  expect((await signedBlob(own)).LastLedgerSequence).toBeGreaterThan(last + 150);
});

test('a payment is reported even if its review is closed', async () => {
  const payer = newcomer('Everyday');
  const page = await openPhone(payer);
  const request = askFor(payment);
  await read(page, request);
  await slide(page);
  await enterPasscode(page);
  // This report proves that the signature exists. Only then is the review closed, so the second
  // report has to come without it.
  await expect.poll(() => request.reports).not.toHaveLength(0);
  await page.evaluate(() => window.inside.Navigator.dismissModal('modal.ReviewTransaction'));
  // The transaction may still be on its way to the node.
  await afterEachLedger(app.ledger, () => request.reports[1]).toMatchObject({ dispatched: { result: 'tesSUCCESS' } });
});
