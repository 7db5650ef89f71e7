/**
 * Loads pages for the wallet's web view, because a frame in a browser can't send its own headers.
 */
import { randomUUID } from 'node:crypto';
import { settings } from '#/base/settings';
import type { State } from './call';
import { findPage } from './pages';

/** These hosts don't exist. This server has their pages. */
const ownHosts = [settings.webHost, settings.formerWebHost];

export class Relay {
  /** The loaded pages, by the path under which the frame gets them. */
  private readonly fetched = new Map<string, string>();

  constructor(private readonly state: State) {}

  /** Returns `undefined` for the pages of other servers. */
  addressOf(uri: unknown): URL | undefined {
    const address = URL.canParse(String(uri)) ? new URL(String(uri)) : undefined;
    return address && [new URL(this.state.url).host, ...ownHosts].includes(address.host) ? address : undefined;
  }

  /** Loads the page, and returns the address that the frame can open. */
  fetch(address: URL, headers: unknown): object {
    const content = findPage(address, Object(headers), this.state);
    if (!content) return { error: 'There is no such page.' };
    const path = `/relayed/${randomUUID()}`;
    this.fetched.set(path, content);
    return { address: this.state.url + path };
  }

  get(path: string): string | undefined {
    return this.fetched.get(path);
  }
}
