/**
 * The dialog of the card reader: which card people hold to the phone, and the codes that the card asks for.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { cards } from './pages/card-reader';
import { serveBuiltPage } from './support/app';
import { openBrowser } from './support/browser';

const built = serveBuiltPage('card-reader.html');
const { open } = openBrowser();

type Commands = typeof cards;

/**
 * The page sets its commands on the window object while it loads, so a command sent earlier would
 * find nothing.
 */
async function openReader(): Promise<Page> {
  const page = await open(built.url);
  await page.waitForFunction(() => 'cards' in window);
  return page;
}

/** Sends a command to the card. Returns the result, or the message of the error. */
function command(page: Page, name: keyof Commands, options = {}): Promise<unknown> {
  // Only one argument can go to the browser, so name and options travel as a pair. An error
  // becomes its message there, which lets tests compare it like a result. A name that the page
  // doesn't know gives undefined.
  return page.evaluate(
    ([name, options]) => {
      const { cards } = window as unknown as { cards: Record<string, (options: object) => Promise<unknown>> };
      return cards[name]?.(options).catch(({ message }) => message);
    },
    [name, options] as const,
  );
}

const press = (page: Page, name: string) => page.getByRole('button', { name }).tap();

/**
 * Waits until the field for this very question has the focus. Otherwise the keys could land in the
 * field of the question before.
 */
async function type(page: Page, question: string, code: string): Promise<void> {
  await page.getByLabel(question).and(page.locator(':focus')).waitFor();
  await page.keyboard.type(code);
  await press(page, 'Continue');
}

test('a card gets a wallet and an access code, and asks for the code from then on', async () => {
  const page = await openReader();
  expect(await command(page, 'scanCard')).toBe('There is no card session.');
  await command(page, 'startSession', { defaultDerivationPaths: "m/44'/144'/0'/0/0" });
  // Not awaited yet, because the command only ends after a card has been chosen. Awaiting it here
  // would block the tap that it needs. The commands below follow the same pattern.
  const scanned = command(page, 'scanCard');
  await press(page, 'New card');
  const { cardId } = (await scanned) as { cardId: string };

  const created = command(page, 'createWallet', { cardId, curve: 'secp256k1' });
  await press(page, 'New card');
  const { wallet } = (await created) as { wallet: { publicKey: string } };

  const protectedNow = command(page, 'setAccessCode', { cardId });
  await press(page, 'New card');
  await type(page, 'Choose a new access code', '1234');
  // The two codes differ, so the dialog starts over and asks for a new code again.
  await type(page, 'Type the new access code again', '1235');
  await type(page, 'Choose a new access code', '1234');
  await type(page, 'Type the new access code again', '1234');
  await protectedNow;

  // The card keeps its data when the app starts again.
  await page.reload();
  await page.waitForFunction(() => 'cards' in window);
  // The session is gone after the reload, but the card's ID and its public key from before still
  // work.
  await command(page, 'startSession');
  const signed = command(page, 'sign', { cardId, walletPublicKey: wallet.publicKey, hashes: ['AB'.repeat(32)] });
  await press(page, 'New card');
  await type(page, 'Enter the access code', '1235');
  await page.getByText('This access code is wrong.').waitFor();
  await type(page, 'Enter the access code', '1234');
  // One hash gives one signature of 128 hex digits, which are 64 bytes.
  expect(await signed).toEqual({ signatures: [expect.stringMatching(/^[0-9A-F]{128}$/)] });
});

test('a cancelled, wrong or lost card ends the command and closes the dialog', async () => {
  const page = await openReader();
  const dialog = page.getByRole('dialog');
  const endings: [message: string, end: () => Promise<unknown>][] = [
    ['The user cancelled the operation', () => press(page, 'Cancel')],
    ['The user cancelled the operation', () => page.keyboard.press('Escape')],
    ['Wrong card', () => press(page, 'Small card')],
    ['Card connection lost', () => press(page, 'Take the card away')],
    ['The card session has ended.', () => command(page, 'stopSession')],
  ];
  for (const [message, end] of endings) {
    await command(page, 'startSession');
    // The ID belongs to neither card in the dialog, so holding the small card there ends in "Wrong
    // card".
    const signed = command(page, 'sign', { cardId: 'another', walletPublicKey: '', hashes: [] });
    await dialog.waitFor();
    await end();
    expect(await signed).toBe(message);
    // The next round waits for a dialog again, and would take this one for its own if it were
    // still there.
    await dialog.waitFor({ state: 'detached' });
  }
});
