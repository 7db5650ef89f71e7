/**
 * Crashes the page at random moments, and checks that no key gets lost. Each change of accounts, passcode and settings
 * must be stored completely or not at all. A change that was reported as done must be stored.
 *
 * The environment variable CRASHES sets the number of crashes.
 */
import { isDeepStrictEqual } from 'node:util';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { State, User } from './pages/crash';
import { openBrowser, servePages } from './support/browser';
import { dieWithin, random, restart, startRandom } from './support/crash';

declare const user: User;

const crashes = Number(process.env.CRASHES ?? 3);
/** Enough time for several changes. Encryption takes most of it. */
const longestLifeMs = 1200;
const mostAccounts = 4;

const pages = servePages();
const { open } = openBrowser();
const address = () => pages.address('crash.html');

interface Change {
  name: keyof User;
  values: unknown[];
  /** The whole state after the change. */
  result: State;
}

let count = 0;

function nextChange(state: State): Change {
  const { accounts } = state;
  const entries = Object.entries(accounts);
  const [address = '', passphrase = null] = entries[random(entries.length)] ?? [];
  const value = `${++count}`;
  const kind = random(5);
  if (entries.length === 0 || (kind === 0 && entries.length < mostAccounts)) {
    const key = random(2) ? `passphrase ${value}` : null;
    return { name: 'add', values: [value, key], result: { ...state, accounts: { ...accounts, [value]: key } } };
  }
  if (kind === 1) {
    const { [address]: _, ...others } = accounts;
    return { name: 'remove', values: [address], result: { ...state, accounts: others } };
  }
  if (kind === 2 && passphrase) {
    const result = { ...state, accounts: { ...accounts, [address]: value } };
    return { name: 'changePassphrase', values: [address, passphrase, value], result };
  }
  if (kind === 3) return { name: 'saveSettings', values: [count], result: { ...state, minutesAutoLock: count } };
  return { name: 'changePasscode', values: [value], result: { ...state, passcode: value } };
}

const apply = (page: Page, { name, values }: Change) =>
  page.evaluate(([name, values]) => (user[name] as (...values: unknown[]) => Promise<unknown>)(...values), [
    name,
    values,
  ] as const);

/**
 * Returns what `user.look` must find: all vaults open, and none is left over. There is one vault for the passcode, and
 * two for each account.
 */
function whole({ minutesAutoLock, accounts }: State) {
  const addresses = Object.keys(accounts);
  const areOpen = Object.fromEntries(addresses.map((address) => [address, true]));
  return { isPasscode: true, minutesAutoLock, accounts: areOpen, vaults: 1 + 2 * addresses.length };
}

const isReady = (page: Page) => expect.poll(() => page.title(), { timeout: 60_000 }).toBe('Ready');

/**
 * Makes changes until the page crashes. Returns the state after the last finished change, and the state that the
 * interrupted change would have led to.
 */
async function live(page: Page, start: State): Promise<[done: State, underWay: State]> {
  const death = dieWithin(page, longestLifeMs).then(() => false);
  let state = start;
  for (;;) {
    const change = nextChange(state);
    const isDone = await Promise.race([apply(page, change).then(() => true), death]);
    if (!isDone) return [state, change.result];
    state = change.result;
  }
}

test(`all keys open after ${crashes} crashes`, { timeout: 60_000 + crashes * 10_000 }, async () => {
  startRandom();
  let page = await restart(await open('about:blank'), address());
  // The first crash comes during the very first start, when the key of the database is created.
  await dieWithin(page, 800);
  page = await restart(page, address());
  await isReady(page);
  let state: State = { passcode: '0', minutesAutoLock: 1, accounts: {} };
  await page.evaluate((passcode) => user.changePasscode(passcode), state.passcode);

  for (let crash = 1; crash <= crashes; crash++) {
    const [done, underWay] = await live(page, state);
    page = await restart(page, address());
    await isReady(page);
    const look = (state: State) => page.evaluate((state) => user.look(state), state);
    state = isDeepStrictEqual(await look(done), whole(done)) ? done : underWay;
    expect(await look(state), `After crash ${crash}, on the way from ${JSON.stringify(done)}`).toEqual(whole(state));
  }
});
