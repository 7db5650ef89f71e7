/*
 * Runs the share function against a faked browser sheet that succeeds or throws, and checks the
 * reported action and the number of copy questions.
 */
import { expect, test, vi } from 'vitest';
import { dialogs } from './dialogs';
import { Share } from './share';

const share = vi.fn<() => Promise<void>>();
vi.stubGlobal('navigator', { canShare: () => true, share });
/**
 * Presses the first button, which is the closing one, at once; otherwise the promise of the copy
 * question would never settle.
 */
const ask = vi.spyOn(dialogs, 'alert').mockImplementation(({ buttons }) => void buttons?.[0]?.onPress?.(''));

test.each([
  ['has shared the text', undefined, 'sharedAction', 0],
  ['closes the sheet', new DOMException('', 'AbortError'), 'dismissedAction', 0],
  [
    'gets no sheet, and then does not want a copy either',
    new DOMException('', 'NotAllowedError'),
    'dismissedAction',
    1,
  ],
])('knows that somebody %s', async (_, failure, action, questions) => {
  // Resets the count but keeps the automatic answer.
  ask.mockClear();
  share.mockImplementation(async () => {
    if (failure) throw failure;
  });
  expect(await Share.share({ message: 'rShop' })).toEqual({ action });
  expect(ask).toHaveBeenCalledTimes(questions);
});
