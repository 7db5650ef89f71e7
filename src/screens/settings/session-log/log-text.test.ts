/*
 * Checks that `textOfLog` gives one line per entry: empty data leaves just a trailing space, and a
 * circular object, on which `JSON.stringify` throws, is written by `String`.
 */
import { expect, test } from 'vitest';
import { textOfLog } from './log-text';

test('writes each entry as a line, with any kind of data', () => {
  const circle: { self?: object } = {};
  circle.self = circle;
  const data = ['', 'two "words"', { code: 7 }, circle];
  const entries = data.map((each) => ({
    timestamp: '10:00:00.000',
    level: 'debug' as const,
    message: 'Is',
    data: each,
  }));
  expect(textOfLog(entries).split('\n')).toEqual([
    '[10:00:00.000] Is ',
    '[10:00:00.000] Is "two \\"words\\""',
    '[10:00:00.000] Is {"code":7}',
    '[10:00:00.000] Is [object Object]',
  ]);
});
