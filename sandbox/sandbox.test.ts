import { expect, test } from 'vitest';
import type { Settings } from '#/base/settings';
import { marketCalls } from './backend/market-calls';
import { startSandbox } from './sandbox';

test('wallets that are there already hear of the nodes that new ones get', async () => {
  let page: Partial<Settings> = {};
  const nodes = { TESTNET: ['wss://test.example'] } as Settings['nodes'];
  const { backend, ledger } = await startSandbox({
    deployment: { nodes },
    async serveApp({ settings = {} }) {
      page = settings;
      return { url: 'http://127.0.0.1:8080', close: async () => {} };
    },
  });
  const rails = marketCalls.find(({ path }) => path === '/rails');
  const told = rails?.answer({ state: backend.state } as never) as Record<string, { endpoints: { url: string }[] }>;
  const addresses = Object.entries(told).map(([key, { endpoints }]) => [key, endpoints.map(({ url }) => url)]);
  expect(Object.fromEntries(addresses)).toEqual({ ...page.nodes, ...nodes });
  await Promise.all([backend.close(), ledger.close()]);
});
