/**
 * Push messages. Browsers offer no push service without a server of their maker. So messages arrive through an event
 * stream while the app is open, and the browser shows them as notifications.
 */
import EventEmitter from 'eventemitter3';
import { asking } from '#/platform/browser-questions';
import { installationId } from './unique-id-provider';

export interface PushMessage {
  messageId?: string;
  /** Written by the sender, so check it before use. */
  data?: Record<string, unknown>;
  notification?: { title?: string; body?: string; ios?: { badge?: number } };
}

/** Milliseconds until the next attempt to connect. */
const pauseMs = 3000;

type Listener = (message: PushMessage) => void;

const listeners = new EventEmitter<{ message: Listener; opened: Listener; gap: () => void }>();

/** Messages that arrived while the app was in front. They wait until the app has decided whether to show them. */
const undecided = new Map<string, PushMessage>();

function receive(event: MessageEvent<string>): void {
  const { opened, ...message }: PushMessage & { opened?: boolean } = JSON.parse(event.data);
  if (opened) {
    listeners.emit('opened', message);
  } else if (document.visibilityState === 'visible') {
    if (message.messageId) undecided.set(message.messageId, message);
    listeners.emit('message', message);
  } else {
    show(message);
  }
}

function show(message: PushMessage): void {
  const { title = document.title, body } = message.notification ?? {};
  const notification = create(title, { body, tag: message.messageId });
  if (!notification) return;
  notification.onclick = () => {
    // In a wide window, the app is inside a frame, and only the outer page can bring the window to the front.
    window.top?.focus();
    window.focus();
    notification.close();
    listeners.emit('opened', message);
  };
  // In some browsers, the notification would stay after the page was closed, and a click on it would do nothing.
  window.addEventListener('pagehide', () => notification.close());
}

/** Chrome on Android doesn't allow notifications of a page, even if the user has agreed. */
function create(title: string, options: NotificationOptions): Notification | undefined {
  try {
    return new Notification(title, options);
  } catch (failure) {
    console.warn('This browser shows no notifications of a page.', failure);
  }
}

/** Decides about a message that arrived while the app was in front. */
export function decide(messageId: string, present: boolean): void {
  const message = undecided.get(messageId);
  undecided.delete(messageId);
  if (message && present) show(message);
}

export const PushMessaging = {
  /**
   * Opens the stream at the address followed by "/" and the device's token. A message with `opened` counts as tapped.
   */
  connect(address: string, isFirst = true): void {
    const stream = new EventSource(`${address}/${installationId('push-token')}`);
    stream.onmessage = receive;
    stream.onopen = () => {
      if (!isFirst) listeners.emit('gap');
      isFirst = false;
    };
    // Browsers reconnect after a lost connection, but not after an error, such as that of a server that is still
    // starting.
    stream.onerror = () => {
      if (stream.readyState === EventSource.CLOSED) setTimeout(() => PushMessaging.connect(address, isFirst), pauseMs);
    };
  },

  hasPermission: async (): Promise<boolean> => 'Notification' in globalThis && Notification.permission === 'granted',

  requestPermission: async (): Promise<boolean> =>
    'Notification' in globalThis && (await asking(Notification.requestPermission())) === 'granted',

  getToken: async (): Promise<string> => installationId('push-token'),

  /** Called for a message that arrives while the app is in front. */
  onMessage: (listener: Listener) => listeners.on('message', listener),

  /** Called when the stream is back after an interruption. Messages may have been missed. */
  onGap: (listener: () => void) => listeners.on('gap', listener),

  /** Called when the user has tapped a message. */
  onNotificationOpenedApp: (listener: Listener) => listeners.on('opened', listener),

  /**
   * Returns the message whose tap has started the app. There is none here, because notifications end with their page.
   */
  getInitialNotification: async (): Promise<PushMessage | undefined> => undefined,
};
