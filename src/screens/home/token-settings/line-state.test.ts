/*
 * Runs canSend, canExchange and faultOf on variations of one trust line and compares the three
 * results, in that order.
 */
import { expect, test } from 'vitest';
import { canSend } from '#/services/payments/available-amount';
import { canExchange, faultOf } from './line-state';

/**
 * A line without a fault. The rows of the table override just the members that they are about.
 */
const line = {
  balance: '5',
  limit: '100',
  no_ripple: true,
  obligation: false,
  isLiquidityPoolToken: () => false,
};
const isPool = { isLiquidityPoolToken: () => true };

// The rippling line also has a limit of 0, which fixes the order: rippling is reported first.
// Issued and pool tokens have the same two members but no fault, because faultOf stops when the
// token can't be exchanged.
test.each([
  ['an ordinary line', {}, [true, true, undefined]],
  ['a line with the smallest amount', { balance: '0.00000001' }, [true, true, undefined]],
  ['a line with less than the smallest amount', { balance: '0.000000009' }, [false, true, undefined]],
  ['a rippling line with a limit of 0', { no_ripple: false, limit: '0' }, [true, true, 'rippling']],
  ['a line with a limit of 0', { limit: '0' }, [true, true, 'limit']],
  [
    'a token that the account issues itself',
    { obligation: true, balance: '-5', no_ripple: false, limit: '0' },
    [true, false, undefined],
  ],
  ['a pool token', { ...isPool, no_ripple: false, limit: '0' }, [true, false, undefined]],
])('finds the possible actions and the fault of %s', (_, members, expected) => {
  const state = { ...line, ...members };
  expect([canSend(state), canExchange(state), faultOf(state)]).toEqual(expected);
});
