/**
 * Tells the list of open requests to load again, once the backend has taken in what became of one.
 */
import { BackendService } from '#/services/backend-service';
import { PushNotificationsService } from '#/services/push-notifications-service';

const PAUSE_MS = 1000;

export function refreshSignRequests(): void {
  setTimeout(() => {
    // The list also asks for the count on its tab. Until somebody has opened it, nobody would.
    if (!PushNotificationsService.emit('signRequestUpdate')) void BackendService.ping();
  }, PAUSE_MS);
}
