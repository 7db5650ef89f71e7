/**
 * Makes a web view's request for it: a frame of a browser can't send headers of its own.
 */
import { randomUUID } from 'node:crypto';
import { settings } from '#/base/settings';
import type { State } from './call';
import { findPage } from './pages';

/** These names lead nowhere: their pages are served here. */
const ownHosts = [settings.webHost, settings.formerWebHost];

export class Relay {
  /** The pages that were fetched, by the path that they got. */
  private readonly fetched = new Map<string, string>();

  constructor(private readonly state: State) {}

  /** Nothing for a page of somebody else. */
  addressOf(uri: unknown): URL | undefined {
    const address = URL.canParse(String(uri)) ? new URL(String(uri)) : undefined;
    return address && [new URL(this.state.url).host, ...ownHosts].includes(address.host) ? address : undefined;
  }

  /** Gives the address from which a frame can load it. */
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
