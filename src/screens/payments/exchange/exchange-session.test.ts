/*
 * Drives ExchangeSession with a mocked market, trust line lookup and dialogs, to check that the
 * amount, the quote and the offer stay consistent when something changes while the user or the
 * node takes time. A typical run switches to paying with the token, sets an amount, lets the
 * typing pause pass so that a quote arrives, and then calls `exchange`. The dialog mocks either
 * agree at once or collect the questions, so that a test can change the balance, the price or the
 * session between two answers.
 */
import { Keyboard } from 'react-native';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { Localize } from '#/base/localize';
import { LedgerService } from '#/ledger/network/ledger-service';
import { connectApp } from '#/ledger/network/testing';
import type { LineRecord } from '#/ledger/network/trust-line-record';
import { dialogs } from '#/platform/dialogs';
import type { AlertContent } from '#/platform/dialogs/types';
import { LedgerExchange, type Quote } from '#/services/exchange/ledger-exchange';
import type { Account } from '#/storage/models/account';
import { ExchangeSession } from './exchange-session';

const address = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
const token = { issuer: 'rvYAfWj5gh67oV6fW32ZzP3Aw4Eubs59B', currency: 'USD' };

let session: ExchangeSession;

beforeEach(async () => {
  await Localize.setLocale('en');
  await connectApp();
  // There is no page in which a field could lose the focus.
  vi.spyOn(Keyboard, 'dismiss').mockReturnValue();
  // Repeats the requested amount, because `canExchange` demands that the quote is for the amount
  // on the screen. The minimum of 1 is above zero and not above the expected 1, so this quote also
  // passes the last price check.
  vi.spyOn(LedgerExchange.prototype, 'getQuote').mockImplementation(
    async (direction, amount) =>
      ({ direction, amount, offered: amount, expected: '1', minimum: '1', rate: '1', errors: [] }) as Quote,
  );
  vi.spyOn(LedgerExchange.prototype, 'getSlippage').mockResolvedValue(3);
  session = new ExchangeSession({ address, balance: 5000, ownerCount: 0, lines: [] } as unknown as Account, token);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

// `takeAll` remembers side and amount before it waits. Only if both are unchanged does it fill in
// the 7; a typed 3 stays, and a switch leaves the field empty.
test.each<[string, string, () => void]>([
  ['waits', '7', () => {}],
  ['types 3', '3', () => session.setAmount('3')],
  ['switches sides', '', () => session.switchDirection()],
])('if the user %s while "All" finds the available amount, the amount is %j', async (_, amount, act) => {
  // Switching sides and `takeAll` both look up the available amount, so several promises can be
  // waiting. All of them are answered after `act`.
  const answers: ((line: LineRecord) => void)[] = [];
  const line = () => new Promise<LineRecord>((resolve) => void answers.push(resolve));
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockImplementation(line);
  session.switchDirection();
  const filled = session.takeAll();
  act();
  for (const answer of answers) answer({ balance: '7' } as LineRecord);
  await filled;
  expect(session.amount).toBe(amount);
});

// The lookup never resolves, so the amounts can only come from the stored account: first the
// native balance, then the 7 of the stored line.
test('shows the stored amount until the node answers', () => {
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockReturnValue(new Promise(() => {}));
  const lines = [{ balance: '7', currency: { issuer: token.issuer, currencyCode: token.currency } }];
  session = new ExchangeSession({ address, balance: 5000, ownerCount: 0, lines } as unknown as Account, token);
  expect(Number(session.available)).toBeGreaterThan(4000);
  session.switchDirection();
  expect(session.available).toBe('7');
});

// With 0, the money is gone before the first check, so the offer of less is the only dialog. With
// 2, it goes while the second question is open: the first check still sees 10, the second one sees
// less, and the offer is the third dialog.
test.each([
  ['before the first question', 0],
  ['during the questions', 2],
])('offers what is left, with all of its digits, if money is spent %s', async (_, answers) => {
  const line = vi.spyOn(LedgerService, 'getFilteredAccountLine').mockResolvedValue({ balance: '10' } as LineRecord);
  const spend = () => line.mockResolvedValue({ balance: '0.1234567890123456' } as LineRecord);
  const heard: string[] = [];
  vi.spyOn(dialogs, 'alert').mockImplementation(({ message = '', buttons }) => {
    if (heard.push(message) === answers) spend();
    buttons?.at(-1)?.onPress?.();
  });
  const review = vi.spyOn(Navigator, 'showModal').mockResolvedValue(true);
  session.switchDirection();
  session.setAmount('10');
  // Longer than the typing pause of 500 ms. Without a quote for 10, `exchange` would return before
  // any check.
  await vi.advanceTimersByTimeAsync(1000);
  if (answers === 0) spend();
  await session.exchange(() => {});
  expect(heard).toHaveLength(answers + 1);
  expect(heard.at(-1)).toContain('0.1234567890123456 USD');
  expect(session.amount).toBe('0.1234567890123456');
  expect(review).not.toHaveBeenCalled();
});

/**
 * Doesn't wait for `exchange`, which stays pending until its questions are answered. Advancing by
 * 0 lets the promises run up to the first dialog.
 */
async function beginExchange(): Promise<void> {
  await session.updateAvailable();
  session.setAmount('10');
  await vi.advanceTimersByTimeAsync(1000);
  void session.exchange(() => {});
  await vi.advanceTimersByTimeAsync(0);
}

test.each([
  ['opens the review when the user has agreed to both questions', 2, 1],
  ['opens no review if the screen closes before the second answer', 1, 0],
  ['opens no review if the screen closes before the first answer', 0, 0],
])('%s', async (_, agreed, reviews) => {
  const questions: AlertContent[] = [];
  vi.spyOn(dialogs, 'alert').mockImplementation((question) => void questions.push(question));
  const show = vi.spyOn(Navigator, 'showModal').mockResolvedValue(true);
  await beginExchange();
  for (let count = 0; count < 2; count++) {
    // Closes the session before the answer is given, so a late "yes" must have no effect. With 2,
    // the loop ends before this happens.
    if (count === agreed) session.close();
    questions[count]?.buttons?.at(-1)?.onPress?.();
    await vi.advanceTimersByTimeAsync(0);
  }
  expect(show).toHaveBeenCalledTimes(reviews);
});

// The accepted quote expects 1 and has a minimum of 0.97. A new expectation of 1.25 passes, and
// the higher minimum, 1.21, counts. An expectation of exactly 0.97 still passes, but its minimum
// of 0.94 is raised to 0.97. With 0.75 there is no offer, only the message about the rate.
test.each<[string, now: Partial<Quote>, least: string | undefined, told: string[]]>([
  [
    'asks for the new minimum when the price has become better during the questions',
    { expected: '1.25', minimum: '1.21', rate: '0.125' },
    '1.21',
    [],
  ],
  [
    'asks for no less than the accepted minimum when the price has become a little worse',
    { expected: '0.97', minimum: '0.94', rate: '0.097' },
    '0.97',
    [],
  ],
  [
    'shows the new price instead of the review when it has become much worse',
    { expected: '0.75', rate: '0.075' },
    undefined,
    ['Exchange rate: 0.1 → 0.075 USD/XRP'],
  ],
  [
    'opens no review when the market can no longer take the amount',
    { errors: ['REQUESTED_LIQUIDITY_NOT_AVAILABLE'] },
    undefined,
    [],
  ],
])('%s', async (_, now, least, told) => {
  const quote: Quote = {
    direction: 'SELL',
    ...{ amount: '10', offered: '10', expected: '1', minimum: '0.97', rate: '0.1', errors: [] },
  };
  vi.mocked(LedgerExchange.prototype.getQuote).mockResolvedValue(quote);
  const heard: string[] = [];
  vi.spyOn(dialogs, 'alert').mockImplementation(({ message = '', buttons }) => {
    heard.push(message);
    // The price changes as soon as the first question appears. The session keeps the quote with
    // which it began, so only its last look at the market sees the new one.
    vi.mocked(LedgerExchange.prototype.getQuote).mockResolvedValue({ ...quote, ...now });
    buttons?.at(-1)?.onPress?.();
  });
  const show = vi.spyOn(Navigator, 'showModal').mockResolvedValue(true);
  await beginExchange();
  // Without a review there is no last call. `Object(undefined)` is then an empty object, and the
  // result is `undefined`, as `least` expects.
  const { payload } = Object(show.mock.lastCall?.[1]);
  expect(payload?.getTransaction().TakerPays.value).toBe(least);
  // The first two messages are the regular questions.
  expect(heard.slice(2)).toEqual(told);
  // An accepted price goes only into the offer, and the screen keeps the old quote. A rejected one
  // replaces the quote on the screen.
  expect(session.quote).toMatchObject(least ? quote : now);
});
