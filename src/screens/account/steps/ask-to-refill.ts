import { Prompt } from '#/app/dialogs';
import { Localize } from '#/base/localize';

/** Before a step back to a secret that has to be typed again. */
export function askToRefill(goBack: () => void): void {
  Prompt(Localize.t('global.pleaseNote'), Localize.t('account.goBackRefillTheInput'), [
    { text: Localize.t('global.goBack'), style: 'destructive', onPress: goBack },
    { text: Localize.t('global.cancel'), style: 'cancel' },
  ]);
}
