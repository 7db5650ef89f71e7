/*
 * Checks the constants for slips that the compiler accepts, such as a duplicate id or an empty
 * list of nodes. Uniqueness is tested with a Set, which drops repeated values and so ends up
 * smaller than the list.
 */
import { expect, test } from 'vitest';
import { Amendments, AppScreens, ErrorMessages, NetworkConfig } from '.';

/** Returns all texts in a nested object. */
const leaves = (record: object): string[] =>
  Object.values(record).flatMap((value) => (typeof value === 'string' ? value : leaves(value)));

test('all screens have different ids', () => {
  const ids = leaves(AppScreens);
  expect(new Set(ids).size).toBe(ids.length);
  // Comparing the misnamed ids with an empty list makes a failure show which ones they are.
  expect(ids.filter((id) => !/^(app|modal|overlay)\./.test(id))).toEqual([]);
});

test('finds an amendment by its name', () => {
  expect(Amendments.Flow).toBe('740352F2412A9909880C23A559FCECEDA3BE2126FED62FC7660D628A06927F11');
});

test('the configuration of every network is complete', () => {
  const { networks, defaultNetworkId } = NetworkConfig;
  for (const name of ['key', 'networkId'] as const) {
    expect(new Set(networks.map((network) => network[name])).size).toBe(networks.length);
  }
  expect(networks.map(({ networkId }) => networkId)).toContain(defaultNetworkId);
  for (const { nodes, nativeAsset } of networks) {
    // The nodes come from the settings, so their number isn't visible in the configuration itself.
    expect(nodes.length).toBeGreaterThan(0);
    expect(nativeAsset.icon).toMatch(/^data:image\/png;base64,/);
    expect(nativeAsset.iconSquare).toMatch(/^data:image\/png;base64,/);
  }
});

test('all error messages are different', () => {
  const texts = Object.values(ErrorMessages);
  expect(new Set(texts).size).toBe(texts.length);
});
