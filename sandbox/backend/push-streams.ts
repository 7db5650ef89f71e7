/**
 * Push messages for wallets that run in a browser: each keeps a stream of events open under the token that it chose.
 */
import { randomUUID } from 'node:crypto';
import type { ServerResponse } from 'node:http';

export interface PushMessage {
  /** What the wallet is to do with it. All values are texts. */
  data: Record<string, string>;
  title: string;
  body?: string;
  /** Counts as tapped: the wallet opens it at once. */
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
   * Answers whether anybody was there to receive it. Without a token it goes to whoever came last. The badge is the number
   * on the app's icon.
   */
  send(token = [...this.streams.keys()].at(-1) ?? '', { title, body, opened, ...rest }: PushMessage, badge: number) {
    const data = { ...rest.data, _badge_count: String(badge) };
    const message = { messageId: randomUUID(), data, notification: { title, body, ios: { badge } }, opened };
    return this.streams.get(token)?.write(`data: ${JSON.stringify(message)}\n\n`) !== undefined;
  }
}
