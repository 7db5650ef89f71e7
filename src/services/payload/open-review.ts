/**
 * Opens the review of a sign request above everything else.
 */
import { Navigator } from '#/app/navigation/navigator';
import type { ShowArguments } from '#/app/navigation/screens';
import { AppScreens } from '#/base/constants';
import type { SignableTransaction } from '#/ledger/model/factory';
import { Navigation } from '#/platform/navigation';
import type { Payload } from './payload';

type Review = typeof AppScreens.Modal.ReviewTransaction;
type Callbacks = Omit<NonNullable<ShowArguments<Review>[0]>, 'payload'>;

/** The request of the last review. */
let reviewed: Payload | undefined;

/**
 * Returns the request that people review, also after signing, while the result is shown. After the review has failed,
 * this is `undefined`, because the request may then be opened again.
 */
export function findReviewed(): Payload | undefined {
  const id = AppScreens.Modal.ReviewTransaction;
  return Navigation.openModals().includes(id) && !Navigation.isUntouched(id) ? reviewed : undefined;
}

export const isUnderReview = (uuid: string): boolean => findReviewed()?.hasId(uuid) ?? false;

/**
 * Resolves to `false` if the review couldn't be shown. There is only one review at a time, and the one before counts as
 * closed.
 */
export async function openReview(payload: Payload, callbacks: Callbacks = {}): Promise<boolean> {
  const props = { ...callbacks, payload };
  const options = { modalPresentationStyle: 'fullScreen' } as const;
  const isShown = await Navigator.showModal(AppScreens.Modal.ReviewTransaction, props, options);
  if (isShown) reviewed = payload;
  else callbacks.onClose?.();
  return isShown;
}

/** Resolves when the review has closed: to the signed transaction, or to `undefined` if people haven't signed. */
export function awaitReview(payload: Payload): Promise<SignableTransaction | undefined> {
  return new Promise((resolve, reject) => {
    openReview(payload, { onResolve: resolve, onClose: () => resolve(undefined) }).catch(reject);
  });
}
