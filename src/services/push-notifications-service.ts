/**
 * Push messages: the permission, the device's token, the number of open requests on the Events tab, and what happens
 * when people tap a message.
 */
import EventEmitter from 'eventemitter3';
import { Platform } from 'react-native';
import { NavigationService } from '#/app/navigation/navigation-service';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { LoggerService } from '#/base/logger';
import { settings } from '#/base/settings';
import { latePart } from '#/platform/late-parts';
import { LocalNotificationModule } from '#/platform/modules/local-notification';
import { type PushMessage, PushMessaging } from '#/platform/modules/push-messaging';
import { AuthenticationService } from './authentication-service';
import { Arrivals } from './links/arrivals';

const loadOpenMessage = latePart(() => import('./links/open-message'));

interface Events {
  signRequestUpdate: [];
  /** Messages may have been missed, such as one about a new request. */
  gap: [];
}

class PushNotifications extends EventEmitter<Events> {
  /** The number of messages that have arrived while the app was in front. */
  messages = 0;
  private isListening = false;
  /** The message that has started the app may be reported a second time, as a tapped one. */
  private lastOpenedMessageId?: string;
  private readonly logger = LoggerService.createLogger('Push');

  async initialize(): Promise<void> {
    AuthenticationService.onceUnlocked(() => this.checkInitialNotification());
    if (!(await this.checkPermission())) this.logger.warn('The push permission or token is missing');
  }

  private listen(): void {
    if (this.isListening) return;
    this.isListening = true;
    PushMessaging.connect(settings.pushUrl);
    PushMessaging.onMessage((message) => this.handleNotification(message));
    PushMessaging.onGap(() => this.emit('gap'));
    PushMessaging.onNotificationOpenedApp((message) => this.handleNotificationOpen(message));
  }

  /** Handles a message that arrives while the app is in front. It opens nothing. */
  handleNotification({ messageId, data, notification }: PushMessage): void {
    this.messages += 1;
    if (data?.category === 'SIGNTX') this.emit('signRequestUpdate');
    void this.updateBadge(Number(Platform.OS === 'ios' ? notification?.ios?.badge : data?._badge_count) || 0);
    // A message that appears during a review would distract people.
    const isReviewing = NavigationService.getCurrentModal() === AppScreens.Modal.ReviewTransaction;
    if (messageId) LocalNotificationModule.complete(messageId, !isReviewing);
  }

  /** Call it when people have tapped a message. */
  handleNotificationOpen(message?: PushMessage): void {
    if (!message || message.messageId === this.lastOpenedMessageId) return;
    this.lastOpenedMessageId = message.messageId;
    Arrivals.add(message.messageId ?? JSON.stringify(message.data), async () => {
      const { openMessage } = await loadOpenMessage();
      await openMessage(message.data ?? {});
    });
  }

  /** Opens the message that has started the app, if there is one. */
  async checkInitialNotification(): Promise<void> {
    this.handleNotificationOpen(await PushMessaging.getInitialNotification());
  }

  /**
   * Resolves to `true` if messages may be shown and can reach this device. If this can't be found out, the answer is
   * `false`. The app begins to listen here, because people may have allowed messages in the browser's settings.
   */
  async checkPermission(): Promise<boolean> {
    try {
      const isGranted = (await PushMessaging.hasPermission()) && Boolean(await this.getToken());
      if (isGranted) this.listen();
      return isGranted;
    } catch (failure) {
      this.logger.error('checkPermission', failure);
      return false;
    }
  }

  async requestPermission(): Promise<boolean> {
    try {
      return (await PushMessaging.requestPermission()) && (await this.checkPermission());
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
