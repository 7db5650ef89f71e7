/**
 * Changes the password that opens an account's vault.
 */
import { Component } from 'react';
import { View } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize, type TranslationKey } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { sameOnAllKeyboards } from '#/platform/modules/vault-cipher';
import { Navigation, type Options } from '#/platform/navigation';
import { Page } from '#/screens/components/page';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { Vault } from '#/storage/vault';
import { PasswordInput, SubmitButton } from '#/ui/kit';

interface ChangePassphraseProps {
  account: Account;
}

/**
 * `passphrase` keeps the text and its validity in one object, because the input reports both in
 * one call. Stored apart, a text could be paired with the verdict on an earlier one. The
 * confirmation has no verdict of its own: it is only compared with the new password on saving.
 */
interface State {
  currentPassphrase: string;
  passphrase: { value: string; isValid: boolean };
  passphrase_confirmation: string;
  isChecking: boolean;
}

const logger = LoggerService.createLogger('ChangePassphrase');

export class ChangePassphraseView extends Component<ChangePassphraseProps, State> {
  static screenName = AppScreens.Account.Edit.ChangePassphrase;
  static options: Options = { bottomTabs: { visible: false } };

  /**
   * `isValid` starts as `false`, so the confirmation input is locked until the new password passes
   * its validation, and a press on an untouched form ends in a refusal.
   */
  override state: State = {
    currentPassphrase: '',
    passphrase: { value: '', isValid: false },
    passphrase_confirmation: '',
    isChecking: false,
  };

  /**
   * Runs the checks first and starts the change only if they find nothing. It is an arrow function
   * in a field, so `this` is still the view when the button calls it.
   */
  private onSavePress = async (): Promise<void> => {
    // The check and the change use this input, even if people type something else meanwhile.
    const typed = this.state;
    // Must be created before the first `await`. Otherwise, leaving the screen while the vault is
    // being opened would go unnoticed, and the password would change after people had walked away.
    const stay = Navigation.untilLeft(ChangePassphraseView.screenName);
    this.setState({ isChecking: true });
    try {
      const refusal = await this.findRefusal(typed);
      // If people have left the screen meanwhile, the password stays the same.
      if (stay.aborted) return;
      // A refusal is an expected answer and gets its own message. Unexpected failures are thrown
      // instead and end in the `catch` below. The `await` matters there: without it, a rejection
      // of the overlay call would escape this `try`.
      if (refusal) Prompt(Localize.t('global.error'), Localize.t(refusal));
      else await this.startChange(typed);
    } catch (failure) {
      this.onChangePassphraseError(failure);
    } finally {
      // Also runs after the early `return` above, so the button stops loading on every path.
      this.setState({ isChecking: false });
    }
  };

  /**
   * Returns the translation key of the first problem, or `undefined` if the change may go on. The
   * quick checks of the typed text come first, and the vault is opened only when they pass. For
   * example, an empty current password together with a new one that is too short reports only the
   * empty one.
   */
  private async findRefusal(typed: State): Promise<TranslationKey | undefined> {
    const { currentPassphrase, passphrase, passphrase_confirmation } = typed;
    if (!currentPassphrase) return 'account.currentPasswordShouldNotBeEmpty';
    if (!passphrase.isValid) return 'account.enterValidPassword';
    // Both texts go through the same conversion, so what counts is whether the converted forms are
    // equal. The check is needed even though the confirmation input can be locked: people can edit
    // the new password after they have repeated it, and the old repetition stays in the state.
    const isRepeated = sameOnAllKeyboards(passphrase.value) === sameOnAllKeyboards(passphrase_confirmation);
    if (!isRepeated) return 'account.passwordConfirmNotMatch';
    // Only whether the vault opens matters here; its content isn't kept. If `Vault.open` throws
    // instead of returning an empty result, people see the general error and not the one about a
    // wrong password.
    const isRight = await Vault.open(this.props.account.publicKey ?? '', currentPassphrase);
    return isRight ? undefined : 'account.enteredCurrentPasswordIsInvalid';
  }

  private startChange({ currentPassphrase, passphrase }: State): Promise<boolean> {
    return Navigator.showOverlay(AppScreens.Overlay.CriticalProcessing, {
      title: Localize.t('global.encrypting'),
      // Passed as a function, so the work starts when the overlay calls it. It uses the passwords
      // that were checked, not the current state of the inputs.
      task: () => AccountRepository.changeVaultKey(this.props.account, currentPassphrase, passphrase.value),
      onSuccess: this.onChangePassphraseSuccess,
      onError: this.onChangePassphraseError,
    });
  }

  /**
   * Waits until the screen is removed before it shows the message, so the message isn't tied to a
   * screen that is about to go.
   */
  private onChangePassphraseSuccess = async (): Promise<void> => {
    await Navigator.remove(this);
    Prompt(Localize.t('global.success'), Localize.t('account.yourAccountPasswordChangedSuccessfully'));
  };

  /**
   * Serves two callers: the `catch` of `onSavePress` and the overlay. The details go to the log
   * only, and people get a general message.
   */
  private onChangePassphraseError = (failure: unknown): void => {
    logger.error('The password did not change', failure);
    Prompt(Localize.t('global.error'), Localize.t('global.unexpectedErrorOccurred'));
  };

  override render() {
    const { passphrase, isChecking } = this.state;
    const save = (
      <SubmitButton
        isLoading={isChecking}
        label={Localize.t('global.save')}
        onPress={this.onSavePress}
        testID="save-button"
      />
    );
    return (
      <Page footer={save} testID="account-change-passphrase-view" title={Localize.t('account.changePassword')}>
        <View style={AppStyles.gapSml}>
          <PasswordInput
            isForgottenByLock
            onChange={(currentPassphrase) => this.setState({ currentPassphrase })}
            placeholder={Localize.t('account.currentPassword')}
            testID="current-passphrase-input"
          />
          <PasswordInput
            minLength={8}
            onChange={(value, isValid) => this.setState({ passphrase: { value, isValid } })}
            placeholder={Localize.t('account.newPassword')}
            testID="passphrase-input"
            validate
          />
          <PasswordInput
            editable={passphrase.isValid}
            onChange={(passphrase_confirmation) => this.setState({ passphrase_confirmation })}
            placeholder={Localize.t('account.repeatPassword')}
            testID="passphrase-confirm-input"
          />
        </View>
      </Page>
    );
  }
}
