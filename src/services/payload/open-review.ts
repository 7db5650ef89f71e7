/**
 * Opens the review of a sign request, over the full screen.
 */
import { Navigator } from '#/app/navigation/navigator';
import type { ShowArguments } from '#/app/navigation/screens';
import { AppScreens } from '#/base/constants';
import { Navigation } from '#/platform/navigation';
import type { Payload } from './payload';

type Review = typeof AppScreens.Modal.ReviewTransaction;
type Callbacks = Omit<NonNullable<ShowArguments<Review>[0]>, 'payload'>;

/** In the last review. */
let reviewed: Payload | undefined;

/** Also once it is signed, while its outcome is shown. A review that has failed can be had again. */
export function isUnderReview(uuid: string): boolean {
  const id = AppScreens.Modal.ReviewTransaction;
  return Navigation.openModals().includes(id) && !Navigation.isUntouched(id) && reviewed?.getPayloadUUID() === uuid;
}

/** Answers whether it came up. There is one review at a time; any other counts as closed at once. */
export async function openReview(payload: Payload, callbacks: Callbacks = {}): Promise<boolean> {
  const props = { ...callbacks, payload };
  const options = { modalPresentationStyle: 'fullScreen' } as const;
  const isShown = await Navigator.showModal(AppScreens.Modal.ReviewTransaction, props, options);
  const { onClose, onDecline } = callbacks;
  if (isShown) {
    reviewed = payload;
    return true;
  }
  if (onClose) onClose();
  else onDecline?.(payload);
  return false;
}
