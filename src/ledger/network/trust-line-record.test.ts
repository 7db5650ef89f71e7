/*
 * Checks that both accounts of a trust line see the right signs, whichever side they are on.
 */
import { expect, test } from 'vitest';
import { RippleStateToTrustLine, spendableOf } from './trust-line-record';

const holder = 'rG1QQv2nh2gr7RCZ1P8YYcBUKCCN633jCn';
const issuer = 'rf1BiGeXwwQoi8Z2ueFYTEXSwuJYfV2Jpn';
const limitOf = (address: string) => ({ issuer: address, currency: 'USD', value: '0' });

/** Some of the holder's 10 dollars are locked in an escrow. */
test.each([
  ['low', '10', '4'],
  ['high', '-10', '-4'],
  ['high', '-10', '4'],
])('a holder on the %s side, with a balance of %s of which %s are locked, can spend 6', (side, balance, locked) => {
  // The ledger stores the balance as the low account sees it, so a high holder's 10 dollars are
  // -10 in the entry.
  const [low, high] = side === 'low' ? [holder, issuer] : [issuer, holder];
  const entry = {
    Balance: { value: balance },
    LockedBalance: { value: locked },
    LowLimit: limitOf(low),
    HighLimit: limitOf(high),
  };
  expect(spendableOf(RippleStateToTrustLine(entry, holder))).toBe('6');
  // To the issuer, the same line is a debt, and the locked part takes its sign.
  expect(RippleStateToTrustLine(entry, issuer)).toMatchObject({ balance: '-10', locked_balance: '-4' });
});
