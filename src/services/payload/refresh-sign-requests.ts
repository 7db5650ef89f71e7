/**
 * Reloads the list of open requests after the backend has received the result of one.
 */
import { BackendService } from '#/services/backend-service';
import { PushNotificationsService } from '#/services/push-notifications-service';

const PAUSE_MS = 1000;

export function refreshSignRequests(): void {
  setTimeout(() => {
    // The list also updates the number on its tab. Before somebody has opened it, this call does so.
    if (!PushNotificationsService.emit('signRequestUpdate')) void BackendService.ping();
  }, PAUSE_MS);
}
