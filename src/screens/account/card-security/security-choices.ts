/**
 * Lists the kinds of protection that a card can change to. A card has at most one kind of code, and must give it up
 * before it can get the other kind.
 */
import type { TangemCard } from '#/base/card';
import { TangemHelpers, TangemSecurity } from '#/services/cards/tangem-helpers';

export const securityNames = {
  [TangemSecurity.LongTap]: 'global.longTap',
  [TangemSecurity.Passcode]: 'global.passcode',
  [TangemSecurity.AccessCode]: 'global.accessCode',
} as const;

interface SecurityChoice {
  security: TangemSecurity;
  isDisabled: boolean;
}

export function securityChoices(card: TangemCard): SecurityChoice[] {
  const current = TangemHelpers.GetCardEnforcedSecurity(card);
  const { Passcode: takesPasscode, AccessCode: takesAccessCode } = TangemHelpers.GetCardSecurityOptions(card);
  const hasPasscode = current === TangemSecurity.Passcode;
  const hasAccessCode = current === TangemSecurity.AccessCode;

  const choices: SecurityChoice[] = [{ security: TangemSecurity.LongTap, isDisabled: false }];
  if (hasPasscode || !takesAccessCode) {
    choices.push({ security: TangemSecurity.Passcode, isDisabled: takesAccessCode || !takesPasscode });
  }
  if (hasAccessCode || takesAccessCode) {
    choices.push({ security: TangemSecurity.AccessCode, isDisabled: hasPasscode });
  }
  return choices;
}
