/**
 * Tests the last check before a payment: what has changed since the summary was shown, by how much, and whether people
 * are asked about it.
 */
import { Keyboard } from 'react-native';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { LedgerService } from '#/ledger/network/ledger-service';
import { connectApp } from '#/ledger/network/testing';
import { BigNumber } from '#/platform/decimal';
import { dialogs } from '#/platform/dialogs';
import type { Rate } from '#/screens/components/use-currency-rate';
import { ResolverService } from '#/services/resolver-service';
import { findNews } from './second-look';
import { SendSession } from './send-session';

/**
 * Bob is paid in each case. Carol issues the token in the cases that have an `issuerFee`.
 */
const bob = 'rMBPiX9d2JDyHxrsg8aYo7BzGgSAhF3uCW';
const carol = 'rGKa5EPTTA3grAiE9A8R3nuMDYQvezusgz';

beforeEach(async () => {
  await connectApp();
  vi.spyOn(Keyboard, 'dismiss').mockReturnValue();
});
// Brings back the real clock and the real methods, so that no case hears the mocks of the one
// before.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * An answer that never comes. The check has to give up on it by itself.
 */
const never = () => new Promise<never>(() => {});
const fails = () => Promise.reject(new Error('offline'));
/**
 * Makes a function that resolves with the value. The table holds functions instead of promises, so
 * nothing resolves or fails before its case runs.
 */
const is =
  <Value>(value: Value) =>
  async () =>
    value;

/** The values in the summary, and the new ones that the last check gets. */
interface Moved {
  /** In whole units. */
  amount?: string;
  /**
   * `before` is the price in the summary. `now` runs when the check renews the rate.
   */
  rate?: [before: number, now: () => Promise<number>];
  /** The price at which people have typed a worth instead of an amount. */
  typedAt?: number;
  /** The fee of the token's issuer, in percent. Without it, the payment is in the native asset. */
  issuerFee?: [before: number | undefined, now: () => Promise<number | undefined>];
  /** In drops. The payment keeps its old cost as long as that is enough. */
  cost?: () => Promise<number>;
  danger?: () => Promise<string>;
  /** The network fee that the summary has after people have read the first question. */
  feeBehind?: string;
}

// The last column lists parts of the texts that people see, in their order. With the usual 200
// units, a price of 0.5 reads as 100 USD and 0.625 as 125 USD. For 0.02 units, 0.5 and 0.6 give
// 0.01 and 0.012, which both read as 0.01, so nobody is asked. Costs are in drops: 12 drops are
// 0.000012 XRP.
test.each<[string, Moved, asked: string[]]>([
  ['nothing has changed', {}, []],
  ['the price is hardly higher', { rate: [0.5, is(0.502)] }, []],
  ['the price is higher by a quarter', { rate: [0.5, is(0.625)] }, ['Amount: ~ 100 USD → ~ 125 USD']],
  ['the price is higher, but the worth reads the same', { amount: '0.02', rate: [0.5, is(0.6)] }, []],
  ['the price is lower by a quarter', { rate: [0.5, is(0.375)] }, []],
  ['the worth was typed, and is hardly lower', { typedAt: 0.5, rate: [0.5, is(0.498)] }, []],
  ['the worth was typed, and is lower', { typedAt: 0.5, rate: [0.5, is(0.375)] }, ['~ 100 USD → ~ 75 USD']],
  ['the worth was typed, and the summary shows less', { typedAt: 0.5, rate: [0.4, is(0.4)] }, ['~ 100 USD → ~ 80 USD']],
  ['the worth was typed, and its price is unknown now', { typedAt: 0.5, rate: [0.5, is(0)] }, []],
  ['the price is unknown now', { rate: [0.5, is(0)] }, []],
  ['the price does not come in time', { rate: [0.5, never] }, []],
  ['the cost is higher', { cost: is(13) }, ['Ledger & Service Fees: 0.000012 XRP → 0.000013 XRP']],
  [
    'the cost is higher, and rises again during the question',
    { cost: is(13), feeBehind: '5000' },
    ['0.000012 XRP → 0.000013 XRP', '0.000013 XRP → 0.005 XRP'],
  ],
  ['the cost can not be loaded', { cost: fails }, []],
  ['the cost does not come in time', { cost: never }, []],
  ["the issuer's fee is higher", { issuerFee: [0.2, is(2)] }, ['Issuer fee: 0.2 % → 2 %']],
  ["the issuer's fee is new", { issuerFee: [undefined, is(2)] }, ['Issuer fee: 0 % → 2 %']],
  ["the issuer's fee is lower", { issuerFee: [0.2, is(0.1)] }, []],
  ["the issuer's fee is gone", { issuerFee: [0.2, is(undefined)] }, []],
  ["the issuer's fee can not be loaded", { issuerFee: [0.2, fails] }, []],
  [
    'the price and the cost are higher, and the recipient is a scam',
    { rate: [0.5, is(0.625)], cost: is(5000), danger: is('CONFIRMED') },
    [
      'Amount: ~ 100 USD → ~ 125 USD\nLedger & Service Fees: 0.000012 XRP → 0.005 XRP',
      AppScreens.Overlay.FlaggedDestination,
    ],
  ],
  ['the recipient is a scam', { danger: is('CONFIRMED') }, [AppScreens.Overlay.FlaggedDestination]],
  ['the facts about the recipient can not be loaded', { danger: fails }, ['Unable to get recipient account info']],
  ['the facts about the recipient do not come in time', { danger: never }, ['Unable to get recipient account info']],
])('the last check before a payment asks only what is necessary: %s', async (_, moved, asked) => {
  // The defaults describe a payment without news: the new cost of 12 drops equals the fee that the
  // session gets below, and nothing is known against the recipient.
  const { amount = '200', rate, typedAt, issuerFee, cost = is(12), danger = is('UNKNOWN'), feeBehind } = moved;
  const session = new SendSession({ amount });
  // Toasts, questions and overlays go into one list, so the test also checks the order between
  // them.
  const heard: string[] = [];
  vi.spyOn(dialogs, 'toast').mockImplementation((text) => void heard.push(text));
  // Answers each question at once with its last button. `feeBehind` has to be set before that,
  // because `agree` reads the cost again right after the answer. The first question is then about
  // 12 → 13 drops and the second about 13 → 5000. After that the fee stays the same, and the
  // questions end.
  vi.spyOn(dialogs, 'alert').mockImplementation(({ message = '', buttons }) => {
    heard.push(message);
    if (feeBehind) session.selectedFee = { type: 'LOW', value: feeBehind };
    buttons?.at(-1)?.onPress?.();
  });
  // Continues in spite of the warning. The concern then counts as accepted, so it isn't shown
  // twice.
  vi.spyOn(Navigator, 'showOverlay').mockImplementation(async (...shown: unknown[]) => {
    heard.push(String(shown[0]));
    Object(shown[1]).onContinue();
    return true;
  });
  vi.spyOn(LedgerService, 'getAccountTransferRate').mockImplementation(issuerFee?.[1] ?? never);
  // The limit of 1000 has room for the 200 that are paid, so the cases with a token raise no other
  // concern.
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockResolvedValue({ balance: '0', limit: '1000' } as never);
  // Waits for `danger` inside, so that a failing or endless answer makes the whole request fail or
  // hang.
  const advise = async () => ({ exist: true, danger: await danger() });
  vi.spyOn(ResolverService, 'getAccountAdvisoryInfo').mockImplementation(advise);

  session.destination = { name: '', address: bob };
  session.selectedFee = { type: 'LOW', value: '12' };
  if (issuerFee) {
    session.token = { currency: 'USD', issuer: carol };
    session.issuerFee = issuerFee[0];
  }
  // Only the rate that is passed to `findNews` gets a `renew` that answers. A typed price is just
  // the value to compare with: typed at 0.5 and renewed at 0.4, the worth goes from 100 to 80 USD.
  const priceOf = (price: number): Rate => ({ rate: price, code: 'USD', renew: never });
  session.typedAt = typedAt ? priceOf(typedAt) : undefined;
  // Isn't awaited yet. Where an answer never comes, the promise settles only after the clock has
  // moved on.
  const news = findNews(session, {
    rate: rate && { ...priceOf(rate[0]), renew: async () => priceOf(await rate[1]()) },
    renewCost: async () => new BigNumber(await cost()),
  });
  // Longer than the check waits for late answers.
  await vi.advanceTimersByTimeAsync(20_000);
  // Without news there is no function to call, and the payment goes on. Otherwise the call asks
  // the questions, and its result says whether people still want to pay.
  const isGoingOn = (await (await news)?.()) ?? true;
  // Compares the whole list, so a question too many fails the test just like a missing one.
  expect(heard).toEqual(asked.map((text) => expect.stringContaining(text)));
  // People who agree to everything don't have to slide again.
  expect(isGoingOn).toBe(!asked.some((text) => text.startsWith('Unable')));
});
