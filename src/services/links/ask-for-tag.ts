/**
 * Asks for the destination tag if a text has a number beside the address that may be one.
 */
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import type { Destination } from './destination';

/**
 * Resolves to an object without `tag` if the user says that there is none, and to `undefined` if the question couldn't
 * be shown or was closed.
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
