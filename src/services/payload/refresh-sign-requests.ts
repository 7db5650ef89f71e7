/**
 * Tells the list of open requests to load again, once the backend has taken in what became of one.
 */
import { PushNotificationsService } from '#/services/push-notifications-service';

const PAUSE_MS = 1000;

export function refreshSignRequests(): void {
  setTimeout(() => PushNotificationsService.emit('signRequestUpdate'), PAUSE_MS);
}
