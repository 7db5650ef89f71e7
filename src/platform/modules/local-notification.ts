import { decide } from './push-messaging';

export const LocalNotificationModule = {
  /** The number on the app's icon, where the page is installed as an app. */
  async setBadge(count: number): Promise<void> {
    await navigator.setAppBadge?.(count);
  },

  /** Ends the handling of a push message that came while the app was in front: is it to be presented? */
  complete: (messageId: string, present: boolean): void => decide(messageId, present),
};
