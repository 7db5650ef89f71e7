import { AppScreens } from '#/base/constants';
import type { Recipient } from '#/screens/payments/destination/destination-search';
import type { Session } from '#/screens/payments/session';
import type { EnterDestinationTagOverlayProps } from './enter-destination-tag-overlay';

interface Answer {
  /** Of the field. */
  text: string;
  /** Otherwise the scanner has taken the place of the sheet, which comes back with this text. */
  isFinal: boolean;
}

/**
 * Asks for the tag of a recipient. Only a tag that the user has confirmed counts, a scanned one too: without it nothing goes
 * on.
 */
export async function enterTag(
  session: Session,
  destination: Recipient,
  buttonType: EnterDestinationTagOverlayProps['buttonType'],
  typed?: string,
): Promise<number | undefined> {
  const { text, isFinal } = await session.ask(
    AppScreens.Overlay.EnterDestinationTag,
    (answer: (value: Answer) => void) => ({
      destination,
      buttonType,
      typed,
      onFinish: (text) => answer({ text, isFinal: true }),
      onScannerRead: ({ tag }) => answer({ text: String(tag), isFinal: false }),
      onScannerClose: (text) => answer({ text, isFinal: false }),
    }),
  );
  if (!isFinal) return enterTag(session, destination, buttonType, text);
  return text === '' ? undefined : Number(text);
}
