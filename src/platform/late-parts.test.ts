/*
 * Loads parts through `latePart` while `fetch` and the loader are mocks, so each test decides what
 * the server answers and whether the file arrives. The running version is always "old", and
 * `findObstacle` compares it with the script in the page that `fetch` returns. Mocks made with
 * `Once` are used up in order, and then the defaults from `beforeEach` apply again.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { latePart } from './late-parts';

const answer = vi.fn<typeof fetch>();
vi.stubGlobal('fetch', answer);
// Without a `location`, `findObstacle` would answer "unknown" and never call `fetch`.
vi.stubGlobal('location', { pathname: '/' });
vi.stubGlobal('document', { querySelector: () => ({ getAttribute: () => '/assets/index-old.js' }) });

const pageOf = (version: string) => `<script type="module" crossorigin src="/assets/index-${version}.js"></script>`;
const there = async () => new Response(pageOf('old'));
const updated = async () => new Response(pageOf('new'));
const restarting = async () => new Response('', { status: 502 });
/**
 * It contains no module script, so it counts as "unreachable" although its status is 200.
 */
const hotel = async () => new Response('<form>Please enter the number of your room.</form>');
const away = async () => {
  throw new TypeError('Failed to fetch');
};
const load = vi.fn<() => Promise<string>>();

beforeEach(() => {
  answer.mockReset().mockImplementation(there);
  load.mockReset().mockResolvedValue('the part');
});

test.each([
  ['while the server is unreachable', { obstacle: 'unreachable', loads: 0 }, () => answer.mockImplementationOnce(away)],
  ['while the server restarts', { obstacle: 'unreachable', loads: 0 }, () => answer.mockImplementationOnce(restarting)],
  ['while another page answers', { obstacle: 'unreachable', loads: 0 }, () => answer.mockImplementationOnce(hotel)],
  [
    'if the connection breaks meanwhile',
    { obstacle: 'unreachable', loads: 1 },
    () => {
      // The check before loading succeeds and the one after the failure doesn't, so there is no
      // second load.
      load.mockRejectedValueOnce(new TypeError('error loading dynamically imported module'));
      answer.mockImplementationOnce(there).mockImplementationOnce(away);
    },
  ],
  [
    'if the server has a newer version',
    { obstacle: 'updated', loads: 2 },
    () => {
      // Two failures are needed, because `loadPart` tries again unless the server is unreachable.
      load.mockRejectedValueOnce(new TypeError('gone')).mockRejectedValueOnce(new TypeError('gone'));
      answer.mockImplementation(updated);
    },
  ],
  [
    'if the browser blocks it',
    { obstacle: 'unknown', loads: 2 },
    () => load.mockRejectedValueOnce(new TypeError('blocked')).mockRejectedValueOnce(new TypeError('blocked')),
  ],
])("a part can't load %s, and loads at the next attempt", async (_, { obstacle, loads }, prepare) => {
  const loadPart = latePart(load);
  prepare();
  await expect(loadPart()).rejects.toMatchObject({ obstacle });
  // Some browsers never load a file again that has failed once.
  expect(load).toHaveBeenCalledTimes(loads);
  expect(await loadPart()).toBe('the part');
});

test('a part survives a change of network, and needs no server once it has loaded', async () => {
  const loadPart = latePart(load);
  load.mockRejectedValueOnce(new TypeError('The network has changed'));
  expect(await loadPart()).toBe('the part');
  answer.mockImplementation(away);
  expect(await loadPart()).toBe('the part');
});

test('parts that are needed together ask the server once, and a later one does not wait for a lost answer', async () => {
  const [first, second] = [latePart(load), latePart(load)];
  let giveUp = () => {};
  answer.mockImplementationOnce(
    () =>
      new Promise((_, reject) => {
        giveUp = () => reject(new Error('The request timed out.'));
      }),
  );
  const early = first();
  // This part shares the lost answer and is rejected in the end. The empty handler keeps that from
  // being an unhandled rejection.
  void second().catch(() => {});
  expect(answer).toHaveBeenCalledTimes(1);
  // Lets the microtask run that clears the shared question, so the next call asks again.
  await Promise.resolve();
  const later = first();
  expect(answer).toHaveBeenCalledTimes(2);
  expect(await later).toBe('the part');
  giveUp();
  // The lost answer means "unreachable", but the later call has already set `loading`, so the
  // early one returns that part instead of failing.
  expect(await early).toBe('the part');
});
