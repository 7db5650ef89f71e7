import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { NetworkService } from '#/ledger/network/network-service';
import { connectApp, networkOf } from '#/ledger/network/testing';
import { dialogs } from '#/platform/dialogs';
import { ResolverService } from '#/services/resolver-service';
import { SigningRun } from '#/services/signing/signing-run';
import { AccountRepository } from '#/storage/repositories';
import { SendSession } from './send-session';

const alice = 'rwN63U6tC4Kp181osbRoFywJurKsG8FDrb';
const bob = 'rMBPiX9d2JDyHxrsg8aYo7BzGgSAhF3uCW';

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

test('a name that comes late stands in the summary', async () => {
  let answer = (_: { address: string; name: string }) => {};
  const late = new Promise<{ address: string; name: string }>((resolve) => {
    answer = resolve;
  });
  vi.spyOn(ResolverService, 'getAccountName').mockReturnValue(late);
  vi.spyOn(ResolverService, 'getAccountAdvisoryInfo').mockResolvedValue({ exist: true, danger: 'UNKNOWN' });
  const session = new SendSession({ amount: '5', scanResult: { to: bob } });
  session.chooseRecipient();
  await vi.advanceTimersByTimeAsync(2000);
  session.checkRecipient();
  await vi.advanceTimersByTimeAsync(0);
  expect([session.currentStep, session.destination?.name]).toEqual(['Summary', '']);
  const redraw = vi.fn();
  session.subscribe(redraw);
  answer({ address: bob, name: 'Bob' });
  await vi.advanceTimersByTimeAsync(0);
  expect(session.destination?.name).toBe('Bob');
  expect(redraw).toHaveBeenCalled();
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
