/**
 * From a request to the ledger: what the page shows is what reaches it.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { AccountLib } from '#/ledger/account';
import { accounts, type KnownAccount } from '../sandbox/fixtures/accounts';
import { signFor } from '../sandbox/ledger/signer';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { becomeUser, passcode } from './support/new-user';
import { drag } from './support/touch';

const app = serveInside();
const { open } = openBrowser();
const { bob } = accounts;

type Request = ReturnType<typeof app.backend.createRequest>;
const payment = { TransactionType: 'Payment', Destination: bob.address, Amount: '1250000' };

/** Someone with 100 XRP. */
function newcomer(name: string): KnownAccount & { seed: string } {
  const { address = '', secret } = AccountLib.generate.familySeed();
  app.ledger.node.fund(address);
  return { address, seed: secret.familySeed ?? '', name };
}

async function openPhone(...known: KnownAccount[]): Promise<Page> {
  const page = await open(app.url, { permissions: ['notifications'] });
  await becomeUser(page);
  for (const account of known) await addAccount(page, account);
  return page;
}

const askFor = (json: object, options = {}): Request =>
  app.backend.createRequest({ request_json: { ...json }, submit: true, ...options });

const openLink = (page: Page, link: string) =>
  page.evaluate((detail) => window.dispatchEvent(new CustomEvent('kelvo:open-link', { detail })), link);

const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });

/** Opens the request. Gives what can be read of it once it is complete. */
async function read(page: Page, { link }: Request): Promise<string> {
  await openLink(page, link);
  await shown(page, 'fee-picker').waitFor();
  return shown(page, 'review-transaction-modal').innerText();
}

async function slide(page: Page): Promise<void> {
  const thumb = shown(page, 'accept-button');
  await thumb.scrollIntoViewIfNeeded();
  // After a slide it takes a moment to come back.
  await expect.poll(async () => (await thumb.boundingBox())?.x).toBeLessThan(50);
  const box = await thumb.boundingBox();
  if (!box) throw new Error('There is no slide.');
  const start = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  await drag(page, start, { x: 370, y: start.y });
}

async function chooseAccount(page: Page, label: string): Promise<void> {
  await shown(page, 'account-picker').tap();
  await page.getByRole('radio').filter({ hasText: label }).tap();
}

async function enterPasscode(page: Page): Promise<void> {
  await shown(page, 'passcode-method').waitFor();
  await page.keyboard.type(passcode);
}

/** The ledger closes in its own time, which is longer than a test wants to wait. */
async function awaitOutcome(page: Page, kind: string): Promise<void> {
  await shown(page, 'submitting-view')
    .or(shown(page, `outcome-${kind}`))
    .waitFor();
  app.ledger.node.closeLedger();
  await shown(page, `outcome-${kind}`).waitFor();
}

async function signedBlob({ reports }: Request) {
  await expect.poll(() => reports).not.toHaveLength(0);
  return AccountLib.binary.decode(String(reports[0]?.signed_blob));
}

const units = (drops: unknown) => String(Number(drops) / 1_000_000);

const transactionsOf = ({ address }: KnownAccount) =>
  [...app.ledger.node.ledger().transactions.values()].filter(({ tx }) => tx.Account === address);

test('a link is read, signed, paid and reported', async () => {
  const payer = newcomer('Everyday');
  const page = await openPhone(payer);
  const request = askFor(payment, { custom_instruction: 'Two loaves' });
  const text = await read(page, request);
  await slide(page);
  await enterPasscode(page);
  await awaitOutcome(page, 'succeeded');

  const { Account, Destination, Amount, Fee } = await signedBlob(request);
  expect(Account).toBe(payer.address);
  for (const part of [payer.address, Destination, `${units(Amount)} XRP`, `0.0000${Fee} XRP`, 'Two loaves']) {
    expect(text).toContain(part);
  }
  await expect.poll(() => request.reports[1]).toMatchObject({ dispatched: { result: 'tesSUCCESS' } });
  expect(transactionsOf(payer)).toHaveLength(1);
  await shown(page, 'outcome-button').tap();
  await shown(page, 'tab-Home').waitFor();
});

/** From now on the key waits until the given function is called. */
async function slowDownVault(page: Page): Promise<() => Promise<void>> {
  await page.evaluate(() => {
    const { Vault } = window.inside;
    const { open } = Vault;
    const gate = new Promise((resolve) => Object.assign(window, { letKeyThrough: resolve }));
    Vault.open = async (...vault) => {
      await gate;
      return open(...vault);
    };
  });
  return () => page.evaluate(() => Object(window).letKeyThrough());
}

test('what was given up leaves nothing behind', async () => {
  const [first, second] = [newcomer('First'), newcomer('Second')];
  app.backend.state.serviceFee = '2000';
  const page = await openPhone(first, second);
  const request = askFor(payment);
  await read(page, request);
  await slide(page);
  await shown(page, 'passcode-method').waitFor();
  await shown(page, 'cancel-button').tap();

  const letKeyThrough = await slowDownVault(page);
  await page.screenshot({ path: '/tmp/shots/rv-cancel.png' });
  await slide(page).catch(async (e) => { await page.screenshot({ path: '/tmp/shots/rv-cancel2.png' }); throw e; });
  await enterPasscode(page);
  await shown(page, 'cancel-button').tap();
  await letKeyThrough();

  // With another account, which has another number.
  await chooseAccount(page, 'Second');
  await slide(page);
  await enterPasscode(page);
  await awaitOutcome(page, 'succeeded');
  app.backend.state.serviceFee = '0';

  const { Account, Sequence } = await signedBlob(request);
  expect({ Account, Sequence }).toEqual({ Account: second.address, Sequence: expect.any(Number) });
  const announced = app.backend.log.filter(({ call }) => call === 'POST /signed-tx-blob');
  expect(announced).toHaveLength(1);
  expect(AccountLib.binary.decode(String(announced[0]?.body.feeblob))).toMatchObject({ Amount: '2000' });
  expect(transactionsOf(first)).toEqual([]);
});

test('a code that is finished twice pays once', async () => {
  const payer = newcomer('Everyday');
  const page = await openPhone(payer);
  const request = askFor(payment);
  await read(page, request);
  const letKeyThrough = await slowDownVault(page);
  await slide(page);
  await enterPasscode(page);
  await page.keyboard.press('Backspace');
  await page.keyboard.type(passcode.slice(-1));
  await letKeyThrough();
  await awaitOutcome(page, 'succeeded');
  await expect.poll(() => request.reports).toHaveLength(2);
  expect(transactionsOf(payer)).toHaveLength(1);
});

test('the lock lies over everything, and what was opened meanwhile waits for the signature', async () => {
  const page = await openPhone(newcomer('Everyday'));
  const request = askFor(payment);
  await read(page, request);
  await slide(page);
  await shown(page, 'passcode-method').waitFor();
  await page.evaluate(() => {
    window.inside.CoreRepository.saveSettings({ lastUnlockedTimestamp: 0 });
    for (const value of ['hidden', 'visible']) {
      Object.defineProperty(document, 'visibilityState', { value, configurable: true });
      document.dispatchEvent(new Event('visibilitychange', { bubbles: true }));
    }
  });
  await shown(page, 'lock-overlay').waitFor();
  await openLink(page, `xrpl:${bob.address}?amount=5&network=TESTNET`);
  app.backend.push(askFor(payment), true);
  await page.keyboard.type(passcode);
  await shown(page, 'lock-overlay').waitFor({ state: 'detached' });

  expect(await shown(page, 'passcode-method').isVisible()).toBe(true);
  await page.keyboard.type(passcode);
  await awaitOutcome(page, 'succeeded');
  expect((await signedBlob(request)).Destination).toBe(bob.address);
  await page.getByText('Switch network').first().waitFor();
});

test('an answer that is lost is no failure, and nobody pays twice', async () => {
  const payer = newcomer('Everyday');
  const page = await openPhone(payer);
  await read(page, askFor(payment));
  app.ledger.node.failNext({ command: 'submit', drop: true });
  await slide(page);
  await enterPasscode(page);
  await expect.poll(() => transactionsOf(payer)).toHaveLength(1);
  await awaitOutcome(page, 'succeeded');
  await shown(page, 'outcome-button').tap();

  await read(page, askFor(payment));
  app.ledger.node.failNext({ command: 'submit', lose: true });
  await slide(page);
  await shown(page, 'passcode-method').waitFor();
  await page.clock.install();
  await page.keyboard.type(passcode);
  await page.getByText('Verifying').waitFor();
  await page.clock.fastForward(31_000);
  await shown(page, 'outcome-unconfirmed').waitFor();
});

test('a failure in the ledger is told with its code, to the requester too', async () => {
  const page = await openPhone(newcomer('Everyday'));
  const request = askFor({ TransactionType: 'NFTokenBurn', NFTokenID: '0'.repeat(64) });
  await read(page, request);
  await slide(page);
  await enterPasscode(page);
  await awaitOutcome(page, 'failed');
  const text = await shown(page, 'outcome-failed').innerText();
  await expect.poll(() => request.reports).toHaveLength(2);
  const { result } = Object(request.reports[1]?.dispatched);
  expect(result).toMatch(/^tec/);
  expect(text).toContain(result);
});

test('a request for another network begins anew with each switch', async () => {
  const payer = newcomer('Everyday');
  app.ledger.node.fund(payer.address, 100, 'TESTNET');
  const page = await openPhone(payer);
  await page.evaluate(() => window.inside.CoreRepository.saveSettings({ developerMode: true }));
  const request = askFor(payment, { force_network: 'TESTNET' });
  await openLink(page, request.link);
  await shown(page, 'switch-network-button').tap();
  await page.getByRole('button', { name: 'Switch', exact: true }).tap();
  await shown(page, 'fee-picker').waitFor();
  await slide(page);
  await shown(page, 'passcode-method').waitFor();

  const switchTo = (key: string) =>
    page.evaluate(async (key) => {
      const { NetworkRepository, NetworkService } = window.inside;
      const network = NetworkRepository.findOne({ key });
      if (network) await NetworkService.switchNetwork(network);
    }, key);
  await switchTo('MAINNET');
  await shown(page, 'switch-network-button').waitFor();
  await shown(page, 'passcode-method').waitFor({ state: 'detached' });
  expect(request.reports).toEqual([]);
  expect(transactionsOf(payer)).toEqual([]);
});

test('one account signs for another by its regular key, and as one of several', async () => {
  const [owner, holder] = [newcomer('Owner'), newcomer('Holder')];
  const ledger = app.ledger.node.ledger();
  ledger.submit(signFor(ledger, owner.seed, { TransactionType: 'SetRegularKey', RegularKey: holder.address }));
  app.ledger.node.closeLedger();
  const page = await openPhone(holder);
  await addAccount(page, owner, { accessLevel: 'Readonly', encryptionLevel: 'None' });
  const isKnown = (address: string) =>
    page.evaluate((address) => Boolean(window.inside.AccountRepository.findOne({ address })?.regularKey), address);
  await expect.poll(() => isKnown(owner.address)).toBe(true);

  const own = askFor({ ...payment, Account: owner.address });
  await read(page, own);
  await slide(page);
  await enterPasscode(page);
  await awaitOutcome(page, 'succeeded');
  expect(await signedBlob(own)).toMatchObject({ Account: owner.address });
  await shown(page, 'outcome-button').tap();

  const shared = { ...payment, Account: bob.address, Fee: '40', Sequence: 7 };
  const several = askFor(shared, { multisign: true, signers: [holder.address] });
  await openLink(page, several.link);
  await page.getByText('Sign for').waitFor();
  await slide(page);
  await enterPasscode(page);
  await shown(page, 'outcome-signed').waitFor();
  const { Signers, SigningPubKey, ...signed } = await signedBlob(several);
  expect(signed).toEqual(shared);
  expect(Signers).toMatchObject([{ Signer: { Account: holder.address } }]);
  expect(several.reports[0]).toMatchObject({ multisigned: holder.address });
});

test('a password of its own, and six wrong passcodes', async () => {
  const page = await openPhone(newcomer('Everyday'));
  await addAccount(page, newcomer('Savings'), { encryptionLevel: 'Passphrase' }, 'a long password');
  const savings = askFor(payment);
  await read(page, savings);
  await chooseAccount(page, 'Savings');
  await slide(page);
  await shown(page, 'passphrase-input').fill('a wrong one');
  await shown(page, 'sign-button').tap();
  await page.getByText('Incorrect password').waitFor();
  await page.getByRole('button', { name: 'Try again' }).tap();
  await shown(page, 'passphrase-input').fill('a long password');
  await shown(page, 'sign-button').tap();
  await awaitOutcome(page, 'succeeded');
  await shown(page, 'outcome-button').tap();

  await read(page, askFor(payment));
  await slide(page);
  await shown(page, 'passcode-method').waitFor();
  for (let attempt = 0; attempt < 6; attempt++) {
    await page.keyboard.type('000000');
    await page.getByText('Incorrect passcode').waitFor();
    await page.getByRole('button', { name: 'Try again' }).tap();
    await page.getByText('Incorrect passcode').waitFor({ state: 'detached' });
  }
  await page.keyboard.type(passcode);
  await page.getByText('Too many failed attempts').waitFor();
});
