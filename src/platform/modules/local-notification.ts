import { decide } from './push-messaging';

export const LocalNotificationModule = {
  /** Sets the number on the app's icon, if the page is installed as an app. */
  async setBadge(count: number): Promise<void> {
    await navigator.setAppBadge?.(count);
  },

  /** Decides whether a push message that arrived while the app was in front is shown. */
  complete: (messageId: string, present: boolean): void => decide(messageId, present),
};
