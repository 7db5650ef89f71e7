/**
 * Answers of the backend, read with suspicion.
 */
import { ErrorMessages } from '#/base/constants';
import { ApiError } from './api-error';

export type Reply = Record<string, unknown>;

/** Members that hold tokens. Failures are logged, shown and mailed with the answer that caused them. */
const secretMembers = new Set(['accessToken', 'refresh_token', 'bearer_hash', 'ott']);

/** Letters. Nothing that the app asks for is nearly as long, and reading more would hold it up. */
const LONGEST_REPLY = 2_000_000;

/** The answer as an object or a list; anything else is an error. */
export function safeParse(text: string): Reply {
  if (text.length > LONGEST_REPLY) throw new Error(ErrorMessages.invalidJson);
  const parsed: unknown = JSON.parse(text);
  if (typeof parsed !== 'object' || parsed === null) throw new Error(ErrorMessages.invalidJson);
  if (hasForbiddenMember(parsed)) throw new TypeError('Object contains forbidden prototype property');
  return parsed as Reply;
}

function hasForbiddenMember(value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return Object.hasOwn(value, '__proto__') || Object.values(value).some(hasForbiddenMember);
}

export async function readReply(response: Response): Promise<Reply> {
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
