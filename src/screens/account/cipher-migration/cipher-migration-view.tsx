/**
 * Encrypts the vaults of the accounts again, with the newest cipher. People start this for one account at a time,
 * because each vault can have its own key.
 */
import { Component } from 'react';
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { hasVault } from '#/base/enums';
import { Localize } from '#/base/localize';
import { LogEvents, LoggerService } from '#/base/logger';
import type { Options } from '#/platform/navigation';
import { AccountCard } from '#/screens/account/list/account-card';
import { Page } from '#/screens/components/page';
import { askForAccountKey } from '#/screens/overlays/account-key';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { Button } from '#/ui/kit';
import { hasOutdatedCipher } from './outdated-cipher';

/**
 * Keeps no state of its own. Each render reads the accounts from the repository and splits them by
 * cipher, so the repository alone decides which accounts are done.
 */
export class CipherMigrationView extends Component {
  static screenName = AppScreens.Account.Migration.CipherMigration;
  static options: Options = { bottomTabs: { visible: false } };

  /**
   * Asks for the key of this one account, then hands the work to the processing overlay, which
   * reports back through one of the two handlers below.
   */
  private onMigrationPress = async (account: Account): Promise<void> => {
    const key = await askForAccountKey(account, `${Localize.t('account.updateEncryption')}: ${account.label}`);
    // Without a key nothing has been touched yet, so the account just stays in the list with its
    // button.
    if (!key) return;
    await Navigator.showOverlay(AppScreens.Overlay.CriticalProcessing, {
      title: Localize.t('global.encrypting'),
      // The old and the new key are the same on purpose. People keep their password, and the
      // change of key is used only to have the vault encrypted again.
      task: () => AccountRepository.changeVaultKey(account, key, key),
      onSuccess: this.onMigrationSuccess,
      onError: this.onMigrationError,
    });
  };

  private onMigrationSuccess = (): void => {
    LoggerService.logEvent(LogEvents.EncryptionMigrationSuccess);
    // No state or prop has changed, so React wouldn't render by itself. The new render reads the
    // accounts again, and the one just updated moves from the first group to the second.
    this.forceUpdate();
  };

  /**
   * Leaves the list as it is, so people can try again with the same button. The failure is
   * recorded twice: as an error, and as an event with a normalized message.
   */
  private onMigrationError = (failure: unknown): void => {
    LoggerService.recordError('Encryption migration error', failure);
    LoggerService.logEvent(LogEvents.EncryptionMigrationException, { message: LoggerService.normalizeError(failure) });
    Prompt(Localize.t('global.unexpectedErrorOccurred'), Localize.t('global.pleaseCheckSessionLogForMoreInfo'));
  };

  override render() {
    // Has to come before the split below. `hasOutdatedCipher` is `false` for an account without a
    // vault, so such an account would otherwise be listed as done. Of two accounts with a vault at
    // versions 1 and 2, with 2 as the latest, the first needs the update and the second is done.
    const accounts = AccountRepository.getAccounts().filter(hasVault);
    const help = {
      icon: 'IconHelpCircle',
      onPress: () => Navigator.showModal(AppScreens.Modal.MigrationExplain),
    } as const;
    return (
      <Page action={help} testID="cipher-migration-view" title={Localize.t('account.updateEncryption')}>
        {accounts.filter(hasOutdatedCipher).map(this.renderMigrationRequiredItem)}
        {accounts.filter((account) => !hasOutdatedCipher(account)).map(this.renderDoneItem)}
      </Page>
    );
  }

  /**
   * Passed straight to `map`, like `renderDoneItem`, so both are arrow functions that keep `this`.
   */
  private renderMigrationRequiredItem = (account: Account) => {
    const update = (
      <Button
        label={Localize.t('account.updateEncryption')}
        onPress={() => this.onMigrationPress(account)}
        roundedSmall
      />
    );
    return <AccountCard account={account} end={update} key={account.address} style={styles.card} />;
  };

  /**
   * The button here is only a sign: it is disabled and has no press handler.
   */
  private renderDoneItem = (account: Account) => {
    const done = (
      <Button disabledStyle={[]} green icon="IconCheck" isDisabled label={Localize.t('global.done')} roundedSmall />
    );
    return <AccountCard account={account} end={done} key={account.address} style={[styles.card, styles.done]} />;
  };
}

const styles = StyleService.create({
  card: { marginBottom: 10 },
  done: { opacity: 0.6 },
});
