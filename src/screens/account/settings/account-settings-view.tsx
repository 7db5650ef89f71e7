/**
 * The settings of one account.
 */
import { Text } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { confirm } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { AppConfig, AppScreens } from '#/base/constants';
import { AccessLevels, EncryptionLevels, hasOwnKey, isOnCard } from '#/base/enums';
import { listen } from '#/base/listen';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import type { Options } from '#/platform/navigation';
import { cardOf } from '#/screens/account/card-of';
import { securityNames } from '#/screens/account/card-security/security-choices';
import { confirmLossOfSecret, isBackupPending } from '#/screens/account/pending-backup';
import { levelTexts } from '#/screens/components/account-access';
import { Page } from '#/screens/components/page';
import { type SettingsItem, SettingsRows } from '#/screens/components/settings-rows';
import { askForAccountKey, askForPasscode } from '#/screens/overlays/account-key';
import { BackendService } from '#/services/backend-service';
import { TangemHelpers } from '#/services/cards/tangem-helpers';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { Button } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { PushRow } from './push-row';

interface AccountSettingsProps {
  account: Account;
  /** The backend's data about the account. */
  nativeAccountInfo?: { hasPush?: boolean };
}

const logger = LoggerService.createLogger('AccountSettings');

const levelNames = {
  [EncryptionLevels.Passcode]: 'global.passcode',
  [EncryptionLevels.Passphrase]: 'global.password',
  [EncryptionLevels.Physical]: 'account.physical',
  // Accounts that can't sign have it, and no row shows it.
  [EncryptionLevels.None]: 'global.none',
} as const;

export class AccountSettingsView extends Closable<AccountSettingsProps> {
  static screenName = AppScreens.Account.Edit.Settings;
  static options: Options = { bottomTabs: { visible: false } };

  /**
   * Copied when the screen is made, so that the handlers don't need to read it from an account
   * that may be deleted by then.
   */
  private readonly address = this.props.account.address;
  /**
   * Worked out once, so the push row neither comes nor goes while the screen is open.
   * `canAccountSign` is declared further down, which works because this line runs only when a
   * screen is made.
   */
  private readonly accountCanSign = canAccountSign(this.props.account);

  override componentDidMount(): void {
    this.untilClosed(listen(AccountRepository, 'accountUpdate', this.onAccountUpdate));
  }

  /**
   * The account in the props stays the same object when its fields change, so React wouldn't
   * notice by itself. Updates of other accounts are ignored.
   */
  private onAccountUpdate = ({ address }: Account): void => {
    if (address === this.address) this.forceUpdate();
  };

  private accountLabelPressed = (): void => {
    Prompt(
      Localize.t('account.accountLabel'),
      Localize.t('account.pleaseEnterLabel'),
      [
        { text: Localize.t('global.cancel'), style: 'cancel' },
        { text: Localize.t('global.save'), onPress: this.changeAccountLabel },
      ],
      { type: 'plain-text', defaultValue: this.props.account.label },
    );
  };

  /**
   * Gets the text of the prompt. The limit applies to the text as it was typed, before line breaks
   * are taken out.
   */
  private changeAccountLabel = async (text = ''): Promise<void> => {
    if (text.length > AppConfig.accountLabelLimit) {
      Prompt(Localize.t('global.error'), Localize.t('account.accountLabelCannotBeMoreThan'));
      return;
    }
    const { address } = this;
    // Joins the parts without a space, so `Sav`, a line break and `ings` become `Savings`.
    const label = text.replace(/[\r\n]+/g, '');
    // `trim` serves only for the check. A label of nothing but spaces is dropped, while spaces
    // around a real label are kept. An unchanged label causes no write and no request.
    if (!label.trim() || label === this.props.account.label) return;
    // The backend hears of the label only after the storage has taken it, so a failed write
    // doesn't leave the two with different names.
    if (await succeeds(AccountRepository.update({ address, label }))) tellBackend(address, label);
  };

  private showAccessLevelPicker = (): void => {
    Navigator.push(AppScreens.Global.Picker, {
      title: Localize.t('account.accessLevel'),
      description: Localize.t('account.accessLevelChangeAlert'),
      items: Object.values(AccessLevels)
        .toReversed()
        .map((value) => ({ value, title: Localize.t(levelTexts[value].name) })),
      selected: this.props.account.accessLevel,
      onSelect: this.onAccessLevelSelected,
    });
  };

  /**
   * The `Record` type makes the compiler ask for an entry here when `AccessLevels` gets another
   * value.
   */
  private readonly levelChanges: Record<AccessLevels, () => Promise<void>> = {
    [AccessLevels.Full]: () => this.upgradeAccountAccessLevel(),
    [AccessLevels.Readonly]: () => this.onAccountDowngradeRequest(),
  };

  /**
   * Picking the level that the account already has does nothing. Otherwise the level isn't written
   * here: each change first asks the user.
   */
  private onAccessLevelSelected = ({ value }: { value: AccessLevels }): void => {
    if (value !== this.props.account.accessLevel) void this.levelChanges[value]();
  };

  /**
   * Changes nothing in the storage itself. The import screen gets the account as `upgradeAccount`
   * and takes over from there.
   */
  private async upgradeAccountAccessLevel(): Promise<void> {
    const isMeant = await confirm({
      title: Localize.t('global.notice'),
      message: Localize.t('account.upgradingAccessLevelWarning'),
      proceed: Localize.t('global.doIt'),
    });
    if (isMeant) await Navigator.push(AppScreens.Account.Import, { upgradeAccount: this.props.account });
  }

  private async onAccountDowngradeRequest(): Promise<void> {
    const { account } = this.props;
    // The question about the secret comes first, and the second one appears only if the first
    // returns `true`. If people choose to back up instead, `confirmLossOfSecret` opens the backup
    // and returns `false`, which ends the downgrade.
    const isMeant =
      (await confirmLossOfSecret(account)) &&
      (await confirm({
        title: Localize.t('global.pleaseNote'),
        message: withDependents(Localize.t('account.downgradingAccessLevelWarning'), account),
        proceed: Localize.t('global.doIt'),
        style: 'destructive',
      }));
    const purpose = `${Localize.t('account.accessLevel')}: ${Localize.t('account.readOnly')} · ${account.label}`;
    // Asking for the key comes last, after all warnings. The key only proves that the user may do
    // this: `downgrade` doesn't get it, and without one the account stays as it is.
    if (isMeant && (await askForAccountKey(account, purpose))) await succeeds(AccountRepository.downgrade(account));
  }

  private onHiddenChange = async (hidden: boolean): Promise<void> => {
    const { address } = this;
    // At least one account has to stay visible. With A visible and B hidden, hiding A is refused,
    // because no other account is visible. Showing an account is always allowed.
    if (hidden && !othersThan(address).some((account) => !account.hidden)) {
      Prompt(Localize.t('global.error'), Localize.t('account.unableToHideAllAccountsError'));
      return;
    }
    await succeeds(AccountRepository.update({ address, hidden }));
  };

  private onAccountRemoveRequest = async (): Promise<void> => {
    const { account } = this.props;
    const isMeant =
      (await confirmLossOfSecret(account)) &&
      (await confirm({
        title: Localize.t('global.warning'),
        message: withDependents(Localize.t('account.accountRemoveWarning'), account),
        proceed: Localize.t('global.doIt'),
        style: 'destructive',
      }));
    // An account that is only watched has no key and no secret numbers in the app, so the
    // confirmation is enough to remove it. A read-only account with a pending backup still holds a
    // secret, so it needs the passcode like one with full access.
    const isOnlyWatched = !hasOwnKey(account) && !isBackupPending(account);
    const purpose = `${Localize.t('account.removeFromKelvo')}: ${account.label}`;
    if (isMeant && (isOnlyWatched || (await askForPasscode(purpose)))) await this.removeAccount();
  };

  /**
   * The order matters. If the purge fails, the backend isn't told and the screen stays open. After
   * a purge the account is gone, so the screen closes even if `selectFirst` fails; the user then
   * sees an error first.
   */
  private async removeAccount(): Promise<void> {
    const { address } = this;
    if (!(await succeeds(AccountRepository.purge(this.props.account)))) return;
    // Replaces the name of the account at the backend and turns its push messages off.
    tellBackend(address, '[REMOVED]', false);
    await succeeds(AccountRepository.selectFirst());
    await Navigator.remove(this);
  }

  /**
   * Built anew on each render, so the values are current. A condition that doesn't hold leaves
   * `false` in the list, which `SettingsItem` allows, so the order of the other rows stays the
   * same.
   */
  private get rows(): SettingsItem[] {
    const { account, nativeAccountInfo } = this.props;
    const { label, accessLevel, encryptionLevel, hidden } = account;
    const isFull = hasOwnKey(account);
    const hasPassword = encryptionLevel === EncryptionLevels.Passphrase;
    const card = cardOf(account);
    return [
      { label: Localize.t('global.address'), code: this.address },
      card !== undefined && { label: Localize.t('account.cardId'), code: TangemHelpers.GetCardId(card) },
      { label: Localize.t('account.accountLabel'), value: label, onPress: this.accountLabelPressed },
      this.accountCanSign && <PushRow account={account} hasPush={nativeAccountInfo?.hasPush} key="push" />,
      !isOnCard(account) && {
        label: Localize.t('account.accessLevel'),
        value: Localize.t(levelTexts[accessLevel].name),
        onPress: this.showAccessLevelPicker,
      },
      isFull && { label: Localize.t('account.securityLevel'), value: Localize.t(levelNames[encryptionLevel]) },
      isFull &&
        hasPassword && {
          label: Localize.t('account.changePassword'),
          onPress: () => Navigator.push(AppScreens.Account.Edit.ChangePassphrase, { account }),
        },
      card !== undefined && {
        label: Localize.t('account.cardEnforcedSecurity'),
        value: Localize.t(securityNames[TangemHelpers.GetCardEnforcedSecurity(card)]),
        onPress: () => Navigator.push(AppScreens.Account.Edit.ChangeTangemSecurityEnforce, { account }),
      },
      {
        label: Localize.t('global.hidden'),
        checked: hidden,
        onChange: this.onHiddenChange,
      },
    ];
  }

  override render() {
    // The screen can be rendered again between the purge and its removal. There is no valid
    // account to read the rows from then.
    if (!this.props.account.isValid()) return null;
    return (
      <Page testID="account-settings-view" title={Localize.t('account.accountSettings')}>
        <Text style={[AppStyles.p, styles.description]}>{Localize.t('account.accountSettingsDescription')}</Text>
        <SettingsRows rows={this.rows} />
        <Button
          icon="IconTrash"
          label={Localize.t('account.removeFromKelvo')}
          onPress={this.onAccountRemoveRequest}
          red
          style={styles.remove}
          testID="remove-button"
        />
      </Page>
    );
  }
}

/** Accounts with a disabled master key count as well, because they still get push messages about their transactions. */
const canAccountSign = (account: Account): boolean => hasOwnKey(account) || AccountRepository.isSignable(account);

/** Adds the names of the accounts that the app can't sign for without this one. */
function withDependents(warning: string, account: Account): string {
  // With the dependents Savings and Daily, the warning is followed by an empty line and a line
  // that ends in `Savings, Daily`. Without dependents it stays as it is.
  const labels = AccountRepository.getDependents(account).map(({ label }) => label);
  return labels.length > 0 ? `${warning}\n\n${Localize.t('account.regularKeyFor')} ${labels.join(', ')}` : warning;
}

const othersThan = (address: string): Account[] =>
  AccountRepository.getAccounts().filter((account) => account.address !== address);

/**
 * Doesn't wait for the answer. The change in the storage stands even if the request fails, and the
 * user isn't told. A new label leaves out `push`, so the call carries no choice about messages.
 */
function tellBackend(address: string, name: string, push?: boolean): void {
  BackendService.privateAccountInfo(address, name, push).catch((failure) =>
    logger.warn('The backend did not take the change', failure),
  );
}

/** Returns `false` when the change fails, and tells the user. */
async function succeeds(change: Promise<unknown>): Promise<boolean> {
  // The rejection ends here, so callers can branch on the result and need no `try` of their own.
  try {
    await change;
    return true;
  } catch (failure) {
    logger.error('The account did not change', failure);
    Prompt('Error', 'Unexpected error happened');
    return false;
  }
}

const styles = StyleService.create({
  description: {
    alignSelf: 'center',
    maxWidth: 290,
    marginBottom: AppSizes.paddingSml,
    textAlign: 'center',
    color: '$textSecondary',
  },
  remove: { marginTop: AppSizes.padding },
});
