/**
 * Sends push messages to wallets in a browser. Each wallet keeps a stream of events open, under a token that it has
 * chosen.
 */
import { randomUUID } from 'node:crypto';
import type { ServerResponse } from 'node:http';

export interface PushMessage {
  /** Tells the wallet what to open. All values are texts. */
  data: Record<string, string>;
  title: string;
  body?: string;
  /** `true` if the message counts as tapped, so that the wallet opens it at once. */
  opened?: boolean;
}

export class PushStreams {
  private readonly streams = new Map<string, ServerResponse>();

  open(token: string, response: ServerResponse): void {
    response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' });
    response.write(': connected\n\n');
    this.streams.set(token, response);
    response.on('close', () => {
      if (this.streams.get(token) === response) this.streams.delete(token);
    });
  }

  /**
   * Sends a message to the wallet with this token, or to the last one that has connected. Returns `false` if it isn't
   * connected. `badge` is the number on the app's icon.
   */
  send(token = [...this.streams.keys()].at(-1) ?? '', { title, body, opened, ...rest }: PushMessage, badge: number) {
    const data = { ...rest.data, _badge_count: String(badge) };
    const message = { messageId: randomUUID(), data, notification: { title, body, ios: { badge } }, opened };
    return this.streams.get(token)?.write(`data: ${JSON.stringify(message)}\n\n`) !== undefined;
  }
}
