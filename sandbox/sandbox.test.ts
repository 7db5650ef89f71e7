/*
 * Checks two agreements between servers that are configured separately. The first test starts a
 * sandbox with a replaced `serveApp`, which just records the settings for the page, and compares
 * their nodes with those in the backend's answer. The second one starts the real app server and
 * reads the policy from the headers of its page.
 */
import { expect, test } from 'vitest';
import type { Settings } from '#/base/settings';
import { startAppServer } from './app-server';
import { marketCalls } from './backend/market-calls';
import { startSandbox } from './sandbox';

test('existing wallets get the same nodes from the backend as new ones from the page', async () => {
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
  // The deployment's nodes are spread last, so its address for TESTNET must win in both places.
  expect(Object.fromEntries(addresses)).toEqual({ ...page.nodes, ...nodes });
  await Promise.all([backend.close(), ledger.close()]);
});

test('the policy of the page allows connections to all addresses in the settings, even IPv6 ones', async () => {
  const TESTNET = ['ws://localhost:6006', 'ws://192.168.1.5:6006/node', 'ws://[fd00::2]:6006'];
  const app = await startAppServer({ settings: { nodes: { TESTNET } as Settings['nodes'] } });
  const policy = (await fetch(app.url)).headers.get('content-security-policy');
  await app.close();
  const connections = policy?.split('; ').find((rule) => rule.startsWith('connect-src'));
  // The path `/node` is cut off, and the IPv6 address turns into the whole scheme `ws:`, because a
  // policy can't express such a host.
  expect(connections?.split(' ').slice(1)).toEqual([
    ...["'self'", 'https:', 'wss:', 'http://127.0.0.1:*', 'ws://127.0.0.1:*'],
    ...['ws://localhost:6006', 'ws://192.168.1.5:6006', 'ws:'],
  ]);
});
