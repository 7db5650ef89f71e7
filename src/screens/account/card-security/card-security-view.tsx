/**
 * Lets people choose how a card protects itself. The card stores the setting; the account only has a copy to show.
 */
import { Prompt } from '#/app/dialogs';
import { tell } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import { type TangemCard, TangemSdk } from '#/base/card';
import { AppScreens } from '#/base/constants';
import { Localize, type TranslationKey } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import type { Options } from '#/platform/navigation';
import { cardOf } from '#/screens/account/card-of';
import { Page } from '#/screens/components/page';
import { confirmInAlert } from '#/screens/overlays/alert/confirm-in-alert';
import { openCardSession, settleFailure } from '#/services/cards/card-session';
import { TangemHelpers, TangemSecurity } from '#/services/cards/tangem-helpers';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { Button, RadioButton } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { securityChoices, securityNames } from './security-choices';

interface ChangeTangemSecurityProps {
  account: Account;
}

const logger = LoggerService.createLogger('CardSecurity');

interface Protection {
  description: TranslationKey;
  /** A warning that people must accept before the card gets a code, because a code can be forgotten. */
  warning?: TranslationKey;
  command: (card: { cardId: string }) => Promise<void>;
}

const protections: Record<TangemSecurity, Protection> = {
  LongTap: {
    description: 'account.tangemLongTapExplain',
    command: TangemSdk.resetUserCodes,
  },
  Passcode: {
    description: 'account.tangemPasscodeExplain',
    warning: 'account.tangemCardPasscodeSetWarning',
    command: TangemSdk.setPasscode,
  },
  AccessCode: {
    description: 'account.tangemAccessCodeExplain',
    warning: 'account.tangemCardAccessCodeSetWarning',
    command: TangemSdk.setAccessCode,
  },
};

export class ChangeTangemSecurityView extends Closable<ChangeTangemSecurityProps, { chosenSecurity: TangemSecurity }> {
  static screenName = AppScreens.Account.Edit.ChangeTangemSecurityEnforce;
  static options: Options = { bottomTabs: { visible: false } };

  /** The card as it is now. The account's copy is older if the app couldn't store it. */
  private card = this.stored;
  override state = { chosenSecurity: TangemHelpers.GetCardEnforcedSecurity(this.card) };

  override componentDidMount(): void {
    this.untilClosed(openCardSession({ attestationMode: 'offline' }));
  }

  /** This screen only opens for accounts whose key is on a card. */
  private get stored(): TangemCard {
    return cardOf(this.props.account) as TangemCard;
  }

  private isChosen = (card: TangemCard): boolean =>
    TangemHelpers.GetCardEnforcedSecurity(card) === this.state.chosenSecurity;

  private onSecurityChange = (chosenSecurity: TangemSecurity): void => this.setState({ chosenSecurity });

  private changeSecurity = async (): Promise<void> => {
    const { chosenSecurity } = this.state;
    if (!this.isChosen(this.card) && !(await this.changeCard(chosenSecurity))) return;
    await this.onSuccessChange(chosenSecurity);
  };

  /** Returns `false` if the card keeps its security. */
  private async changeCard(security: TangemSecurity): Promise<boolean> {
    const { warning, command } = protections[security];
    if (warning) {
      const question = { type: 'warning', text: Localize.t(warning), proceed: Localize.t('global.doIt') } as const;
      if (!(await confirmInAlert({ ...question, isUsual: true }))) return false;
    }
    try {
      await command({ cardId: TangemHelpers.GetCardId(this.card) });
      return true;
    } catch (failure) {
      // The dialog of the card reader shows this error, so the log is enough here.
      if (!settleFailure(failure)) logger.warn('The card kept its security', failure);
      return false;
    }
  }

  private async onSuccessChange(security: TangemSecurity): Promise<void> {
    const hasPasscode = security === TangemSecurity.Passcode;
    this.card = {
      ...this.card,
      isPasscodeSet: hasPasscode,
      isAccessCodeSet: security === TangemSecurity.AccessCode,
      // Data of older cards have this field instead. It is `true` when the card has no passcode.
      ...('isPin2Default' in this.card && { isPin2Default: !hasPasscode }),
    };
    const message = Localize.t('account.cardSecuritySuccessfullyChangedTo', { security });
    try {
      const additionalInfoString = JSON.stringify(this.card);
      await AccountRepository.update({ address: this.props.account.address, additionalInfoString });
    } catch (failure) {
      logger.error('The new security of the card was not stored', failure);
      // People must know that the card has changed. They can save again, which doesn't need the card.
      Prompt(Localize.t('global.error'), `${message}\n\n${Localize.t('global.unexpectedErrorOccurred')}`);
      this.forceUpdate();
      return;
    }
    await tell(Localize.t('global.success'), message);
    await Navigator.remove(this);
  }

  override render() {
    const { chosenSecurity } = this.state;
    const save = (
      <Button
        isDisabled={[this.card, this.stored].every(this.isChosen)}
        label={Localize.t('global.save')}
        onPress={this.changeSecurity}
        testID="save-button"
      />
    );
    return (
      <Page footer={save} testID="change-tangem-security-view" title={Localize.t('account.cardSecurity')}>
        {securityChoices(this.card).map(({ security, isDisabled }) => (
          <RadioButton
            checked={security === chosenSecurity}
            description={Localize.t(protections[security].description)}
            disabled={isDisabled}
            key={security}
            label={Localize.t(securityNames[security])}
            onPress={this.onSecurityChange}
            value={security}
          />
        ))}
      </Page>
    );
  }
}
