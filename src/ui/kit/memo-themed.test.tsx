/*
 * Checks which pairs of props `deeplyEqual` takes as equal.
 */
import { expect, test } from 'vitest';
import { deeplyEqual } from './memo-themed';

/**
 * Both sides of one row share this function, because a function equals only itself.
 */
const press = () => {};

// An undefined `icon` still counts as an entry, so two entries stand against one and the props
// differ.
test.each([
  ['styles', [{ flex: 1 }, null, [{ margin: 2 }]], [{ flex: 1 }, null, [{ margin: 2 }]], true],
  ['another value', { style: { flex: 1 } }, { style: { flex: 2 } }, false],
  ['a missing prop', { label: 'Next', icon: undefined }, { label: 'Next' }, false],
  ['the same handler', { press }, { press }, true],
  ['a new handler', { press }, { press: () => {} }, false],
  ['a list and a record', [], {}, false],
  ['new elements', <br key="a" />, <br key="a" />, false],
])('finds out whether props are equal: %s', (_, one, other, expected) =>
  expect(deeplyEqual(one, other)).toBe(expected),
);
