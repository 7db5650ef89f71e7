/**
 * Links that the app opens, and links that open the app.
 */
import EventEmitter from 'eventemitter3';
import { dialogs } from '#/platform/dialogs';

/**
 * Links with these schemes would run code or show content in the app's own page, or replace it. All other schemes may
 * be opened by other apps.
 */
const refused = new Set([
  'javascript:',
  'data:',
  'vbscript:',
  'blob:',
  'file:',
  'filesystem:',
  'about:',
  'view-source:',
  'ws:',
  'wss:',
]);
const isWeb = (url: URL) => url.protocol === 'https:' || url.protocol === 'http:';

function parse(text: string): URL | undefined {
  const url = URL.canParse(text) ? new URL(text) : undefined;
  return url && !refused.has(url.protocol) ? url : undefined;
}

const events = new EventEmitter<{ url: (event: { url: string }) => void }>();

/** Passes a link to the running app, as the system does on a phone. */
export function sendLink(url: string): void {
  events.emit('url', { url });
}

/**
 * Returns the link with which the page was opened, and removes it from the address, so that a reload doesn't open it
 * again.
 */
function takeInitialLink(): string | null {
  const address = new URL(location.href);
  const link = address.searchParams.get('link');
  if (link === null) return null;
  address.searchParams.delete('link');
  history.replaceState(history.state, '', address);
  return link;
}

let initialLink: string | null = null;

export const Linking = {
  async openURL(text: string): Promise<void> {
    const url = parse(text);
    if (!url) throw new Error('This link cannot be opened.');
    if (isWeb(url)) window.open(url.href, '_blank', 'noopener,noreferrer');
    // A new tab would stay open and empty after the other app has opened. The link must be opened from the outer page,
    // because the app's frame isn't allowed to open other apps.
    else window.top?.location.assign(url.href);
  },

  /** A page can't open the browser's settings. It can only tell people where they are. */
  async openSettings(): Promise<void> {
    dialogs.alert({
      title: 'Permissions',
      message:
        'Your browser keeps them: press the icon to the left of this page’s address, and open the site settings.',
    });
  },

  async getInitialURL(): Promise<string | null> {
    initialLink ??= takeInitialLink();
    return initialLink;
  },

  addEventListener(name: 'url', listener: (event: { url: string }) => void): { remove(): void } {
    events.on(name, listener);
    return { remove: () => void events.off(name, listener) };
  },
};
