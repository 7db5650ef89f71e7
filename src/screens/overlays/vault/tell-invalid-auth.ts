/*
 * Maps the method that failed to a title and an explanation, vibrates, and opens a prompt with two
 * buttons. One opens a help page in the user's language, the other runs the caller's `onRetry`.
 */
import { Prompt } from '#/app/dialogs';
import { openAddress } from '#/app/dialogs/open-address';
import { WebLinks } from '#/base/endpoints';
import { Localize } from '#/base/localize';
import { vibrateRefusal } from '#/screens/overlays/owner-check';
import { AuthMethods } from '#/services/signing/signature';

/**
 * Each pair holds the title first, then the text. The keys `PIN` and `PASSPHRASE` have to match
 * the values of `AuthMethods`, which index this table.
 */
const words = {
  PIN: ['global.incorrectPasscode', 'global.thePasscodeYouEnteredIsIncorrectExplain'],
  PASSPHRASE: ['global.incorrectPassword', 'global.thePasswordYouEnteredIsIncorrectExplain'],
  OTHER: ['global.error', 'global.invalidAuth'],
} as const;

/** Tells the user that the key was wrong. The question stays open for another try until the app locks. */
export function tellInvalidAuth(
  method: AuthMethods,
  until: AbortSignal,
  onRetry?: () => void,
  help = `${WebLinks.FAQAccountSigningPasswordURL}/${Localize.getCurrentLocale()}`,
): void {
  vibrateRefusal();
  // Methods without a typed secret, such as a card, fall back to `OTHER`.
  const isTyped = method === AuthMethods.PIN || method === AuthMethods.PASSPHRASE;
  const [title, text] = words[isTyped ? method : 'OTHER'];
  const buttons = [
    { text: Localize.t('global.troubleshoot'), onPress: () => void openAddress(help) },
    { text: Localize.t('global.tryAgain'), onPress: onRetry },
  ];
  Prompt(Localize.t(title), Localize.t(text), buttons, { until });
}
