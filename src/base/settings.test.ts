/*
 * Lays supplied JSON over the defaults and expects untouched values to survive, even beside a
 * replaced one in `nodes`.
 */
import { expect, test } from 'vitest';
import { readSettings } from './settings';

const defaults = readSettings();

test('supplied settings replace single default values', () => {
  const nodes = ['ws://127.0.0.1:9000'];
  expect(readSettings(JSON.stringify({ webHost: 'wallet.example', nodes: { TESTNET: nodes } }))).toEqual({
    ...defaults,
    webHost: 'wallet.example',
    nodes: { ...defaults.nodes, TESTNET: nodes },
  });
});

// The last three parse as JSON but aren't records, so they reach the same error.
test.each(['{', '[]', '"text"', 'null'])('reports invalid settings such as %s', (content) =>
  expect(() => readSettings(content)).toThrow("can't be read"),
);
