/**
 * Signs the transaction that the review shows, with the passcode, and waits for the ledger.
 */
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import type { LedgerServer } from '../../sandbox/ledger';
import { passcode } from './new-user';
import { drag } from './touch';

const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });

/**
 * Accepts the review, and waits until the app asks for the passcode. `question` is the test id of another question, for
 * accounts that are protected differently.
 */
export async function acceptReview(page: Page, question = 'passcode-method'): Promise<void> {
  await shown(page, 'fee-picker').waitFor();
  await slideToAccept(page);
  await shown(page, question).waitFor();
}

/**
 * Slides until the review is accepted. Parts that load late may move the button away from the finger, and a slide then
 * misses it. Once accepted, a spinner takes the place of the button.
 */
export async function slideToAccept(page: Page): Promise<void> {
  const thumb = shown(page, 'accept-button');
  await thumb.waitFor();
  await expect
    .poll(async () => {
      if (await thumb.isVisible()) await slide(page, thumb);
      return thumb.isVisible();
    })
    .toBe(false);
}

export async function slide(page: Page, thumb: Locator): Promise<void> {
  await thumb.scrollIntoViewIfNeeded();
  const box = await thumb.boundingBox();
  if (!box) throw new Error('There is no slide.');
  const start = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  await drag(page, start, { x: 370, y: start.y });
}

/** Signs, waits for success, and presses the button of the result. */
export async function signReview(page: Page, ledger: LedgerServer): Promise<void> {
  await acceptReview(page);
  await confirmReview(page, ledger);
}

export async function confirmReview(page: Page, ledger: LedgerServer): Promise<void> {
  await page.keyboard.type(passcode);
  await awaitSuccess(page, ledger);
}

export async function awaitSuccess(page: Page, ledger: LedgerServer): Promise<void> {
  const outcome = shown(page, 'outcome-succeeded');
  // "Verifying" means that a node has the transaction. A ledger that closes earlier can't include it.
  await shown(page, 'submitting-view').getByText('Verifying').or(outcome).waitFor();
  // A ledger that closes by itself would take longer than a test should wait.
  ledger.node.closeLedger();
  await outcome.waitFor();
  await shown(page, 'outcome-button').tap();
  await outcome.waitFor({ state: 'detached' });
}

/** Moves the app's clock forward until the app stops waiting for the transaction. */
export async function awaitUnconfirmed(page: Page): Promise<void> {
  const outcome = shown(page, 'outcome-unconfirmed');
  await page.getByText('Verifying').or(outcome).first().waitFor();
  await passTimeUntil(page, outcome);
}

/**
 * Moves the app's clock forward until something appears because the app has searched in vain. This may take several
 * jumps: after one, the app may believe that the phone was asleep, and wait again.
 */
export async function passTimeUntil(page: Page, outcome: Locator): Promise<void> {
  await expect
    .poll(async () => {
      await page.clock.fastForward(31_000);
      return outcome.waitFor({ timeout: 3000 }).then(
        () => true,
        () => false,
      );
    })
    .toBe(true);
}

/**
 * Closes a ledger and looks, until the assertion behind it holds. Does so once a second, because the app asks the node after
 * each ledger, and no more often than nodes allow.
 */
export const afterEachLedger = <Seen>({ node }: LedgerServer, look: () => Seen) =>
  expect.poll(
    () => {
      node.closeLedger();
      return look();
    },
    { interval: 1000 },
  );
