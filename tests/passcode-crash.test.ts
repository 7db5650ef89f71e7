/**
 * Crashes the page between any two writes to the disk. Afterwards, one passcode must open everything. This is tried
 * while the first passcode is stored, while an installation of the first release is updated, while the app is unlocked,
 * and while the passcode changes.
 *
 * The environment variable ROUNDS sets how often all of this is repeated.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { Devices } from '../sandbox/backend/devices';
import { openBrowser } from './support/browser';
import { restart } from './support/crash';
import { serveInside } from './support/inside';
import { install } from './support/installation';
import { passcode } from './support/new-user';
import { emptyPage } from './support/storage';
import { holdPasscode } from './support/wallet';

const rounds = Number(process.env.ROUNDS ?? 1);
const newPasscode = '918273';

const app = serveInside();
const { open } = openBrowser();

const lock = (page: Page) => page.getByTestId('lock-overlay');

async function openLocked(page: Page): Promise<void> {
  await install(page, 'first-release');
  await page.goto(app.url);
  await lock(page).waitFor();
}

interface Moment {
  /** `page` is an empty page with the address of the app. */
  prepare(page: Page): Promise<unknown>;
  act(page: Page): Promise<unknown>;
}

const moments: Record<string, Moment> = {
  'the first choice of a passcode': {
    async prepare(page) {
      await page.evaluate(() => indexedDB.deleteDatabase('kelvo'));
      await page.goto(app.url);
      await page.getByTestId('start-button').waitFor();
    },
    act: (page) => page.evaluate((digits) => window.inside.CoreRepository.setPasscode(digits), passcode),
  },
  'the update from the first release': {
    prepare: (page) => install(page, 'first-release'),
    async act(page) {
      await page.goto(app.url);
      await lock(page).waitFor();
    },
  },
  'an unlock': {
    prepare: openLocked,
    async act(page) {
      await page.keyboard.type(passcode);
      await lock(page).waitFor({ state: 'detached' });
    },
  },
  'a change of the passcode': {
    async prepare(page) {
      await openLocked(page);
      await holdPasscode(page);
    },
    act: (page) => page.evaluate((digits) => window.inside.AccountRepository.changePasscode(digits), newPasscode),
  },
};

/** Runs in the page. Lets it write `left` times, and blocks it at the next write. */
function limitWrites(left: number): void {
  const { commit } = IDBTransaction.prototype;
  let count = 0;
  IDBTransaction.prototype.commit = function () {
    if (count++ === left) {
      console.log('stuck');
      for (;;);
    }
    commit.call(this);
  };
}

/** Returns `true` if the action was completed. Otherwise the page was blocked, and has crashed. */
async function actUntil(page: Page, { act }: Moment, writes: number): Promise<boolean> {
  const session = await page.context().newCDPSession(page);
  // The write that blocks the page may also belong to the start of the app.
  const stuck = page.waitForEvent('console', (message) => message.text() === 'stuck').then(() => false);
  stuck.catch(() => {});
  await page.addInitScript(limitWrites, writes);
  await page.evaluate(limitWrites, writes);
  const end = act(page).then(() => true);
  end.catch(() => {});
  if (await Promise.race([end, stuck])) return true;
  const death = page.waitForEvent('crash');
  session.send('Page.crash').catch(() => {});
  await death;
  return false;
}

/** Returns the passcodes that the app accepts, each with whether it opens all vaults that it should. */
const look = (page: Page) =>
  page.evaluate(
    async (passcodes) => {
      const { AccountRepository, CoreRepository, Vault } = window.inside;
      const found: [passcode: string, opensAll: boolean][] = [];
      for (const passcode of passcodes) {
        const hash = await CoreRepository.checkPasscode(passcode);
        if (!hash) continue;
        const accounts = AccountRepository.findBy('encryptionLevel', 'Passcode');
        const contents = accounts.map(({ publicKey = '' }) => Vault.open(publicKey, hash));
        found.push([passcode, (await Promise.all(contents)).every(Boolean)]);
      }
      return found;
    },
    [passcode, newPasscode],
  );

const patience = { timeout: 60_000 * (1 + rounds) };

test.each(Object.keys(moments))('one passcode opens everything after a crash during %s', patience, async (name) => {
  const moment = moments[name] as Moment;
  app.ledger.node.isPaused = true;
  let page = await open(emptyPage(app.url), { expected: /ERR_CONNECTION_REFUSED/ });
  for (let round = 0; round < rounds; round++) {
    let isOver = false;
    for (let writes = 0; !isOver; writes++) {
      // The backend would refuse an installation that registers for the second time.
      app.backend.state.devices = new Devices();
      await moment.prepare(page);
      isOver = await actUntil(page, moment, writes);
      page = await restart(page, app.url);
      const start = page.getByTestId('start-button');
      await lock(page).or(page.getByTestId('tab-Home')).or(start).first().waitFor();
      // Nothing depends on the first passcode yet, so people choose a new one.
      if (await start.isVisible()) {
        await page.evaluate((digits) => window.inside.CoreRepository.setPasscode(digits), newPasscode);
      }
      expect(await look(page), `After ${writes} writes`).toEqual([[expect.any(String), true]]);
      await page.goto(emptyPage(app.url));
    }
  }
});
