/**
 * Push messages: the permission, the device's token, and the count of open requests on the Events tab.
 */
import EventEmitter from 'eventemitter3';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { LoggerService } from '#/base/logger';
import { LocalNotificationModule } from '#/platform/modules/local-notification';
import { PushMessaging } from '#/platform/modules/push-messaging';

class PushNotifications extends EventEmitter<{ signRequestUpdate: [] }> {
  private readonly logger = LoggerService.createLogger('Push');

  async initialize(): Promise<void> {
    if (!(await this.checkPermission())) this.logger.warn('The push permission or token is missing');
  }

  /** Whether messages may be shown and can reach this device. Without an answer they can't. */
  async checkPermission(): Promise<boolean> {
    try {
      return (await PushMessaging.hasPermission()) && Boolean(await this.getToken());
    } catch (failure) {
      this.logger.error('checkPermission', failure);
      return false;
    }
  }

  async requestPermission(): Promise<boolean> {
    try {
      return (await PushMessaging.requestPermission()) && Boolean(await this.getToken());
    } catch (failure) {
      this.logger.error('requestPermission', failure);
      return false;
    }
  }

  async getToken(): Promise<string | undefined> {
    try {
      return await PushMessaging.getToken();
    } catch (failure) {
      this.logger.error('getToken', failure);
      return undefined;
    }
  }

  async updateBadge(count: unknown): Promise<void> {
    if (typeof count !== 'number') {
      this.logger.warn(`expected number for badge count but received "${typeof count}"`);
      return;
    }
    try {
      await LocalNotificationModule.setBadge(count);
    } catch (failure) {
      this.logger.warn('LocalNotificationModule.setBadge', failure);
    }
    Navigator.setBadge(AppScreens.TabBar.Events, count === 0 ? '' : String(count));
  }
}

export const PushNotificationsService = new PushNotifications();
