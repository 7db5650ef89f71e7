/*
 * Runs `ask` with the app's navigator and an overlay that draws nothing, and checks how each
 * question ends. An answer goes through the `onFinish` prop found in the navigation state, while
 * closing or aborting has to end in `undefined`. The service must be initialized first, because
 * `opened` relies on it to know the top overlay.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { NavigationService } from '#/app/navigation/navigation-service';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Navigation } from '#/platform/navigation';
import { findScreen } from '#/platform/navigation/state';
import { ask } from './questions';

const Tag = AppScreens.Overlay.EnterDestinationTag;
const recipient = { destination: { name: '', address: '' }, buttonType: 'ask' } as const;

const askForTag = (until?: AbortSignal) =>
  ask(Tag, (onFinish: (tag: string) => void) => ({ ...recipient, onFinish }), until);
/** Answers like a button in the overlay. */
const press = (tag: string) => Object(findScreen(Tag)?.props).onFinish(tag);
const opened = () => vi.waitFor(() => expect(NavigationService.getCurrentOverlay()).toBe(Tag));

beforeAll(async () => {
  Navigation.registerComponent(Tag, () => () => null);
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  await NavigationService.initialize();
});
// An answer settles the promise but leaves the overlay open. If it stayed, the next question with
// the same id couldn't open and would get `undefined`.
beforeEach(() => Navigation.dismissOverlay(Tag));

test.each<[string, (end: AbortController) => unknown, string | undefined]>([
  ['the first answer counts', () => ['7', '8'].forEach(press), '7'],
  ['something else closes it', () => Navigator.dismissTopOverlay(), undefined],
  ['its time is over', (end) => end.abort(), undefined],
])('a question ends: %s', async (_, finish, expected) => {
  const end = new AbortController();
  const tag = askForTag(end.signal);
  // `press` takes `onFinish` from the props of the open overlay, and would throw if the overlay
  // weren't there yet.
  await opened();
  await finish(end);
  expect(await tag).toBe(expected);
});

test.each<[string, (end: AbortController) => unknown]>([
  ['its time is over already', (end) => end.abort()],
  ['the same question is open already', () => Navigator.showOverlay(Tag, recipient)],
  [
    'its part of the app is missing',
    () => vi.spyOn(Navigation, 'showOverlay').mockRejectedValueOnce(new Error('gone')),
  ],
])('a question that can not open has no answer: %s', async (_, prevent) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const end = new AbortController();
  await prevent(end);
  expect(await askForTag(end.signal)).toBeUndefined();
});

test.each<[string, (end: AbortController) => unknown]>([
  ['is closed', () => Navigator.dismissOverlay(Tag)],
  ['gets too late', (end) => end.abort()],
])('a question has no answer if it %s while it opens', async (_, interrupt) => {
  const end = new AbortController();
  const tag = askForTag(end.signal);
  // Nothing waits for `opened()` here, so this comes before `ask` listens to `until`. It notices
  // an abort only when `showOverlay` has answered, and closes the overlay then.
  await interrupt(end);
  expect(await tag).toBeUndefined();
  expect(findScreen(Tag)).toBeUndefined();
  // The next question has its own end.
  await Navigator.showOverlay(Tag, recipient);
  // If the first question was closed rather than aborted, this is the first abort of its signal. A
  // listener left over from it would close the new overlay, which has the same id.
  end.abort();
  expect(findScreen(Tag)).toBeDefined();
});

test('the next question can open while the one before disappears, and its answer counts', async () => {
  const end = new AbortController();
  const first = askForTag(end.signal);
  await opened();
  press('7');
  const gone = Navigator.dismissOverlay(Tag);
  const second = askForTag();
  expect(await first).toBe('7');
  await gone;
  // The end of the first question doesn't close the second one.
  end.abort();
  await opened();
  press('8');
  expect(await second).toBe('8');
});
