import { beforeEach, expect, test, vi } from 'vitest';
import { latePart } from './late-parts';

const answer = vi.fn<typeof fetch>();
vi.stubGlobal('fetch', answer);
vi.stubGlobal('location', { pathname: '/' });

const there = async () => new Response();
const restarting = async () => new Response('', { status: 502 });
const away = async () => {
  throw new TypeError('Failed to fetch');
};
const load = vi.fn<() => Promise<string>>();

beforeEach(() => {
  answer.mockReset().mockImplementation(there);
  load.mockReset().mockResolvedValue('the part');
});

test.each([
  ['while the server is unreachable', { isGone: false, loads: 0 }, () => answer.mockImplementationOnce(away)],
  ['while the server restarts', { isGone: false, loads: 0 }, () => answer.mockImplementationOnce(restarting)],
  [
    'if the connection breaks meanwhile',
    { isGone: false, loads: 1 },
    () => {
      load.mockRejectedValueOnce(new TypeError('error loading dynamically imported module'));
      answer.mockImplementationOnce(there).mockImplementationOnce(away);
    },
  ],
  [
    'if the server has a newer version',
    { isGone: true, loads: 2 },
    () => load.mockRejectedValueOnce(new TypeError('gone')).mockRejectedValueOnce(new TypeError('gone')),
  ],
])("a part can't load %s, and loads at the next attempt", async (_, { isGone, loads }, prepare) => {
  const loadPart = latePart(load);
  prepare();
  await expect(loadPart()).rejects.toMatchObject({ isGone });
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
