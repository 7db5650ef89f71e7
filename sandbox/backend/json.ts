/**
 * Reads and writes JSON.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { Failure } from './failure';

export type Json = Record<string, unknown>;

const longestBody = 1_000_000;

/** Returns an object or a list. For any other value, the object has no members. */
export async function readBody(request: IncomingMessage): Promise<Json> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    // Checked before the chunk is kept, so the collected chunks never exceed the limit, which
    // counts bytes.
    if (size > longestBody) throw new Failure(413, 'The body is too long.');
    chunks.push(chunk);
  }
  // Joined before decoding, because a character of several bytes may be split between two chunks.
  const content = Buffer.concat(chunks).toString();
  if (!content) return {};
  try {
    return Object(JSON.parse(content));
  } catch {
    throw new Failure(400, 'The body is not JSON.');
  }
}

export function send(response: ServerResponse, status: number, content: object): void {
  response.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(content));
}

/**
 * Treats an empty string like a missing value, so that callers can supply a default with `??`.
 */
export const textOf = (value: unknown) => (typeof value === 'string' && value !== '' ? value : undefined);
