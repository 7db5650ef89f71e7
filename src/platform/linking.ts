/**
 * Links: those that the app opens, and those that open the app.
 */
import EventEmitter from 'eventemitter3';
import { dialogs } from '#/platform/dialogs';

/** What these name would run or show in the app's own page, or in place of it. Any other app's scheme may be opened. */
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

/** Hands a link to the running app, as the system does on a phone. */
export function sendLink(url: string): void {
  events.emit('url', { url });
}

/** The link that the page was opened with. It leaves the address, so that loading the page again doesn't repeat it. */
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
    // A tab of its own would stay behind, empty, once the other app has opened. The app's frame may open no other app.
    else window.top?.location.assign(url.href);
  },

  /** A page can't open the browser's settings, only tell where they are. */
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
