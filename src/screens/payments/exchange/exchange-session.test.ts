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
  // There is no page.
  vi.spyOn(Keyboard, 'dismiss').mockReturnValue();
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

test.each<[string, () => void, string]>([
  ['waits', () => {}, '7'],
  ['types', () => session.setAmount('3'), '3'],
  ['switches sides', () => session.switchDirection(), ''],
])('"All" of a token is filled in for who %s meanwhile', async (_, act, amount) => {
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

test('what can be spent is told from the record until the node answers', () => {
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockReturnValue(new Promise(() => {}));
  const lines = [{ balance: '7', currency: { issuer: token.issuer, currencyCode: token.currency } }];
  session = new ExchangeSession({ address, balance: 5000, ownerCount: 0, lines } as unknown as Account, token);
  expect(Number(session.available)).toBeGreaterThan(4000);
  session.switchDirection();
  expect(session.available).toBe('7');
});

test('the message about the limit names the available amount to its last digit', async () => {
  const question = vi.spyOn(dialogs, 'alert').mockReturnValue();
  session.setAmount('10');
  await vi.advanceTimersByTimeAsync(1000);
  session.available = '0.1234567890123456';
  void session.exchange(() => {});
  await vi.advanceTimersByTimeAsync(0);
  expect(question.mock.lastCall?.[0].message).toContain('0.1234567890123456');
});

async function beginExchange(): Promise<void> {
  await session.findAvailable();
  session.setAmount('10');
  await vi.advanceTimersByTimeAsync(1000);
  void session.exchange(() => {});
  await vi.advanceTimersByTimeAsync(0);
}

test.each([
  ['both questions', 2, 1],
  ['the second one when the screen has gone', 1, 0],
  ['the first one when the screen has gone', 0, 0],
])('who agrees to %s: %#', async (_, agreed, reviews) => {
  const questions: AlertContent[] = [];
  vi.spyOn(dialogs, 'alert').mockImplementation((question) => void questions.push(question));
  const show = vi.spyOn(Navigator, 'showModal').mockResolvedValue(true);
  await beginExchange();
  for (let count = 0; count < 2; count++) {
    if (count === agreed) session.close();
    questions[count]?.buttons?.at(-1)?.onPress?.();
    await vi.advanceTimersByTimeAsync(0);
  }
  expect(show).toHaveBeenCalledTimes(reviews);
});

test.each<[string, now: Partial<Quote>, least: string | undefined, told: string[]]>([
  ['a quarter, for the better', { expected: '1.25', minimum: '1.21', rate: '0.125' }, '1.21', []],
  ['no more than was accepted', { expected: '0.97', minimum: '0.94', rate: '0.097' }, '0.97', []],
  ['a quarter, for the worse', { expected: '0.75', rate: '0.075' }, undefined, ['Exchange rate: 0.1 → 0.075 USD/XRP']],
  ['more than the market can give', { errors: ['REQUESTED_LIQUIDITY_NOT_AVAILABLE'] }, undefined, []],
])('while the questions were open the price has changed by %s: %#', async (_, now, least, told) => {
  const quote: Quote = {
    direction: 'SELL',
    ...{ amount: '10', offered: '10', expected: '1', minimum: '0.97', rate: '0.1', errors: [] },
  };
  vi.mocked(LedgerExchange.prototype.getQuote).mockResolvedValue(quote);
  const heard: string[] = [];
  vi.spyOn(dialogs, 'alert').mockImplementation(({ message = '', buttons }) => {
    heard.push(message);
    vi.mocked(LedgerExchange.prototype.getQuote).mockResolvedValue({ ...quote, ...now });
    buttons?.at(-1)?.onPress?.();
  });
  const show = vi.spyOn(Navigator, 'showModal').mockResolvedValue(true);
  await beginExchange();
  const { payload } = Object(show.mock.lastCall?.[1]);
  expect(payload?.getTransaction().TakerPays.value).toBe(least);
  expect(heard.slice(2)).toEqual(told);
  expect(session.quote).toMatchObject(least ? quote : now);
});
