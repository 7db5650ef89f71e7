import { expect, test } from 'vitest';
import { Amendments, AppScreens, ErrorMessages, NetworkConfig } from '.';

/** The texts of a nested record. */
const leaves = (record: object): string[] =>
  Object.values(record).flatMap((value) => (typeof value === 'string' ? value : leaves(value)));

test('there are 74 screens, each with an id of its own', () => {
  const ids = leaves(AppScreens);
  expect(ids).toHaveLength(74);
  expect(new Set(ids).size).toBe(74);
  expect(ids.filter((id) => !/^(app|modal|overlay)\./.test(id))).toEqual([]);
});

test('an amendment is found by its name', () => {
  expect(Object.keys(Amendments)).toHaveLength(42);
  expect(Amendments.Flow).toBe('740352F2412A9909880C23A559FCECEDA3BE2126FED62FC7660D628A06927F11');
});

test('every network can be seeded', () => {
  expect(NetworkConfig.networks.map(({ key, networkId }) => [key, networkId])).toEqual([
    ['MAINNET', 0],
    ['XAHAU', 21337],
    ['XAHAUTESTNET', 21338],
    ['TESTNET', 1],
    ['DEVNET', 2],
  ]);
  for (const { nodes, nativeAsset } of NetworkConfig.networks) {
    expect(nodes.length).toBeGreaterThan(0);
    expect(nativeAsset.icon).toMatch(/^data:image\/png;base64,/);
    expect(nativeAsset.iconSquare).toMatch(/^data:image\/png;base64,/);
  }
});

test('failures can be told apart by their texts', () => {
  const texts = Object.values(ErrorMessages);
  expect(new Set(texts).size).toBe(texts.length);
});
