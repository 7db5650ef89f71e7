import { afterEach, expect, test, vi } from 'vitest';
import { LocalNotificationModule } from './local-notification';
import { type PushMessage, PushMessaging } from './push-messaging';

const page = { visibilityState: 'visible', title: 'Kelvo' };
const shown: { title: string; body?: string; onclick?: () => void; close(): void }[] = [];
let address: URL;
let deliver: (event: { data: string }) => void;
let open: () => void;

vi.stubGlobal('document', page);
const browserWindow = { focus: vi.fn() };
// A real EventTarget, so that the module's "pagehide" listener can be triggered. `top` is a
// separate object to tell the outer page's focus from the frame's.
vi.stubGlobal('window', Object.assign(new EventTarget(), { focus: () => {}, top: browserWindow }));
vi.stubGlobal(
  'EventSource',
  class {
    constructor(url: string) {
      address = new URL(url);
    }
    /**
     * `connect` assigns its handlers to the stream, and these setters catch them for the tests to
     * call.
     */
    set onmessage(listener: typeof deliver) {
      deliver = listener;
    }
    set onopen(listener: typeof open) {
      open = listener;
    }
  },
);
vi.stubGlobal(
  'Notification',
  class {
    constructor(title: string, { body }: { body?: string }) {
      // Records the instance itself, so the `onclick` that the module sets later is found here
      // too.
      shown.push(Object.assign(this, { title, body, close: vi.fn() }));
    }
  },
);

const heard = vi.fn();
const opened = vi.fn();
PushMessaging.onMessage(heard);
PushMessaging.onNotificationOpenedApp(opened);

const message: PushMessage = { messageId: 'm1', data: { category: 'SIGNTX' }, notification: { body: 'Sign?' } };
const receive = (more = {}) => deliver({ data: JSON.stringify({ ...message, ...more }) });

PushMessaging.connect('http://127.0.0.1:8081/push');

afterEach(() => {
  page.visibilityState = 'visible';
  shown.length = 0;
  // Empties the recorded calls, while the mocks stay subscribed.
  vi.clearAllMocks();
});

test('opens the stream of this device', async () => {
  expect(address.pathname).toBe(`/push/${await PushMessaging.getToken()}`);
});

test('reports that messages may have been missed when the stream is back after an interruption', () => {
  const gap = vi.fn();
  PushMessaging.onGap(gap);
  // The first opening is the normal start. No other test may open the stream before, or this one
  // would count as a return.
  open();
  expect(gap).not.toHaveBeenCalled();
  open();
  expect(gap).toHaveBeenCalledOnce();
});

test('in front, the app gets a message first and decides whether to show it', () => {
  receive();
  expect(heard.mock.calls).toEqual([[message]]);
  expect(shown).toEqual([]);
  LocalNotificationModule.complete('m1', true);
  // The first decision has removed the message from the waiting ones, so the second shows nothing.
  LocalNotificationModule.complete('m1', true);
  expect(shown).toMatchObject([{ title: 'Kelvo', body: 'Sign?' }]);
  receive();
  LocalNotificationModule.complete('m1', false);
  expect(shown).toHaveLength(1);
});

test("in the background, a message is shown at once, and a tap on it opens the app's window", () => {
  page.visibilityState = 'hidden';
  receive();
  expect(heard).not.toHaveBeenCalled();
  shown[0]?.onclick?.();
  expect(browserWindow.focus).toHaveBeenCalled();
  expect(opened.mock.calls).toEqual([[message]]);
});

test('notifications disappear with their page', () => {
  page.visibilityState = 'hidden';
  receive();
  expect(shown[0]?.close).not.toHaveBeenCalled();
  window.dispatchEvent(new Event('pagehide'));
  expect(shown[0]?.close).toHaveBeenCalled();
});

test('goes on working if the browser refuses to show a notification', () => {
  // Stays in place for later tests, so those can't expect a notification.
  vi.stubGlobal(
    'Notification',
    class {
      constructor() {
        throw new TypeError('Illegal constructor');
      }
    },
  );
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  receive();
  LocalNotificationModule.complete('m1', true);
  expect([heard.mock.calls.length, warn.mock.calls.length]).toEqual([1, 1]);
});

test('a message may arrive as one that was tapped already', () => {
  // The page is visible here, but `opened` is checked first. It is also taken out of the message
  // that listeners get.
  receive({ opened: true });
  expect(opened.mock.calls).toEqual([[message]]);
  expect(heard).not.toHaveBeenCalled();
});
