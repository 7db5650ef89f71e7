import { Linking } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { WebLinks } from '#/base/endpoints';
import { Localize } from '#/base/localize';
import { vibrateRefusal } from '#/screens/overlays/owner-check';
import { AuthMethods } from '#/services/signing/signature';

const words = {
  PIN: ['global.incorrectPasscode', 'global.thePasscodeYouEnteredIsIncorrectExplain'],
  PASSPHRASE: ['global.incorrectPassword', 'global.thePasswordYouEnteredIsIncorrectExplain'],
  OTHER: ['global.error', 'global.invalidAuth'],
} as const;

/** Tells the user that the key was wrong. The vault stays open for another try until the app locks. */
export function tellInvalidAuth(method: AuthMethods, until: AbortSignal, onRetry?: () => void): void {
  vibrateRefusal();
  const isTyped = method === AuthMethods.PIN || method === AuthMethods.PASSPHRASE;
  const [title, text] = words[isTyped ? method : 'OTHER'];
  const buttons = [
    { text: Localize.t('global.troubleshoot'), onPress: openTroubleshootLink },
    { text: Localize.t('global.tryAgain'), onPress: onRetry },
  ];
  Prompt(Localize.t(title), Localize.t(text), buttons, { until });
}

function openTroubleshootLink(): void {
  Linking.openURL(`${WebLinks.FAQAccountSigningPasswordURL}/${Localize.getCurrentLocale()}`).catch(() =>
    Prompt(Localize.t('global.error'), Localize.t('global.cannotOpenLink')),
  );
}
