/*
 * Drives a SendSession through its own methods, without drawing a screen, and checks what it would
 * pay, to whom, and which step it shows. Navigator, the dialogs and the services are spied on
 * where a test needs fixed answers, so the spy itself can answer a question to the user. Links go
 * the longer way: follow() reads the text, lets prepareDestination open the Send screen, and
 * builds the session from the pushed props. A spy has to be in place before the session method
 * that reaches it, because lookups start at once and run on in the background.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { ValidationFactory } from '#/ledger/model/factory';
import { NetworkService } from '#/ledger/network/network-service';
import { connectApp, networkOf } from '#/ledger/network/testing';
import { dialogs } from '#/platform/dialogs';
import { BackendService } from '#/services/backend-service';
import { prepareDestination } from '#/services/links/open-destination';
import { readText } from '#/services/links/read-text';
import { ResolverService } from '#/services/resolver-service';
import { SigningRun } from '#/services/signing/signing-run';
import { AccountRepository, ContactRepository } from '#/storage/repositories';
import { SendSession } from './send-session';

const alice = 'rwN63U6tC4Kp181osbRoFywJurKsG8FDrb';
const bob = 'rMBPiX9d2JDyHxrsg8aYo7BzGgSAhF3uCW';
const carol = 'rGKa5EPTTA3grAiE9A8R3nuMDYQvezusgz';

beforeEach(async () => {
  await connectApp();
  await AccountRepository.add({ address: alice, label: 'Savings', accessLevel: 'Readonly', encryptionLevel: 'None' });
});
// Spies sit on shared objects such as Navigator, so one that stayed would answer in the next test
// too. The same goes for the clock after a test with fake timers.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * The name of the overlay that asks about the tag, not a destination tag.
 */
const tag = AppScreens.Overlay.ConfirmDestinationTag;

// The callback in a row runs while the question is still open, and the answer comes only
// afterwards. The last two columns are the number of signing runs started and the overlays that
// were dismissed.
test.each<[string, (session: SendSession) => unknown, signatures: number, closed: string[]]>([
  ['pays when the user answers on the open screen', () => {}, 1, []],
  ['does not pay when the answer comes after the screen has closed', (session) => session.close(), 0, [tag]],
  [
    'does not pay when the network has changed before the answer',
    () => NetworkService.switchNetwork(networkOf('DEVNET')),
    0,
    [],
  ],
])('%s', async (_, leave, signatures, closed) => {
  // The run ends as cancelled, so nothing gets signed. Only the number of starts counts here.
  const start = vi.spyOn(SigningRun.prototype, 'start').mockResolvedValue({ kind: 'cancelled' });
  const dismiss = vi.spyOn(Navigator, 'dismissOverlay').mockResolvedValue(true);
  vi.spyOn(Navigator, 'showOverlay').mockResolvedValue(true);
  const session = new SendSession({ amount: '1000' });
  session.source = AccountRepository.findOne({ address: alice });
  session.destination = { name: '', address: bob, tag: 5 };
  session.selectedFee = { type: 'LOW', value: '12' } as SendSession['selectedFee'];

  // Does nothing until the session builds the props of the overlay. From then on it gives the
  // answer "yes", at a moment that the test chooses.
  let press = () => {};
  const question = session.ask(tag, (answer: (isRight: boolean) => void) => {
    press = () => answer(true);
    return { destinationTag: '5' };
  });
  void question.then(session.send);
  await leave(session);
  press();
  // send() hangs on the promise of the question, so it can't run before press() has returned. This
  // lets the waiting promise callbacks finish before the calls are counted.
  await vi.advanceTimersByTimeAsync(0);
  expect(start).toHaveBeenCalledTimes(signatures);
  expect(dismiss.mock.calls.flat()).toEqual(closed);
});

test('asks before a payment whose fee is much too high', async () => {
  // Presses the first button, which turns the payment down. send() then returns undefined, because
  // only a refused payment has a message, and forgets the run, so isSigned is false.
  const ask = vi.spyOn(Navigator, 'showAlertModal').mockImplementation(async ({ buttons }) => {
    buttons?.[0]?.onPress?.();
    return true;
  });
  // Even without a current network fee to compare with, the warning must appear.
  vi.spyOn(NetworkService, 'getAvailableNetworkFee').mockRejectedValue(new Error('offline'));
  vi.spyOn(ValidationFactory, 'fromTransaction').mockReturnValue(async () => {});
  const session = new SendSession({ amount: '1' });
  session.source = AccountRepository.findOne({ address: alice });
  session.destination = { name: '', address: bob };
  // In drops: 900,000,000 / 1,000,000 = 900 XRP, the figure that the dialog has to name.
  session.selectedFee = { type: 'LOW', value: '900000000' };
  expect(await session.send()).toBeUndefined();
  expect(ask.mock.calls).toEqual([[expect.objectContaining({ text: expect.stringContaining('900 XRP') })]]);
  expect(session.isSigned).toBe(false);
});

// With 0 available, offerMaximum() only shows a notice, so the amount stays 5 and the step stays
// Details. With 3, the last button accepts: the amount becomes 3, and because the payment is in a
// token, the session goes on to Recipient.
test.each([
  ['0', 1, '5', 'Details'],
  ['3', 2, '3', 'Recipient'],
])('when %s of a token can be sent, the dialog has %i answers', async (available, answers, amount, step) => {
  const ask = vi.spyOn(dialogs, 'alert').mockImplementation(({ buttons }) => buttons?.at(-1)?.onPress?.());
  const session = new SendSession({ amount: '5', scanResult: { to: bob, token: { currency: 'USD', issuer: alice } } });
  await session.offerMaximum(available);
  // A dialog without buttons gets one that only closes it.
  expect(ask.mock.lastCall?.[0].buttons?.length || 1).toBe(answers);
  expect([session.amount, session.currentStep]).toEqual([amount, step]);
});

// The last column holds the currency, the amount and the balance of the line after the payer has
// changed. Only the first row keeps the token: the link asked for it and the new account has 7 of
// it. In the other rows setToken(undefined) empties the amount and drops the line.
test.each([
  ['stays in an account that has it', 'a link has asked for', '7', ['USD', '5', '7']],
  ['makes way for the native asset in an account without it', 'a link has asked for', '0', [undefined, '', undefined]],
  ['makes way for the native asset', 'people have chosen', '7', [undefined, '', undefined]],
])('the token %s, if %s it', (_, chosenBy, balance, paid) => {
  const token = { currency: 'USD', issuer: alice };
  const isWanted = chosenBy.startsWith('a link');
  const session = new SendSession({ scanResult: { to: bob, token: isWanted ? token : undefined } });
  // Here the session has no wanted token, so setSource() treats this one as the user's own choice
  // and drops it, although the new payer has a balance of 7.
  if (!isWanted) session.setToken(token);
  session.setAmount('5');
  const lines = [{ balance, currency: { issuer: alice, currencyCode: 'USD' } }];
  // The address must differ from that of the current payer, or setSource() returns before it looks
  // at the token.
  session.setSource({ address: carol, lines } as never);
  expect([session.token?.currency, session.amount, session.line?.balance]).toEqual(paid);
});

// setSource() leaves the recipient alone; chooseRecipient() compares him with the payer. In the
// second row alice is the payer again by then, so bob stays.
test.each([
  ['has become the payer is no longer chosen', [bob], undefined],
  ['was made the payer by mistake stays chosen', [bob, alice], bob],
])('a recipient who %s', (_, payers, chosen) => {
  const session = new SendSession({ amount: '5' });
  session.search.choose({ name: 'Bob', address: bob });
  for (const address of payers) session.setSource({ address, lines: [] } as never);
  session.chooseRecipient();
  expect(session.search.destination?.address).toBe(chosen);
});

test('people who go back to the amount find the same recipient afterwards', async () => {
  vi.spyOn(ResolverService, 'getAccountName').mockResolvedValue({ address: bob, name: 'Bob' });
  // Such a danger would normally lead to a question, so the count of overlays below shows whether
  // the abandoned check still speaks up.
  const facts = vi
    .spyOn(ResolverService, 'getAccountAdvisoryInfo')
    .mockResolvedValue({ exist: true, danger: 'CONFIRMED' });
  const ask = vi.spyOn(Navigator, 'showOverlay').mockResolvedValue(true);
  const session = new SendSession({ amount: '5', scanResult: { to: bob, tag: 7 } });
  // The second chooseRecipient() has nothing left to read, because the first one cleared the
  // recipient of the code. Otherwise it would start the lookup again and overwrite a later choice.
  const goBackAndForth = () => {
    session.backToDetails();
    session.chooseRecipient();
  };
  session.chooseRecipient();
  await vi.waitFor(() => expect(session.search.destination).toEqual({ name: 'Bob', address: bob, tag: 7 }));
  session.checkRecipient();
  goBackAndForth();
  await vi.waitFor(() => expect(session.search.isLoading).toBe(false));
  expect(session.search.destination).toEqual({ name: 'Bob', address: bob, tag: 7 });
  // The user went back during the check, so it asks him nothing.
  expect([facts.mock.calls.length, ask.mock.calls.length]).toEqual([1, 0]);

  // The recipient in the code doesn't replace one that people have chosen themselves.
  session.search.choose({ name: 'Carol', address: carol });
  goBackAndForth();
  expect(session.search.destination).toMatchObject({ name: 'Carol', address: carol });
});

const someone = { name: 'Carol', address: carol };
/**
 * 64 hex digits, the length of an InvoiceID on the ledger.
 */
const invoice = 'AB'.repeat(32);
const link = `xrpl:${bob}?invoice=${invoice}`;

const wantsTag = { exist: true, danger: 'UNKNOWN', requireDestinationTag: true };
/** Answers the question for the tag. */
const typeTag: typeof Navigator.showOverlay = async (...[, props]) => {
  // The overlay hands over text, while the transaction needs the number 9.
  Object(props).onFinish('9');
  return true;
};

/** Opens a link from outside, as far as the Send screen. */
async function follow(text: string): Promise<SendSession> {
  // Gives the session a payer who can spend. The caller must have mocked the resolver already,
  // because chooseRecipient() below starts the lookup and doesn't wait for it.
  const payer = AccountRepository.findOne({ address: alice });
  vi.spyOn(AccountRepository, 'getSpendableAccounts').mockReturnValue([payer] as never);
  const push = vi.spyOn(Navigator, 'push').mockResolvedValue(true);
  const open = await prepareDestination(readText(text) as never, { makeRoom: async () => true });
  await open?.();
  // The second argument of push holds the props of the screen, so the session starts with what the
  // link really passed on.
  const session = new SendSession(Object(push.mock.lastCall?.[1]));
  session.setAmount('5');
  session.chooseRecipient();
  return session;
}

// The last column lists the fields that the link must leave in the transaction. A tag of 0 is a
// real tag and must not vanish like a missing one. Choosing somebody else drops both fields, since
// they belonged to the recipient in the link.
test.each<[string, text: string, (session: SendSession) => void, signed: object]>([
  ['is opened', `${link}&dt=7`, () => {}, { DestinationTag: 7, InvoiceID: invoice }],
  ['is pasted as the recipient', bob, ({ search }) => search.onSearch(link), { InvoiceID: invoice }],
  [
    'is scanned as the recipient',
    bob,
    ({ search }) => search.onScannerRead(readText(`${link}&dt=0`) as never),
    { DestinationTag: 0, InvoiceID: invoice },
  ],
  [
    'is opened, before people go back to the amount',
    link,
    (session) => {
      session.backToDetails();
      session.chooseRecipient();
    },
    { InvoiceID: invoice },
  ],
  [
    'names somebody who requires a tag',
    link,
    () => {
      vi.mocked(ResolverService.getAccountAdvisoryInfo).mockResolvedValue(wantsTag);
      vi.mocked(Navigator.showOverlay).mockImplementation(typeTag);
    },
    { DestinationTag: 9, InvoiceID: invoice },
  ],
  ['is opened, before people choose somebody else', `${link}&dt=7`, ({ search }) => search.choose(someone), {}],
])('the payment has the tag and the invoice of a link that %s', async (_, text, act, signed) => {
  vi.spyOn(ResolverService, 'getAccountName').mockResolvedValue({ address: bob });
  vi.spyOn(ResolverService, 'getAccountAdvisoryInfo').mockResolvedValue({ exist: true, danger: 'UNKNOWN' });
  vi.spyOn(Navigator, 'showOverlay').mockResolvedValue(true);
  vi.spyOn(Navigator, 'mergeOptions').mockReturnValue();
  const session = await follow(text);
  await vi.waitFor(() => expect(session.search.destination).toBeDefined());
  act(session);
  // Some rows start another search in act(), and checkRecipient() needs its result.
  await vi.waitFor(() => expect(session.search.destination).toBeDefined());
  session.checkRecipient();
  await vi.waitFor(() => expect(session.currentStep).toBe('Summary'));
  const { DestinationTag, InvoiceID } = session.getPaymentJsonForFee();
  // A field that the row leaves out has to be undefined in the transaction.
  expect({ DestinationTag, InvoiceID }).toEqual({ DestinationTag: undefined, InvoiceID: undefined, ...signed });
  // A new tag removes the name but must keep the invoice.
  session.setDestinationTag(8);
  expect(session.getPaymentJsonForFee()).toMatchObject({ DestinationTag: 8, ...(InvoiceID && { InvoiceID }) });
});

// The typed tag is 9. The exchange is stored with that tag, so its name stays. Mum is stored
// without one, so tag 9 at her address may be somebody else and the name must be empty.
test.each([
  ['nobody knows', [], ''],
  ['is a contact', [{ id: '1', name: 'My exchange', destinationTag: '9' }], 'My exchange'],
  ['shares an address with a contact', [{ id: '1', name: 'Mum', destinationTag: '' }], ''],
])('after the tag was typed, the summary opens at once for a recipient who %s', async (_, contacts, name) => {
  vi.useFakeTimers();
  for (const contact of contacts) await ContactRepository.add({ ...contact, address: bob });
  // This request never settles, so the summary opens only if nothing waits for it.
  vi.spyOn(BackendService, 'getAddressInfo').mockReturnValue(new Promise(() => {}));
  vi.spyOn(ResolverService, 'getAccountAdvisoryInfo').mockResolvedValue(wantsTag);
  vi.spyOn(Navigator, 'showOverlay').mockImplementation(typeTag);
  vi.spyOn(Navigator, 'mergeOptions').mockReturnValue();
  const session = new SendSession({ amount: '5', scanResult: { to: bob } });
  session.chooseRecipient();
  await vi.advanceTimersByTimeAsync(1000);
  session.checkRecipient();
  // Runs promise callbacks but moves the clock by 0 ms, so a delay before the summary would fail
  // the test.
  await vi.advanceTimersByTimeAsync(0);
  expect([session.currentStep, session.destination]).toMatchObject(['Summary', { name, address: bob, tag: 9 }]);
});

test('a payment keeps its unit when the network changes, because its result may still be shown', async () => {
  const session = new SendSession({ amount: '5' });
  // The session keeps the network it began with, so its native asset is still XRP.
  await NetworkService.switchNetwork(networkOf('XAHAU'));
  expect(session.amountValue).toEqual({ currency: 'XRP', value: '5' });
});
