/**
 * Signs what the review shows, with the passcode, and waits for the ledger.
 */
import type { Page } from 'playwright-core';
import type { LedgerServer } from '../../sandbox/ledger';
import { passcode } from './new-user';
import { drag } from './touch';

const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });

/** Ends with the question for the passcode, or for what the account has in its place. */
export async function acceptReview(page: Page, question = 'passcode-method'): Promise<void> {
  await shown(page, 'fee-picker').waitFor();
  const thumb = shown(page, 'accept-button');
  await thumb.scrollIntoViewIfNeeded();
  const box = await thumb.boundingBox();
  if (!box) throw new Error('There is no slide.');
  const start = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  await drag(page, start, { x: 370, y: start.y });
  await shown(page, question).waitFor();
}

/** Ends with a press on the button of the result. */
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
  await shown(page, 'submitting-view').or(outcome).waitFor();
  // In its own time that takes longer than a test wants to wait.
  ledger.node.closeLedger();
  await outcome.waitFor();
  await shown(page, 'outcome-button').tap();
  await outcome.waitFor({ state: 'detached' });
}
