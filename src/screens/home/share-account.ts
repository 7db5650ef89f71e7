/**
 * Shows the address of an account for others to pay to. Of one that is only looked at, people are asked whose it is: what
 * is paid to an exchange without a tag is lost.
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
