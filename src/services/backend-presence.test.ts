import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from './api-error';
import { BackendPresence } from './backend-presence';

const [doubt, back] = [vi.fn(), vi.fn()];

beforeEach(() => {
  vi.useFakeTimers();
  BackendPresence.on('doubt', doubt).on('back', back);
});
afterEach(() => {
  BackendPresence.removeAllListeners();
  vi.useRealTimers();
  vi.clearAllMocks();
});

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

test.each<[string, () => Promise<unknown>]>([
  ["can't be reached", () => Promise.reject(new Error('refused'))],
  ['is silent', () => new Promise(() => {})],
  ['has only its gateway left', () => Promise.reject(new ApiError('Bad gateway', undefined, undefined, 502))],
])('if the backend %s, it is asked until it is back, and once more it is quiet', async (_, answer) => {
  doubt.mockImplementation(() => BackendPresence.watch(answer()));
  BackendPresence.watch(answer());
  await pass(120);
  expect(doubt.mock.calls.length).toBeGreaterThan(12);
  expect(doubt.mock.calls.length).toBeLessThan(30);
  expect(back).not.toHaveBeenCalled();
  doubt.mockImplementation(() => BackendPresence.watch(Promise.resolve()));
  // Questions from before the return may still fail after it.
  await pass(30);
  expect(back).toHaveBeenCalled();
  for (const told of [doubt, back]) told.mockClear();
  await pass(600);
  for (const told of [doubt, back]) expect(told).not.toHaveBeenCalled();
});

test('a refusal is an answer, and a slow one is only asked about', async () => {
  for (const status of [403, 500]) BackendPresence.watch(Promise.reject(new ApiError('No', status, undefined, status)));
  await pass(60);
  expect(doubt).not.toHaveBeenCalled();
  doubt.mockImplementation(() => BackendPresence.watch(Promise.resolve()));
  BackendPresence.watch(new Promise((resolve) => setTimeout(resolve, 15_000)));
  await pass(60);
  expect(doubt).toHaveBeenCalledTimes(1);
});
