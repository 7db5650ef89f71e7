/**
 * Reads the backend's answers. They come from outside, so they are checked first.
 */
import { ErrorMessages } from '#/base/constants';
import { ApiError } from './api-error';

export type BackendReply = Record<string, unknown>;

/** Members that contain tokens. They are removed from errors, because errors are logged, shown and mailed. */
const secretMembers = new Set(['accessToken', 'refresh_token', 'bearer_hash', 'ott']);

/**
 * The length of the longest answer, in characters. Real answers are much shorter, and reading a longer one would block
 * the app.
 */
const LONGEST_REPLY = 2_000_000;

/** Returns the object or list in `text`. Throws for anything else. */
export function safeParse(text: string): BackendReply {
  if (text.length > LONGEST_REPLY) throw new Error(ErrorMessages.invalidJson);
  const parsed: unknown = JSON.parse(text);
  if (typeof parsed !== 'object' || parsed === null) throw new Error(ErrorMessages.invalidJson);
  if (hasForbiddenMember(parsed)) throw new TypeError('Object contains forbidden prototype property');
  return parsed as BackendReply;
}

function hasForbiddenMember(value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return Object.hasOwn(value, '__proto__') || Object.values(value).some(hasForbiddenMember);
}

export async function readReply(response: Response): Promise<BackendReply> {
  const { status } = response;
  const reply = await response
    .text()
    .then(safeParse)
    .catch(({ message }: Error) => {
      const detail = message === ErrorMessages.invalidJson ? '' : ` ${message}`;
      throw new ApiError(ErrorMessages.invalidJson + detail, undefined, undefined, status);
    });
  if (status === 200 && !reply.error) return reply;
  const shown = JSON.stringify(reply, (name, value) => (secretMembers.has(name) ? '' : value));
  const { code, reference } = Object(reply.error) as { code?: number; reference?: string };
  throw new ApiError(`Api error ${status} ${shown}`, Number(code), reference, status);
}
