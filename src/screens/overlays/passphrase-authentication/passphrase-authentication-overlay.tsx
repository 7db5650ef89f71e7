/**
 * Asks for the password of one account.
 */

import { Component, createRef } from 'react';
import { Keyboard, Linking, Text } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { WebLinks } from '#/base/endpoints';
import { describeFailure } from '#/base/failure';
import { Localize } from '#/base/localize';
import { onBackKey } from '#/platform/back-key';
import { afterInteractions } from '#/platform/interactions';
import { SecretPanel } from '#/screens/components/secret-panel/secret-panel';
import { vibrateRefusal } from '#/screens/overlays/owner-check';
import type { Account } from '#/storage/models/account';
import { Vault } from '#/storage/vault';
import { Button, PasswordInput, Spacer } from '#/ui/kit';

export interface PassphraseAuthenticationOverlayProps {
  account: Account;
  /** Gets the password that has opened the account's vault. Called before the overlay closes. */
  onSuccess: (passphrase: string) => unknown;
  /** The user has left without an answer. */
  onDismissed?: () => void;
}

interface State {
  passphrase: string;
  isChecking: boolean;
}

export class PassphraseAuthenticationOverlay extends Component<PassphraseAuthenticationOverlayProps, State> {
  static screenName = AppScreens.Overlay.PassphraseAuthentication;

  override state = { passphrase: '', isChecking: false };
  private readonly field = createRef<PasswordInput>();
  private backKey?: { remove(): void };
  private opening?: { cancel(): void };
  private isAnswered = false;

  override componentDidMount(): void {
    this.backKey = onBackKey(PassphraseAuthenticationOverlay.screenName, this.dismiss);
    this.opening = afterInteractions(() => this.field.current?.focus());
    if (!this.props.account.isValid()) this.dismiss();
  }

  override componentWillUnmount(): void {
    this.backKey?.remove();
    this.opening?.cancel();
    // Taken away by something more urgent, such as a link.
    this.answer();
  }

  private check = async (): Promise<void> => {
    const { passphrase, isChecking } = this.state;
    if (!passphrase || isChecking) return;
    this.field.current?.blur();
    this.setState({ isChecking: true });
    try {
      const isRight = await Vault.open(this.props.account.publicKey ?? '', passphrase);
      if (this.isAnswered) return;
      if (isRight) await this.succeed(passphrase);
      else tellWrongPassword(() => this.field.current?.focus());
    } catch (failure) {
      Prompt(Localize.t('global.error'), describeFailure(failure));
    } finally {
      this.setState({ isChecking: false });
    }
  };

  private async succeed(passphrase: string): Promise<void> {
    this.isAnswered = true;
    try {
      await this.props.onSuccess(passphrase);
    } catch (failure) {
      this.isAnswered = false;
      throw failure;
    }
    this.close();
  }

  private answer(): void {
    if (this.isAnswered) return;
    this.isAnswered = true;
    this.props.onDismissed?.();
  }

  private dismiss = (): true => {
    this.answer();
    this.close();
    return true;
  };

  private close(): void {
    Keyboard.dismiss();
    Navigator.dismissOverlay(PassphraseAuthenticationOverlay.screenName);
  }

  override render() {
    const { account } = this.props;
    const { passphrase, isChecking } = this.state;
    if (!account.isValid()) return null;
    return (
      <SecretPanel onCancel={this.dismiss} testID="passphrase-overlay" title={Localize.t('global.authenticate')}>
        <Text style={[AppStyles.p, styles.question]}>
          {Localize.t('account.PleaseEnterYourPasswordForAccount')}
          <Text style={AppStyles.colorBlue}>{` "${account.label}"`}</Text>
        </Text>
        <Spacer size={40} />
        <PasswordInput
          editable={!isChecking}
          isForgottenByLock
          onChange={(text) => this.setState({ passphrase: text })}
          onSubmit={this.check}
          placeholder={Localize.t('account.enterPassword')}
          ref={this.field}
          testID="passphrase-input"
        />
        <Spacer size={40} />
        <Button
          isDisabled={!passphrase}
          isLoading={isChecking}
          label={Localize.t('global.authenticate')}
          onPress={this.check}
          testID="authenticate-button"
        />
      </SecretPanel>
    );
  }
}

function tellWrongPassword(onRetry: () => void): void {
  vibrateRefusal();
  Prompt(Localize.t('global.incorrectPassword'), Localize.t('global.thePasswordYouEnteredIsIncorrectExplain'), [
    { text: Localize.t('global.troubleshoot'), onPress: openTroubleshootLink },
    { text: Localize.t('global.tryAgain'), onPress: onRetry },
  ]);
}

function openTroubleshootLink(): void {
  Linking.openURL(WebLinks.FAQAccountSigningPasswordURL).catch(() =>
    Prompt(Localize.t('global.error'), Localize.t('global.cannotOpenLink')),
  );
}

const styles = StyleService.create({ question: { color: '$textSecondary' } });
