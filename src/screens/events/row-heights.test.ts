/*
 * Checks that the first drawing of a list reaches the bottom of the window without a spare row.
 */
import { Dimensions } from 'react-native';
import { expect, test, vi } from 'vitest';
import { TransactionFactory } from '#/ledger/model/factory';
import { layoutOf } from './row-heights';

const payment = TransactionFactory.fromLedger({ tx: { TransactionType: 'Payment' }, meta: {} });
const sections = [{ title: 'Today', data: Array.from({ length: 1000 }, () => payment) }];

test.each([420, 844, 1200])('a list first draws the rows that fill a window of %i, and hardly more', (height) => {
  // Only the window changes here. The row heights were already computed when the module was
  // imported.
  vi.spyOn(Dimensions, 'get').mockReturnValue({ width: 390, height, scale: 1, fontScale: 1 });
  const { initialNumToRender, getItemLayout } = layoutOf(sections as never, '');
  // The last row drawn first must begin inside the window and end at or below its edge.
  const { offset, length } = getItemLayout(undefined, initialNumToRender - 1);
  expect(offset).toBeLessThan(height);
  expect(offset + length).toBeGreaterThanOrEqual(height);
});
