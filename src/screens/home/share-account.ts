/**
 * Shows the address of an account, so that others can pay to it. If the app can't sign for the account, it first asks
 * whether an exchange owns the address: money that is sent to an exchange without a tag is lost.
 */
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import type { Account } from '#/storage/models/account';

export function shareAccount(account: Account, isSignable: boolean): void {
  const share = () => void Navigator.showOverlay(AppScreens.Overlay.ShareAccount, { account });
  if (isSignable) {
    share();
    return;
  }
  Prompt(
    Localize.t('global.warning'),
    Localize.t('home.shareReadonlyAccountWarning'),
    [
      { text: Localize.t('home.exchangeAccount'), style: 'destructive', onPress: explainTags },
      { text: Localize.t('home.iOwnTheKeys'), onPress: share },
    ],
    { type: 'default' },
  );
}

const explainTags = () => Prompt(Localize.t('global.warning'), Localize.t('home.exchangeAccountReadonlyExplain'));
