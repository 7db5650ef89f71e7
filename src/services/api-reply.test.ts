/*
 * Checks which backend answers `readReply` returns unchanged and which it turns into an
 * `ApiError`, using `Response` objects built in memory.
 */
import { expect, test } from 'vitest';
import { ErrorMessages } from '#/base/constants';
import { readReply } from './api-reply';

test.each<[string, number, string, object]>([
  ['an error of the backend', 200, '{"error":{"code":404,"reference":"R"}}', { code: 404, reference: 'R' }],
  ['a status other than 200', 201, '{"fine":true}', { code: -1, message: 'Api error 201 {"fine":true}' }],
  ['an empty answer', 200, '', { code: -1 }],
  ['a number', 200, '1', { message: ErrorMessages.invalidJson }],
  ['an answer that is too long', 200, JSON.stringify(['a'.repeat(2_000_000)]), { message: ErrorMessages.invalidJson }],
  [
    'a member that would change the prototype',
    200,
    '{"a":[{"\\u005F_proto__":{}}]}',
    { message: expect.stringContaining('forbidden prototype') },
  ],
  [
    'an answer with tokens, which the error must not show',
    201,
    '{"accessToken":"secret","ott":"secret"}',
    { message: 'Api error 201 {"accessToken":"","ott":""}' },
  ],
])('rejects %s', async (_, status, text, expected) => {
  const reading = readReply(new Response(text, { status }));
  // Compares only the members that a row names.
  await expect(reading).rejects.toMatchObject({ name: 'ApiError', ...expected });
});

// A list passes too, because its `typeof` is also `object`.
test.each([{ badge: 0 }, [1]])('accepts the answer %j', async (content) => {
  expect(await readReply(Response.json(content))).toEqual(content);
});
