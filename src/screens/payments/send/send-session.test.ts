import { Keyboard } from 'react-native';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { connectApp, networkOf } from '#/ledger/network/testing';
import { BigNumber } from '#/platform/decimal';
import { dialogs } from '#/platform/dialogs';
import type { Rate } from '#/screens/components/use-currency-rate';
import { ResolverService } from '#/services/resolver-service';
import { SigningRun } from '#/services/signing/signing-run';
import { AccountRepository } from '#/storage/repositories';
import { lookAgain } from './second-look';
import { SendSession } from './send-session';

const alice = 'rwN63U6tC4Kp181osbRoFywJurKsG8FDrb';
const bob = 'rMBPiX9d2JDyHxrsg8aYo7BzGgSAhF3uCW';
const carol = 'rGKa5EPTTA3grAiE9A8R3nuMDYQvezusgz';

beforeEach(async () => {
  await connectApp();
  await AccountRepository.add({ address: alice, label: 'Savings', accessLevel: 'Readonly', encryptionLevel: 'None' });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const tag = AppScreens.Overlay.ConfirmDestinationTag;

test.each<[string, (session: SendSession) => unknown, signatures: number, closed: string[]]>([
  ['while it is open', () => {}, 1, []],
  ['after the screen has gone', (session) => session.close(), 0, [tag]],
  ['on another network', () => NetworkService.switchNetwork(networkOf('DEVNET')), 0, []],
])('an answer to a question of the payment %s', async (_, leave, signatures, closed) => {
  const start = vi.spyOn(SigningRun.prototype, 'start').mockResolvedValue({ kind: 'cancelled' });
  const dismiss = vi.spyOn(Navigator, 'dismissOverlay').mockResolvedValue(true);
  vi.spyOn(Navigator, 'showOverlay').mockResolvedValue(true);
  const session = new SendSession({ amount: '1000' });
  session.source = AccountRepository.findOne({ address: alice });
  session.destination = { name: '', address: bob, tag: 5 };
  session.selectedFee = { type: 'LOW', value: '12' } as SendSession['selectedFee'];

  let press = () => {};
  const question = session.ask(tag, (answer: (isRight: boolean) => void) => {
    press = () => answer(true);
    return { destinationTag: '5' };
  });
  void question.then(session.send);
  await leave(session);
  press();
  await vi.advanceTimersByTimeAsync(0);
  expect(start).toHaveBeenCalledTimes(signatures);
  expect(dismiss.mock.calls.flat()).toEqual(closed);
});

test.each([
  ['0', 1, '5', 'Details'],
  ['3', 2, '3', 'Recipient'],
])('of a token, %s can be sent: the answers are %i', async (available, answers, amount, step) => {
  const ask = vi.spyOn(dialogs, 'alert').mockImplementation(({ buttons }) => buttons?.at(-1)?.onPress?.());
  const session = new SendSession({ amount: '5', scanResult: { to: bob, token: { currency: 'USD', issuer: alice } } });
  await session.offerMaximum(available);
  // Without any, there is one that only closes it.
  expect(ask.mock.lastCall?.[0].buttons?.length || 1).toBe(answers);
  expect([session.amount, session.currentStep]).toEqual([amount, step]);
});

test('who is named by a code is chosen again after the way back', async () => {
  vi.spyOn(ResolverService, 'getAccountName').mockResolvedValue({ address: bob, name: 'Bob' });
  const session = new SendSession({ amount: '5', scanResult: { to: bob, tag: 7 } });
  for (let visit = 0; visit < 2; visit++) {
    session.chooseRecipient();
    await vi.waitFor(() => expect(session.search.destination).toEqual({ name: 'Bob', address: bob, tag: 7 }));
    session.backToDetails();
    expect(session.search.destination).toBeUndefined();
  }
});

const never = () => new Promise<never>(() => {});
const priceOf = (rate: number): Rate => ({ rate, code: 'USD', renew: never });

test.each<[string, changes: { rate?: number; cost?: number; issuerFee?: number; danger?: string }, told: string[]]>([
  ['nothing', {}, []],
  ['the price by next to nothing', { rate: 0.502 }, []],
  ['the price', { rate: 0.625 }, ['Amount: ~USD 100 → ~USD 125']],
  ['what it costs', { cost: 5000 }, ['Ledger & Service Fees: 0.000012 XRP → 0.005 XRP']],
  ["the issuer's fee", { issuerFee: 2 }, ['Issuer fee: 0 % → 2 %']],
  ['what is known of the recipient', { danger: 'CONFIRMED' }, [AppScreens.Overlay.FlaggedDestination]],
  ['the recipient, of whom nobody tells', { danger: undefined }, ['Unable to get recipient account info']],
])('of a payment that was left open has changed: %s', async (_, changes, told) => {
  const { rate = 0.5, cost = 12, issuerFee } = changes;
  const heard: string[] = [];
  vi.spyOn(Keyboard, 'dismiss').mockReturnValue();
  vi.spyOn(dialogs, 'toast').mockImplementation((text) => void heard.push(text));
  vi.spyOn(dialogs, 'alert').mockImplementation(({ message = '', buttons }) => {
    heard.push(message);
    buttons?.at(-1)?.onPress?.();
  });
  vi.spyOn(Navigator, 'showOverlay').mockImplementation(async (...[id]: unknown[]) => Boolean(heard.push(String(id))));
  vi.spyOn(LedgerService, 'getAccountTransferRate').mockResolvedValue(issuerFee);
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockResolvedValue({ balance: '0', limit: '1000' } as never);
  const advice = vi.spyOn(ResolverService, 'getAccountAdvisoryInfo').mockImplementation(never);
  const { danger } = { danger: 'UNKNOWN', ...changes };
  if (danger) advice.mockResolvedValue({ exist: true, danger });

  const session = new SendSession({ amount: '200' });
  session.destination = { name: '', address: bob };
  session.selectedFee = { type: 'LOW', value: '12' };
  if (issuerFee) session.token = { currency: 'USD', issuer: carol };
  const shown = { ...priceOf(0.5), renew: async () => priceOf(rate) };
  const news = lookAgain(session, { rate: shown, renewCost: async () => new BigNumber(cost) });
  await vi.advanceTimersByTimeAsync(20_000);
  (await news)?.();
  await vi.advanceTimersByTimeAsync(0);
  expect(heard).toEqual(told.map((text) => expect.stringContaining(text)));
  expect(session.amount).toBe('200');
});
