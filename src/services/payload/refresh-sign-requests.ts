/**
 * Reloads the list of open requests after a review. The backend has a second to learn the result.
 */
import { BackendService } from '#/services/backend-service';

const PAUSE_MS = 1000;

export function refreshSignRequests(): void {
  setTimeout(() => BackendService.refreshRequests(), PAUSE_MS);
}
