/**
 * Declines a sign request.
 */
import { needed } from '#/base/within';
import type { Payload } from './payload';
import { refreshSignRequests } from './refresh-sign-requests';
import { SignedRequests } from './signed-requests';

/** Resolves when it is certain what the requester hears. */
export async function decline(payload: Payload, ...reason: Parameters<Payload['reject']>): Promise<void> {
  // This is saved at once, because the app may end during the search.
  payload.reject(...reason);
  // A node may have refused a payment, and still have submitted it later. Then the requester hears that it is paid.
  await needed(SignedRequests.restore(payload.getPayloadUUID())).catch(() => false);
  refreshSignRequests();
}
