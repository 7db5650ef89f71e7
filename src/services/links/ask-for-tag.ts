/**
 * Asks for the tag where a text has a number beside the address that may be meant as one.
 */
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import type { Destination } from './destination';

/**
 * Without a tag, the user has said that there is none. Without an answer, nothing goes on: nobody was asked, or the question
 * was closed.
 */
export function askForTag({ to, doubtfulTag }: Destination): Promise<{ tag?: number } | undefined> {
  return new Promise((resolve) => {
    const noAnswer = () => resolve(undefined);
    Navigator.showOverlay(AppScreens.Overlay.EnterDestinationTag, {
      destination: { name: '', address: to, doubtfulTag },
      buttonType: 'ask',
      onFinish: (tag) => resolve(tag === '' ? {} : { tag: Number(tag) }),
      onClose: noAnswer,
    }).then((isShown) => isShown || noAnswer());
  });
}
