import { Prompt } from '#/app/dialogs';
import { Localize } from '#/base/localize';

/** Warns people before they go back to a secret, because they have to type it again. */
export function askToRefill(goBack: () => void): void {
  Prompt(Localize.t('global.pleaseNote'), Localize.t('account.goBackRefillTheInput'), [
    { text: Localize.t('global.goBack'), style: 'destructive', onPress: goBack },
    { text: Localize.t('global.cancel'), style: 'cancel' },
  ]);
}
