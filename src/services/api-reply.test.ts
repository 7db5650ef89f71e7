import { expect, test } from 'vitest';
import { ErrorMessages } from '#/base/constants';
import { readReply } from './api-reply';

test.each<[string, number, string, object]>([
  ['a refusal', 200, '{"error":{"code":404,"reference":"R"}}', { code: 404, reference: 'R' }],
  ['another status', 201, '{"fine":true}', { code: -1, message: 'Api error 201 {"fine":true}' }],
  ['nothing', 200, '', { code: -1 }],
  ['a number', 200, '1', { message: ErrorMessages.invalidJson }],
  ['a flood', 200, JSON.stringify(['a'.repeat(2_000_000)]), { message: ErrorMessages.invalidJson }],
  ['a prototype', 200, '{"a":[{"\\u005F_proto__":{}}]}', { message: expect.stringContaining('forbidden prototype') }],
  ['tokens', 201, '{"accessToken":"secret","ott":"secret"}', { message: 'Api error 201 {"accessToken":"","ott":""}' }],
])('%s is an error', async (_, status, text, expected) => {
  const reading = readReply(new Response(text, { status }));
  await expect(reading).rejects.toMatchObject({ name: 'ApiError', ...expected });
});

test.each([{ badge: 0 }, [1]])('%j is an answer', async (content) => {
  expect(await readReply(Response.json(content))).toEqual(content);
});
