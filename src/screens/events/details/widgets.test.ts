/*
 * Searches the source text of this folder for exported widgets that no other source mentions.
 */
import { expect, test } from 'vitest';

test('no widget of this folder is left out of the details', () => {
  const files = import.meta.glob<string>('./*.{ts,tsx}', { query: '?raw', import: 'default', eager: true });
  const sources = Object.values(files);
  const widgets = sources.flatMap((source) => [...source.matchAll(/^export (?:function|const) (\w+Widget)\b/gm)]);
  // Without this minimum, a pattern that matches nothing would let the test pass with an empty
  // list.
  expect(widgets.length).toBeGreaterThan(10);
  const isUsed = (name = '') => sources.filter((source) => source.match(`\\b${name}\\b`)).length > 1;
  expect(widgets.map(([, name]) => name).filter((name) => !isUsed(name))).toEqual([]);
});
