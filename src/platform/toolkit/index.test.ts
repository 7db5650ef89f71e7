/*
 * Checks platform choice and plain styles after a late import.
 */
import { expect, test } from 'vitest';

test('can be imported where there is no page', async () => {
  // Imported here, so a module that throws while loading fails this test.
  const { Platform, StyleSheet } = await import('react-native');
  expect(Platform.select({ android: 1, default: 2 })).toBe(1);
  expect(StyleSheet.create({ a: { flex: 1 } })).toEqual({ a: { flex: 1 } });
});
