import { AppScreens } from '#/base/constants';
import type { Recipient } from '#/screens/payments/destination/destination-search';
import type { Session } from '#/screens/payments/session';
import type { EnterDestinationTagOverlayProps } from './enter-destination-tag-overlay';

interface Answer {
  /** The text of the field. */
  text: string;
  /** `false` when the scanner has replaced the panel, which then opens again with `text`. */
  isFinal: boolean;
}

/**
 * Asks for the tag of a recipient. Returns `undefined` when the user has confirmed that there is none. He also has to
 * confirm a scanned tag. The promise never resolves if he closes the panel.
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
