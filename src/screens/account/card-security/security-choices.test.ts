/*
 * Checks which kinds of protection are offered for a card, and in which order. Each list becomes
 * one text, in which parentheses mark a disabled choice.
 */
import { expect, test } from 'vitest';
import { securityChoices } from './security-choices';

const takesPasscode = { isSettingPasscodeAllowed: true };
const takesAccessCode = { isSettingAccessCodeAllowed: true };

// A card that takes both codes is offered only the access code. One that takes neither still lists
// the passcode, but disabled.
test.each([
  ['takes a passcode', { settings: takesPasscode }, 'LongTap Passcode'],
  ['takes an access code', { settings: takesAccessCode }, 'LongTap AccessCode'],
  ['takes both', { settings: { ...takesPasscode, ...takesAccessCode } }, 'LongTap AccessCode'],
  ['takes neither', {}, 'LongTap (Passcode)'],
  ['has an access code', { settings: takesAccessCode, isAccessCodeSet: true }, 'LongTap AccessCode'],
  [
    'has a passcode, and takes an access code',
    { settings: takesAccessCode, isPasscodeSet: true },
    'LongTap (Passcode) (AccessCode)',
  ],
])('offers the right kinds of protection for a card that %s', (_, data, expected) => {
  const choices = securityChoices({ cardId: 'C1', ...data });
  expect(choices.map(({ security, isDisabled }) => (isDisabled ? `(${security})` : security)).join(' ')).toBe(expected);
});
