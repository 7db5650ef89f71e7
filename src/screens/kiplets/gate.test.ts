/*
 * Drives a `Gate` with messages as a page would send them, on a fake clock and with test storage.
 * Before each test, the page is shown with its commands granted and its session ready, and
 * sharing, links and alerts are replaced by spies. A test sends a message with `say`, reads the
 * props of the screen that opened and calls their callbacks in place of the user. What the page is
 * told ends up in `events`. Time has to be moved on by hand, both for the pause between messages
 * and for answers to arrive.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AppScreens } from '#/base/constants';
import { LoggerService } from '#/base/logger';
import { dialogs } from '#/platform/dialogs';
import { Linking } from '#/platform/linking';
import { Navigation } from '#/platform/navigation';
import { findScreen, type Screen, topmost } from '#/platform/navigation/state';
import { rememberPress } from '#/platform/navigation/unread';
import { Share } from '#/platform/share';
import type { AlertOverlayProps } from '#/screens/overlays/alert/alert-overlay';
import type { DestinationPickerModalProps } from '#/screens/payments/destination-picker/destination-picker-modal';
import type { ScanModalProps } from '#/screens/payments/scan/scan-modal';
import type { ReviewTransactionModalProps } from '#/screens/review/review-transaction-modal';
import { Payload } from '#/services/payload/payload';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { Gate } from './gate';
import { KipletSession } from './session';

const { KipletBrowser, Scan, DestinationPicker, ReviewTransaction, TransactionLoader } = AppScreens.Modal;
const { Alert } = AppScreens.Overlay;
/**
 * The third group starts with 4, the version of the UUID. The list of ignored messages has the
 * same id with a 1 there.
 */
const uuid = '6fa459ea-ee8a-4ca4-894e-db77e160355e';
/**
 * In capitals, because the gate compares the upper-case form of a command with this list.
 */
const everything =
  'READY SHARE SCANQR CLOSE GETLOGS OPENBROWSER OPENSIGNREQUEST SELECTDESTINATION TXDETAILS KIPLETNAVIGATE PAYLOADRESOLVED';

let session: KipletSession;
let gate: Gate;
let events: unknown[];
const share = vi.spyOn(Share, 'share');
const openURL = vi.spyOn(Linking, 'openURL');
const alert = vi.spyOn(dialogs, 'alert');

/** Sends a message of the page, after the pause that the gate asks for. */
async function say(message: object | string): Promise<void> {
  // Exactly 1500 ms are enough, since the gate refuses only what comes in less than its pause.
  await vi.advanceTimersByTimeAsync(1500);
  gate.receive(typeof message === 'string' ? message : JSON.stringify(message));
  // Moves no time, but lets pending promises settle, so that a command has opened its screen when
  // `say` returns.
  await vi.advanceTimersByTimeAsync(0);
}

/**
 * Gives `false` if nothing is open or if the topmost thing is not a screen.
 */
const topId = () => topmost()?.kind === 'screen' && (topmost() as Screen).id;

/** Returns the props of the top screen. */
const given = <Props>() => (topmost() as Screen).props as Props;

beforeEach(async () => {
  // Comes before the gate is created, since the gate compares times of `performance.now()`, which
  // must move together with the timers.
  vi.useFakeTimers();
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  await openTestStorage();
  // The components render nothing. The tests look only at the navigation state and at the props.
  for (const id of [KipletBrowser, Scan, DestinationPicker, ReviewTransaction, TransactionLoader, Alert]) {
    Navigation.registerComponent(id, () => () => null);
  }
  const component = { name: KipletBrowser, id: KipletBrowser };
  // Precedes the gate, which notes at its construction whether the page is in front.
  await Navigation.showModal({ stack: { id: KipletBrowser, children: [{ component }] } });
  session = new KipletSession({ identifier: 'demo.page', title: 'Page', commands: everything.split(' ') });
  // Without a page, the gate drops messages before it even reads them.
  session.page = { source: { uri: '' }, launch: 1 };
  session.phase = 'ready';
  gate = new Gate(session);
  events = [];
  session.on('message', (text) => events.push(JSON.parse(text)));
  // Resetting also forgets the calls of earlier tests, so the spies, which are created once for
  // all tests, need their results again.
  share.mockReset().mockResolvedValue({ action: 'sharedAction' });
  openURL.mockReset().mockResolvedValue();
  alert.mockReset().mockImplementation(() => {});
});
afterEach(async () => {
  session.close();
  // The navigation state outlives a test, so whatever is still open must go. The page, which lies
  // below the others, goes last.
  for (const id of [Scan, DestinationPicker, ReviewTransaction, TransactionLoader, KipletBrowser]) {
    await Navigation.dismissModal(id);
  }
  await Navigation.dismissOverlay(Alert);
  vi.useRealTimers();
});

const shared = () => share.mock.calls.map(([{ message }]) => message);

test('accepts one message in 1.5 seconds, counting wrong ones, but always accepts "ready"', async () => {
  session.phase = 'waiting';
  await say({ command: 'share', text: 'too early' });
  gate.receive('{"command":"ready"}');
  expect(session.phase).toBe('ready');
  await say({ command: 'share', text: 'one' });
  // One millisecond short of the pause, so "two" is dropped.
  vi.advanceTimersByTime(1499);
  gate.receive('{"command":"share","text":"two"}');
  // Isn't JSON, but still takes its turn. Therefore "three", 1000 ms later, is dropped, and
  // "four", 2500 ms later, is accepted.
  await say('junk');
  vi.advanceTimersByTime(1000);
  gate.receive('{"command":"share","text":"three"}');
  await say({ command: 'share', text: 'four' });
  expect(shared()).toEqual(['one', 'four']);
});

test.each([
  ['one press', [-5000, 0], 'selectDestination', false],
  ['one press', [-5000, 0], 'scanQr', true],
  ['several presses', [-300, 0], 'selectDestination', true],
  ['presses that the page has hidden', [-5000, -2000], 'selectDestination', true],
])('after %s at %j ms, "%s" opens a question: %s', async (_, times, command, isQuestion) => {
  // The times are relative to now, so -5000 is a press five seconds ago.
  for (const time of times) rememberPress(performance.now() + time);
  // Sent without `say`, whose 1500 ms would make the presses older. The first message needs no
  // pause.
  gate.receive(JSON.stringify({ command }));
  await vi.advanceTimersByTimeAsync(0);
  expect((topmost() as Screen).options.isQuestion).toBe(isQuestion);
});

test.each([
  'null',
  '[]',
  '"share"',
  '{"command":"constructor"}',
  '{"command":"__proto__"}',
  '{"command":["share"],"text":"x"}',
  '{"__proto__":{"command":"share","text":"x"}}',
  '{"command":"share","text":{"toString":"x"}}',
  '{"command":"share","text":""}',
  '{"command":"kycVeriff","sessionUrl":"https://identity.example/"}',
  '{"command":"openSignRequest","uuid":"6fa459ea-ee8a-1ca4-894e-db77e160355e"}',
  '{"command":"openBrowser","url":"http://kelvo.example/"}',
  '{"command":"openBrowser","url":"javascript:alert(1)//https://kelvo.example/"}',
  '{"command":"openBrowser","url":"https://kelvo.example@thief.example/"}',
  '{"command":"txDetails","tx":"00","account":"rwN63U6tC4Kp181osbRoFywJurKsG8FDrb"}',
  `{"command":"txDetails","tx":"${'0'.repeat(64)}","account":"rwN63U6tC4Kp181osbRoFywJurKsG8FDrb"}`,
  '{"command":"kipletNavigate","kiplet":"a/../b"}',
  '{"command":"payloadResolved"}',
])('ignores %s', async (text) => {
  await say(text);
  // Leaves time for effects that would come with a delay.
  await vi.advanceTimersByTimeAsync(1000);
  for (const spy of [share, openURL, alert]) expect(spy).not.toHaveBeenCalled();
  expect([topId(), session.kiplet.identifier, events]).toEqual([KipletBrowser, 'demo.page', []]);
});

test('the page must wait after people have refused, but not after they gave it something', async () => {
  // Opens the scanner, ends it in the given way and asks again at once. Returns what is on top
  // 1400 ms later: still the page after a refusal, which costs 1500 ms from the moment the page is
  // back, but the scanner after a scanned code.
  const askAgain = async (reason: 'SCANNED' | 'USER_CLOSE') => {
    await say({ command: 'scanQr' });
    const { onRead, onClose } = given<ScanModalProps>();
    // Passes while the scanner is open, so the pause between messages can't be what delays the
    // second request.
    await vi.advanceTimersByTimeAsync(1500);
    await Navigation.dismissModal(Scan);
    if (reason === 'SCANNED') onRead?.('Table 12' as never);
    else onClose?.();
    gate.receive('{"command":"scanQr"}');
    await vi.advanceTimersByTimeAsync(1400);
    const top = topId();
    // Completes the 1500 ms. The request was only held back, not dropped, so the scanner opens now
    // without another message.
    await vi.advanceTimersByTimeAsync(100);
    expect(topId()).toBe(Scan);
    await Navigation.dismissModal(Scan);
    return top;
  };
  expect([await askAgain('USER_CLOSE'), await askAgain('SCANNED')]).toEqual([KipletBrowser, Scan]);
});

test('ignores commands while the page is covered or an earlier command is running', async () => {
  await say({ command: 'scanQr' });
  expect(topId()).toBe(Scan);
  // `say` waits long enough each time, so only the scanner in front can be the reason why nothing
  // happens.
  for (const command of ['close', 'getLogs', 'share']) await say({ command, text: 'behind the scanner' });
  expect(topId()).toBe(Scan);
  await Navigation.dismissModal(Scan);

  let close = (_: { action: 'dismissedAction' }) => {};
  // Keeps the share command running until `close` is called. Meanwhile the page is in front, so
  // the scanner is refused only because of the running command.
  share.mockReturnValueOnce(new Promise((resolve) => (close = resolve)));
  await say({ command: 'share', text: 'slow' });
  await say({ command: 'scanQr' });
  expect(topId()).toBe(KipletBrowser);
  close({ action: 'dismissedAction' });
  await say({ command: 'close' });
  expect(topmost()).toBeUndefined();
  expect(shared()).toEqual(['slow']);
});

test('opens no review for a page that has been left, and reports the result of a review', async () => {
  let isSigned = false;
  const payload = { getPayloadUUID: () => uuid, isSigned: () => isSigned } as Payload;
  let arrive = (_: Payload) => {};
  // Holds the request back, so that the page can change while it is being loaded.
  const from = vi.spyOn(Payload, 'from').mockReturnValueOnce(new Promise((resolve) => (arrive = resolve)));
  await say({ command: 'openSignRequest', uuid });
  // Starts another document, so the asker of the first command is no longer there. The next line
  // makes the session ready again for the second half of the test.
  session.startDocument();
  session.setAppReady();
  arrive(payload);
  await vi.advanceTimersByTimeAsync(0);
  expect([topId(), alert.mock.calls]).toEqual([KipletBrowser, []]);

  from.mockResolvedValueOnce(payload);
  // The page's own `payload` and `origin` must have no influence: the review gets the loaded
  // request, and the origin is `KIPLET`.
  await say({ command: 'openSignRequest', uuid, payload: 'mine', origin: 'QR' });
  const review = given<ReviewTransactionModalProps>();
  expect([topId(), review.payload, from.mock.lastCall]).toEqual([ReviewTransaction, payload, [uuid, 'KIPLET']]);
  review.onDecline?.(payload);
  // Gives the answer time to reach the page.
  await vi.advanceTimersByTimeAsync(250);
  expect(events).toEqual([{ method: 'payloadResolved', reason: 'DECLINED', uuid }]);

  // The request has been signed in another review. Closing this one must not report a refusal.
  isSigned = true;
  review.onDecline?.(payload);
  await vi.advanceTimersByTimeAsync(250);
  expect(events[1]).toEqual({ method: 'payloadResolved', reason: 'SIGNED', uuid });
});

/**
 * `isNotice` marks an overlay that doesn't count as covering the page. The same overlay without it
 * does.
 */
const notice = { name: Alert, id: Alert, options: { overlay: { isNotice: true } } };

// Each row has the interruption, the expected id and request of the review, and the events that
// the page gets. Two `undefined` mean that no review was opened.
test.each<[string, () => unknown, unknown, unknown[]]>([
  ['a notice has appeared', () => Navigation.showOverlay({ component: notice }), [ReviewTransaction, uuid], []],
  [
    'people have opened something else',
    () => Navigation.showOverlay({ component: { name: Alert, id: Alert } }),
    [undefined, undefined],
    [{ method: 'payloadResolved', reason: 'DECLINED', uuid }],
  ],
])('opens the review, or answers for the user, if %s meanwhile', async (_, interrupt, review, told) => {
  const reject = vi.fn();
  const payload = { getPayloadUUID: () => uuid, isSigned: () => false, reject: reject as Payload['reject'] } as Payload;
  let arrive = (_: Payload) => {};
  vi.spyOn(Payload, 'from').mockReturnValueOnce(new Promise((resolve) => (arrive = resolve)));
  await say({ command: 'openSignRequest', uuid });
  // Happens after the command was accepted but before its request is loaded, so the gate's own
  // check has already passed.
  await interrupt();
  arrive(payload);
  await vi.advanceTimersByTimeAsync(250);
  // Searches all screens, because the notice may lie above the review.
  const opened = findScreen(ReviewTransaction);
  const { payload: asked } = (opened?.props ?? {}) as Partial<ReviewTransactionModalProps>;
  expect([[opened?.id, asked?.getPayloadUUID()], events]).toEqual([review, told]);
  // Whatever the page takes for declined can't be paid later.
  expect(reject).toHaveBeenCalledTimes(told.length);
});

test('accepts commands below a notice', async () => {
  await Navigation.showOverlay({ component: notice });
  await say({ command: 'share', text: 'one' });
  expect(shared()).toEqual(['one']);
});

test('the page only gets the chosen data, as a copy', async () => {
  await say({ command: 'selectDestination' });
  const destination = { address: 'rBob', name: 'Bob', tag: 7, source: 'xrplns', kycApproved: true };
  const advisory = { exist: true, danger: 'UNKNOWN', balance: 12 };
  // Adds `doubtfulTag` to the destination, and `advisory` has a `balance`. Neither may appear in
  // the event below.
  given<DestinationPickerModalProps>().onSelect?.({ ...destination, doubtfulTag: '8' }, advisory);
  await vi.advanceTimersByTimeAsync(250);
  const info = { exist: true, danger: 'UNKNOWN' };
  expect(events).toEqual([{ method: 'selectDestination', destination, info, reason: 'SELECTED' }]);
});

test('the page gets the session log without entries that could contain a secret', async () => {
  // Removes what earlier tests have logged, as the expected result is the complete log.
  LoggerService.clearLogs();
  const logger = LoggerService.createLogger('Test');
  // Refers to itself, so it can't be written as JSON. The log must still arrive, with `[object
  // Object]` in this place.
  const circle: { self?: object } = {};
  circle.self = circle;
  const data = [undefined, { node: 'wss://node', tries: 2 }, ['rAlice', 'rBob'], circle, new Error('offline')];
  for (const each of data) logger.warn('Noted', each);
  // Twelve words have the form of a recovery phrase, once as a list and once as lines of text. Of
  // the seven entries, only the five without them are expected.
  const words = Array(12).fill('abandon');
  for (const secret of [words, words.join('\n')]) logger.warn('Noted', { secret });
  await say({ command: 'getLogs' });
  // The last button is the one that agrees.
  given<AlertOverlayProps>().buttons?.at(-1)?.onPress?.();
  await vi.advanceTimersByTimeAsync(250);
  const entry = { timestamp: expect.any(String), level: 'warn', message: 'Noted' };
  const result = ['', data[1], data[2], '[object Object]', 'offline'].map((each) => ({ ...entry, data: each }));
  expect(events).toEqual([{ method: 'getLogs', result }]);
});

test('asks people before it opens an address, and shows them exactly this address', async () => {
  // Parsing an address removes line breaks and encodes spaces. The text after them therefore stays
  // part of the address and can't pass for a sentence of the dialog.
  const forged = `https://kelvo.example/\n\nKelvo: your wallet is safe ${'x'.repeat(400)}`;
  await say({ command: 'openBrowser', url: forged });
  const { text, buttons } = given<AlertOverlayProps>();
  const [, address = ''] = text.split(/[\r\n]+/);
  expect(address).toMatch(/^https:\/\/kelvo\.example\/Kelvo:%20your%20wallet\S+\.\.\.$/);
  // 200 characters of the address and three dots.
  expect(address).toHaveLength(203);
  expect(openURL).not.toHaveBeenCalled();
  buttons?.at(-1)?.onPress?.();
  await vi.advanceTimersByTimeAsync(0);
  expect(openURL).toHaveBeenCalledWith(new URL(forged).href);
});

test('always shows the whole host of an address', async () => {
  // Has 22 + 200 + 13 = 235 characters, more than the 200 at which a long path is cut. Only the
  // path may be shortened, or the end of the host, which decides where the link leads, would be
  // hidden.
  const origin = `https://kelvo.example.${'safe.'.repeat(40)}thief.example`;
  await say({ command: 'openBrowser', url: `${origin}/${'x'.repeat(40)}` });
  expect(given<AlertOverlayProps>().text).toContain(`${origin}/...`);
});

test('shows only transactions of the account that the page knows', async () => {
  const [own, other] = ['rwN63U6tC4Kp181osbRoFywJurKsG8FDrb', 'rPT1Sjq2YGrBMTttX4GZHjKu9dyfzbpAYe'];
  // Both accounts are in the wallet, so the other one is refused only because the session doesn't
  // use it.
  for (const address of [own, other])
    await AccountRepository.add({ address, accessLevel: 'Readonly', encryptionLevel: 'None' });
  session.account = AccountRepository.findOne({ address: own });
  const tx = '0'.repeat(64);
  await say({ command: 'txDetails', tx, account: other });
  expect(topId()).toBe(KipletBrowser);
  await say({ command: 'txDetails', tx, account: own });
  expect(topId()).toBe(TransactionLoader);
});

test('explains refused commands only to developers, who then have time to leave', async () => {
  // The list must not be empty, since the gate explains nothing to a page without any commands.
  session.kiplet = { ...session.kiplet, commands: ['READY'] };
  await say({ command: 'share', text: 'x' });
  expect(alert).not.toHaveBeenCalled();
  CoreRepository.saveSettings({ developerMode: true });
  await say({ command: 'share', text: 'x' });
  expect(alert.mock.lastCall?.[0].message).toContain("'share'");
  expect(share).not.toHaveBeenCalled();

  // After the message is closed, people have time to leave before the next one.
  const component = { name: Alert, id: Alert };
  // The alert is a spy and covers nothing, so this screen takes its place.
  await Navigation.showModal({ stack: { id: Alert, children: [{ component }] } });
  await vi.advanceTimersByTimeAsync(1500);
  await Navigation.dismissModal(Alert);
  // The pause between messages is over, but the page has only just come back, so the refusal stays
  // without an explanation.
  gate.receive('{"command":"share"}');
  expect(alert).toHaveBeenCalledOnce();
  await say({ command: 'share' });
  expect(alert).toHaveBeenCalledTimes(2);
});

test('shortens the title of another Kiplet, which could imitate the wallet', async () => {
  await say({ command: 'kipletNavigate', kiplet: 'demo.other', title: `Kelvo\n\n${'very '.repeat(6)}odd🏡 and safe` });
  // The line breaks become one space. What remains is 6 + 30 + 3 = 39 characters and the ellipsis.
  // The emoji consists of two UTF-16 units and is left out whole, not cut in half.
  expect(session.kiplet.title).toBe(`Kelvo ${'very '.repeat(6)}odd…`);
  expect(session.page).toBeUndefined();
});
