import { expect, test } from 'vitest';
import { canExchange, canSend, faultOf } from './line-state';

const line = {
  balance: '5',
  limit: '100',
  no_ripple: true,
  obligation: false,
  isLiquidityPoolToken: () => false,
};
const isPool = { isLiquidityPoolToken: () => true };

test.each([
  ['an ordinary one', {}, [true, true, undefined]],
  ['the smallest amount', { balance: '0.00000001' }, [true, true, undefined]],
  ['less than that', { balance: '0.000000009' }, [false, true, undefined]],
  ['one that ripples, with a limit of 0', { no_ripple: false, limit: '0' }, [true, true, 'rippling']],
  ['one that takes no more', { limit: '0' }, [true, true, 'limit']],
  ['an own issue', { obligation: true, balance: '-5', no_ripple: false, limit: '0' }, [true, false, undefined]],
  ['a pool token', { ...isPool, no_ripple: false, limit: '0' }, [true, false, undefined]],
])('%s', (_, members, expected) => {
  const state = { ...line, ...members };
  expect([canSend(state), canExchange(state), faultOf(state)]).toEqual(expected);
});
