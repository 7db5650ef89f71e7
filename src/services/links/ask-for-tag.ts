/**
 * Asks for the destination tag if a text has a number beside the address that may be one.
 */
import { ask } from '#/app/dialogs/questions';
import { AppScreens } from '#/base/constants';
import type { Destination } from './destination';

/**
 * Resolves to an object without `tag` if the user says that there is none, and to `undefined` if the question couldn't
 * be shown or was closed.
 */
export function askForTag({ to, doubtfulTag }: Destination): Promise<{ tag?: number } | undefined> {
  return ask(AppScreens.Overlay.EnterDestinationTag, (answer: (given: { tag?: number }) => void) => ({
    destination: { name: '', address: to, doubtfulTag },
    buttonType: 'ask',
    onFinish: (tag) => answer(tag === '' ? {} : { tag: Number(tag) }),
  }));
}
