/**
 * Nobody loses a key, whenever the page dies: each change to accounts, passcode and settings is there as a whole or not
 * at all, and those that were reported as done are there.
 *
 * CRASHES sets how often the page dies.
 */
import { isDeepStrictEqual } from 'node:util';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { State, User } from './pages/crash';
import { openBrowser, servePages } from './support/browser';
import { dieWithin, random, restart, startRandom } from './support/crash';

declare const user: User;

const crashes = Number(process.env.CRASHES ?? 3);
/** Long enough for several changes; encrypting takes most of the time. */
const longestLifeMs = 1200;
const mostAccounts = 4;

const pages = servePages();
const { open } = openBrowser();
const address = () => pages.address('crash.html');

interface Change {
  name: keyof User;
  values: unknown[];
  /** Everything once it is done. */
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

/** What a look has to find: all vaults open, and none is left over. One is the passcode's. */
function whole({ minutesAutoLock, accounts }: State) {
  const addresses = Object.keys(accounts);
  const areOpen = Object.fromEntries(addresses.map((address) => [address, true]));
  return { isPasscode: true, minutesAutoLock, accounts: areOpen, vaults: 1 + 2 * addresses.length };
}

const isReady = (page: Page) => expect.poll(() => page.title(), { timeout: 60_000 }).toBe('Ready');

/** Makes changes until the page dies. Gives what was done last, and what was under way. */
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

test(`every key outlives ${crashes} crashes`, { timeout: 60_000 + crashes * 10_000 }, async () => {
  startRandom();
  let page = await restart(await open('about:blank'), address());
  // Also at the very first start, when the key of the database is made.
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
