/*
 * Tests what happens to a text after it has reached the scanner. The first test runs a `ScanModal`
 * without rendering it and follows a pasted request through to the review screen. The others call
 * `takeText` directly and pass their own `leave`. Navigation, dialogs and the browser are replaced
 * by spies, and the checks rest on what these recorded.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { Clipboard } from '#/base/clipboard';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { settings } from '#/base/settings';
import { dialogs } from '#/platform/dialogs';
import { Linking } from '#/platform/linking';
import { Arrivals } from '#/services/links/arrivals';
import { StringType } from '#/services/links/string-type';
import { Payload } from '#/services/payload/payload';
import { ScanModal } from './scan-modal';
import { takeText } from './scanned-text';

const { Scan } = AppScreens.Modal;

// The spies sit on shared objects. Without the restore, calls of one row would count in the next,
// and the checks for exactly one call would fail.
afterEach(() => vi.restoreAllMocks());

// Closing first leaves out the last step: `leave` then returns `false`, and the screens beneath
// stay as the user has them.
test.each<[string, boolean, string[]]>([
  ['in the open scanner', false, [Scan, 'the rest', 'the screens beneath']],
  ['in a scanner that has closed since', true, [Scan, 'the rest']],
])('opens a request that was read %s, after it has closed what is in the way', async (_, isClosed, expected) => {
  const cleared: string[] = [];
  vi.spyOn(Navigator, 'dismissModal').mockImplementation(async (id) => void cleared.push(id));
  // `push` returns the new length, so this notes the step and also resolves to `true`.
  vi.spyOn(Arrivals, 'makeRoom').mockImplementation(async () => cleared.push('the rest') > 0);
  vi.spyOn(Navigator, 'popToRoot').mockImplementation(async () => cleared.push('the screens beneath') > 0);
  const review = vi.spyOn(Navigator, 'showModal').mockResolvedValue(true);
  let answer = (_payload: Payload) => {};
  // The request stays pending until the test calls `answer`, which leaves time to close the
  // scanner in between.
  const request = new Promise<Payload>((resolve) => {
    answer = resolve;
  });
  const fetched = vi.spyOn(Payload, 'from').mockReturnValue(request);
  vi.spyOn(Clipboard, 'getString').mockResolvedValue('kelvo://11111111-1111-4111-8111-111111111111');

  const modal = new ScanModal({});
  // React never mounted this instance, so there is no state to update.
  modal.setState = () => {};
  // The private functions behind its buttons.
  const { paste, close } = Object(modal);
  paste();
  // The clipboard is read asynchronously, so the test waits until the text has led to a fetch
  // before it closes anything.
  await expect.poll(() => fetched.mock.calls.length).toBe(1);
  if (isClosed) await close();
  answer({} as Payload);
  await expect.poll(() => review.mock.calls.length).toBe(1);
  expect(cleared).toEqual(expected);
});

const address = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
const other = 'rvYAfWj5gh67oV6fW32ZzP3Aw4Eubs59B';

test.each([undefined, StringType.XrplDestination])(
  'explains an invalid amount (wanted kind of text: %s)',
  async (type) => {
    await Localize.setLocale('en');
    // Presses the first button at once, as otherwise `takeText` could wait for an answer.
    const told = vi.spyOn(dialogs, 'alert').mockImplementation(({ buttons }) => buttons?.[0]?.onPress?.());
    await takeText({ type }, { text: `${address}?amount=1,000`, isPasted: false, leave: async () => true });
    expect(told.mock.calls).toMatchObject([[{ message: "1,000 can't be read as an amount." }]]);
  },
);

const { webHost, helpHosts } = settings;

// The `/detect/` links here can't be used, the third because it names two different recipients.
// They are only explained, while ordinary pages are offered for the browser.
test.each([
  [`${webHost}/detect/feature:other?type=x`, 'OK', false],
  [`${webHost}/detect/secret:x?type=alt-family-seed&name=foo`, 'OK', false],
  [`${webHost}/detect/request:${address}?to=${other}`, 'OK', false],
  [`${webHost}/about`, 'Continue', true],
  [`${webHost}/about`, 'Cancel', false],
  [`${helpHosts[0]}/tangem-cards`, 'Continue', true],
])("the maker's link %s opens in a browser after the answer %s: %s", async (link, answer, isOpened) => {
  await Localize.setLocale('en');
  const ask = vi.spyOn(dialogs, 'alert').mockImplementation(({ buttons }) => {
    buttons?.find(({ text }) => text === answer)?.onPress?.();
  });
  const open = vi.spyOn(Linking, 'openURL').mockResolvedValue(undefined);
  const leave = vi.fn(async () => true);
  const readsOn = await takeText({}, { text: `https://${link}`, isPasted: false, leave });
  const times = isOpened ? 1 : 0;
  // One question in every row; the browser opens and the scanner closes only after Continue.
  expect([ask, open, leave].map(({ mock }) => mock.calls.length)).toEqual([1, times, times]);
  // `true` tells the scanner to read on, which it should do when nothing was opened.
  expect(readsOn).toBe(!isOpened);
});

test("the link on the maker's cards opens the screen that adds an account", async () => {
  vi.spyOn(Arrivals, 'makeRoom').mockResolvedValue(true);
  vi.spyOn(Navigator, 'popToRoot').mockResolvedValue(true);
  const push = vi.spyOn(Navigator, 'push').mockResolvedValue(true);
  await takeText({}, { text: `https://${webHost}/tangem`, isPasted: false, leave: async () => true });
  expect(push).toHaveBeenCalledExactlyOnceWith(AppScreens.Account.Add);
});
