/**
 * Reloads the list of open requests after the backend has received the result of one.
 */
import { BackendService } from '#/services/backend-service';

const PAUSE_MS = 1000;

export function refreshSignRequests(): void {
  setTimeout(() => BackendService.refreshRequests(), PAUSE_MS);
}
