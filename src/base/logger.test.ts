/*
 * Checks the session log, the texts made from failures, and what goes to the crash reporter and to
 * analytics. The entries are shared by the whole module, so they are cleared before each test, and
 * the clock is fixed to make the timestamps predictable. The console stands for both outside
 * services, whose calls are read from spies on it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ErrorMessages } from './constants/error-messages';
import { LogEvents, LoggerService } from './logger';

const logger = LoggerService.createLogger('Test');

beforeEach(() => {
  LoggerService.clearLogs();
  vi.useFakeTimers();
  vi.setSystemTime(new Date(2024, 0, 1, 9, 5, 7, 4));
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

// Missing data is stored as an empty text, while `recordError` turns a missing failure into the
// default message.
test('entries have the time of day, and errors have a text', () => {
  logger.debug('one');
  logger.warn('two', { a: 1 });
  logger.error('three', new Error('broken'));
  LoggerService.recordError('four', undefined);
  const timestamp = '09:05:07.004';
  expect(LoggerService.getLogs()).toEqual([
    { timestamp, level: 'debug', message: 'one', data: '' },
    { timestamp, level: 'warn', message: 'two', data: { a: 1 } },
    { timestamp, level: 'error', message: 'three', data: 'broken' },
    { timestamp, level: 'error', message: 'four', data: ErrorMessages.default },
  ]);
});

test('keeps the latest 500 entries', () => {
  // The loop runs from 0 to 500, which makes 501 entries, so exactly the oldest one is dropped.
  for (let i = 0; i <= LoggerService.MAX_LOG_SIZE; i += 1) logger.debug(`entry ${i}`);
  const logs = LoggerService.getLogs();
  expect([logs.length, logs[0]?.message, logs.at(-1)?.message]).toEqual([500, 'entry 1', 'entry 500']);
});

// An inner `error.message` wins only if it is a text. An object without a prototype has no
// `toString` to call, and a `URL` has one of its own.
test.each([
  [undefined, ErrorMessages.default],
  ['', ErrorMessages.default],
  [42, ErrorMessages.default],
  ['text', 'text'],
  [new Error('message'), 'message'],
  [new Error(''), ErrorMessages.default],
  [{ error: { message: 'inner' }, message: 'outer' }, 'inner'],
  [{ error: 'text', message: 'outer' }, 'outer'],
  [{ message: 7 }, '7'],
  [{}, ErrorMessages.default],
  [Object.create(null), ErrorMessages.default],
  [new URL('https://kelvo.example'), 'https://kelvo.example/'],
])('writes the failure %o as %j', (failure, text) => expect(LoggerService.normalizeError(failure)).toBe(text));

test('reports an error of the start-up to the crash reporter only', () => {
  const report = vi.spyOn(console, 'error').mockReturnValue();
  const failure = new Error('broken');
  LoggerService.logError('APP_STARTUP_ERROR');
  LoggerService.logError('APP_STARTUP_ERROR', failure);
  // The first call has only a message. The second reports the message and then the failure, hence
  // three entries.
  expect(report.mock.calls).toEqual([['APP_STARTUP_ERROR'], ['APP_STARTUP_ERROR'], [failure]]);
  expect(LoggerService.getLogs()).toEqual([]);
});

test('sends analytics events if collecting them is allowed', async () => {
  const { Analytics } = await import('#/platform/modules/analytics');
  const send = vi.spyOn(console, 'debug').mockReturnValue();
  // Collection isn't allowed yet, so this event is dropped and not sent later.
  LoggerService.logEvent(LogEvents.EncryptionMigrationSuccess);
  Analytics.setCollectionEnabled(true);
  LoggerService.logEvent(LogEvents.EncryptionMigrationException, { message: 'broken' });
  expect(send.mock.calls).toEqual([['Analytics:', 'encryption_migration_exception', { message: 'broken' }]]);
});
