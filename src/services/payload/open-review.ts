/**
 * Opens the review of a sign request, over the full screen.
 */
import { Navigator } from '#/app/navigation/navigator';
import type { ShowArguments } from '#/app/navigation/screens';
import { AppScreens } from '#/base/constants';
import type { Payload } from './payload';

type Review = typeof AppScreens.Modal.ReviewTransaction;
type Callbacks = Omit<NonNullable<ShowArguments<Review>[0]>, 'payload'>;

export function openReview(payload: Payload, callbacks?: Callbacks): Promise<boolean> {
  const props = { ...callbacks, payload };
  return Navigator.showModal(AppScreens.Modal.ReviewTransaction, props, { modalPresentationStyle: 'fullScreen' });
}
