import { AppScreens } from '#/base/constants';
import type { Recipient } from '#/screens/payments/destination/destination-search';
import type { Session } from '#/screens/payments/session';
import type { EnterDestinationTagOverlayProps } from './enter-destination-tag-overlay';

/** The text of the field, or what it is to show next: the scanner takes the place of the sheet. */
type Answer = { text: string } | { tag?: number };

/**
 * Asks for the tag of a recipient. Only a tag that the user has confirmed counts, a scanned one too: without it nothing goes
 * on.
 */
export async function enterTag(
  session: Session,
  destination: Recipient,
  buttonType: EnterDestinationTagOverlayProps['buttonType'],
): Promise<number | undefined> {
  const given = await session.ask(AppScreens.Overlay.EnterDestinationTag, (answer: (value: Answer) => void) => ({
    destination,
    buttonType,
    onFinish: (text) => answer({ text }),
    onScannerRead: ({ tag }) => answer({ tag }),
    onScannerClose: () => answer({ tag: destination.tag }),
  }));
  if (!('text' in given)) return enterTag(session, { ...destination, ...given }, buttonType);
  return given.text === '' ? undefined : Number(given.text);
}
