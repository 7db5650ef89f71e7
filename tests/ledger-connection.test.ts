/**
 * The wallet with a real connection to a ledger node, in Node and in a browser.
 */
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, onTestFinished, test } from 'vitest';
import { WebSocket } from 'ws';
import { accounts } from '../sandbox/fixtures/accounts';
import { type LedgerServer, startLedger } from '../sandbox/ledger';
import { wallet } from './pages/ledger-connection';
import { serveBuiltPage } from './support/app';
import { openBrowser } from './support/browser';

/**
 * Both environments hand the tests this same type, so each test below is written once and runs
 * against either of them.
 */
type Wallet = typeof wallet;

const { alice, bob, guard } = accounts;
const page = serveBuiltPage('ledger-connection.html');
const { open } = openBrowser();
let ledger: LedgerServer;

beforeAll(async () => {
  // Ledgers close only when a test closes them.
  ledger = await startLedger({ closeSeconds: 0 });
});
// The question mark covers a ledger that never started, where `ledger` is still undefined.
afterAll(() => ledger?.close());

/** Returns a wallet whose functions run in the page. */
function walletIn(browserPage: Page): Wallet {
  // The names come from the wallet imported here, so every function of it gets a counterpart that
  // calls the one in the page. Arguments and results cross between the two processes, so they must
  // be values that Playwright can serialise.
  const calls = Object.keys(wallet).map((name) => [
    name,
    (...values: unknown[]) => browserPage.evaluate(callWallet, { name, values }),
  ]);
  return Object.fromEntries(calls);
}
/**
 * Playwright runs this function in the page, where nothing from this module exists. Everything it
 * needs must arrive in its one argument.
 */
const callWallet = ({ name, values }: { name: string; values: unknown[] }) =>
  Object(globalThis).wallet[name](...values);

async function walletInBrowser(): Promise<Wallet> {
  const browserPage = await open(page.url, { expected: /WebSocket connection/ });
  await expect.poll(() => browserPage.title()).toBe('Ready');
  return walletIn(browserPage);
}

async function walletInNode(): Promise<Wallet> {
  Object.assign(globalThis, { WebSocket });
  return wallet;
}

describe.each([
  ['Node', walletInNode],
  ['a browser', walletInBrowser],
])('in %s', (_, openWallet) => {
  let app: Wallet;
  beforeEach(async () => {
    app = await openWallet();
    // The wallet doesn't use a node whose last ledger is old.
    ledger.node.closeLedger();
    await app.start(ledger.url);
    await expect.poll(() => app.node()).toContain('/mainnet/');
  });
  afterEach(() => app?.stop());

  /** Verifies the payment, and closes a ledger while the wallet waits for one. */
  async function verify() {
    // `verify` is called first, and the question to `app.node` has to come back before the ledger
    // closes. With `closeSeconds: 0` no other ledger would follow, so closing too early could
    // leave the wallet waiting.
    const [result] = await Promise.all([app.verify(), app.node().then(() => ledger.node.closeLedger())]);
    return result;
  }

  test('learns the reserve and the features of a network from its node', async () => {
    await expect.poll(() => app.network()).toEqual({ OwnerReserve: 0.2, hasURITokens: false, hasDefinitions: true });
    await app.switchNetwork('XAHAU');
    await expect.poll(() => app.network()).toEqual({ OwnerReserve: 0.2, hasURITokens: true, hasDefinitions: true });
  });

  test('connects to another node when one hangs up or stops answering', async () => {
    // On a busy machine, the wallet may find a node too slow and try the one after it.
    const hasLeft = (node?: string) =>
      expect.poll(async () => [node, undefined].includes(await app.node())).toBe(false);
    const first = String(await app.node());
    // Both environments share one ledger, so the refusal is lifted even if an expectation fails
    // halfway. Otherwise this node would stay closed to later tests.
    onTestFinished(() => void ledger.refused.delete(first));
    // The refusal must be in place before the connections are cut, or the wallet could go straight
    // back to the same node.
    ledger.refused.add(first);
    ledger.hangUp();
    await hasLeft(first);
    ledger.refused.delete(first);
    const second = await app.node();
    // This time no connection is cut: the wallet has to notice the silence by itself, from pings
    // that get no answer.
    ledger.node.failNext({ command: 'ping', swallow: true, times: 6 });
    await hasLeft(second);
  });

  test('makes a payment only once if the answer of the node is lost', async () => {
    const before = Number(await app.balance(bob.address));
    await app.sign(alice.seed, bob.address);
    ledger.node.failNext({ command: 'submit', drop: true });
    // `tefPAST_SEQ` says that the sequence number has been used, but not by which transaction. The
    // outcome therefore stays unknown until `verify` finds the payment in a ledger.
    expect(await app.submit()).toMatchObject({ outcome: 'unknown', engineResult: 'tefPAST_SEQ' });
    expect(await verify()).toMatchObject({ outcome: 'succeeded', code: 'tesSUCCESS', lost: [{ value: '1' }] });
    ledger.node.closeLedger();
    // The payment is worth 1, so a second one would show here as `before + 2`.
    expect(Number(await app.balance(bob.address))).toBe(before + 1);
  });

  test('reports that a payment has failed when a hook rejects it', async () => {
    await app.switchNetwork('XAHAU');
    await expect.poll(() => app.network()).toMatchObject({ hasDefinitions: true });
    await app.sign(alice.seed, guard.address);
    // The answer to the submission isn't checked, because a `tec` result is final only once it is
    // in a closed ledger.
    await app.submit();
    expect(await verify()).toMatchObject({ outcome: 'failed', code: 'tecHOOK_REJECTED' });
  });

  test('never sends a payment to another network than the one it was signed for', async () => {
    await app.sign(alice.seed, bob.address);
    await app.switchNetwork('TESTNET');
    expect(await app.submit()).toMatchObject({ outcome: 'refused' });
  });
});
