import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import type { Recipient } from '#/screens/payments/destination/destination-search';

/**
 * Asks for the tag of a recipient. Only a tag that the user has confirmed counts, a scanned one too: without it nothing is
 * called.
 */
export function enterTag(destination: Recipient, buttonType: 'next' | 'set', onTag: (tag?: number) => void): void {
  const show = (tag = destination.tag) =>
    void Navigator.showOverlay(AppScreens.Overlay.EnterDestinationTag, {
      destination: { ...destination, tag },
      buttonType,
      onFinish: (text) => onTag(text === '' ? undefined : Number(text)),
      onScannerRead: (scanned) => show(scanned.tag),
      onScannerClose: () => show(tag),
    });
  show();
}
