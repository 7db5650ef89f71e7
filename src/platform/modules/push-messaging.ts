/**
 * Push messages. A browser has no push platform that reaches a page without a server of its maker's between, so they
 * come by an event stream while the app is open, and the browser's own notifications show them.
 */
import EventEmitter from 'eventemitter3';
import { asking } from '#/platform/questions';
import { installationId } from './unique-id-provider';

export interface PushMessage {
  messageId?: string;
  /** What the app is to do with it, as somebody has sent it: check before use. */
  data?: Record<string, unknown>;
  notification?: { title?: string; body?: string; ios?: { badge?: number } };
}

/** Until the next attempt to listen. */
const pauseMs = 3000;

type Listener = (message: PushMessage) => void;

const listeners = new EventEmitter<{ message: Listener; opened: Listener }>();

/** Messages that came while the app was in front, until it has said whether to show them. */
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
    // In a wide window the app is a frame, and only the page around it can bring the window to the front.
    window.top?.focus();
    window.focus();
    notification.close();
    listeners.emit('opened', message);
  };
  // In some browsers it would stay when the page has gone, and a click on it would do nothing.
  window.addEventListener('pagehide', () => notification.close());
}

/** Chrome on Android refuses those of a page, also with the user's permission. */
function create(title: string, options: NotificationOptions): Notification | undefined {
  try {
    return new Notification(title, options);
  } catch (failure) {
    console.warn('This browser shows no notifications of a page.', failure);
  }
}

/** Ends the wait of a message that came while the app was in front. */
export function decide(messageId: string, present: boolean): void {
  const message = undecided.get(messageId);
  undecided.delete(messageId);
  if (message && present) show(message);
}

export const PushMessaging = {
  /** Starts the stream, at the address with "/" and the device's token. A message with `opened` counts as tapped. */
  connect(address: string): void {
    const stream = new EventSource(`${address}/${installationId('push-token')}`);
    stream.onmessage = receive;
    // After a broken connection browsers try again, but not after a refusal, such as that of a server that is starting.
    stream.onerror = () => {
      if (stream.readyState === EventSource.CLOSED) setTimeout(() => PushMessaging.connect(address), pauseMs);
    };
  },

  hasPermission: async (): Promise<boolean> => 'Notification' in globalThis && Notification.permission === 'granted',

  requestPermission: async (): Promise<boolean> =>
    'Notification' in globalThis && (await asking(Notification.requestPermission())) === 'granted',

  getToken: async (): Promise<string> => installationId('push-token'),

  /** A message while the app is in front. */
  onMessage: (listener: Listener) => listeners.on('message', listener),

  /** The user has tapped a message. */
  onNotificationOpenedApp: (listener: Listener) => listeners.on('opened', listener),

  /** The message whose tap has started the app: none, as a page's notifications end with it. */
  getInitialNotification: async (): Promise<PushMessage | undefined> => undefined,
};
