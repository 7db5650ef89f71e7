import { AppScreens } from '#/base/constants';
import type { Recipient } from '#/screens/payments/destination/destination-search';
import type { Session } from '#/screens/payments/session';
import type { EnterDestinationTagOverlayProps } from './enter-destination-tag-overlay';

/**
 * Asks for the tag of a recipient. `onTag` gets `undefined` when the user has confirmed that there is none, and isn't
 * called when he closes the panel. The panel makes way for the scanner, and opens again with the text in `typed`, because
 * he also has to confirm a scanned tag.
 */
export async function enterTag(
  session: Session,
  destination: Recipient,
  buttonType: EnterDestinationTagOverlayProps['buttonType'],
  onTag: (tag?: number) => void,
  typed?: string,
): Promise<void> {
  const openAgain = (text: string) => void enterTag(session, destination, buttonType, onTag, text);
  const text = await session.ask(AppScreens.Overlay.EnterDestinationTag, (onFinish: (text: string) => void) => ({
    destination,
    buttonType,
    typed,
    onFinish,
    onScannerRead: ({ tag }) => openAgain(String(tag)),
    onScannerClose: openAgain,
  }));
  if (text !== undefined) onTag(text === '' ? undefined : Number(text));
}
