/**
 * Asks for the password of one account.
 */

import { createRef } from 'react';
import { Linking, Text } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { WebLinks } from '#/base/endpoints';
import { describeFailure } from '#/base/failure';
import { Localize } from '#/base/localize';
import { afterInteractions } from '#/platform/interactions';
import { SecretPanel } from '#/screens/components/secret-panel/secret-panel';
import { vibrateRefusal } from '#/screens/overlays/owner-check';
import { OwnerQuestion } from '#/screens/overlays/owner-question';
import type { Account } from '#/storage/models/account';
import { Vault } from '#/storage/vault';
import { Button, PasswordInput, Spacer } from '#/ui/kit';

interface PassphraseAuthenticationOverlayProps {
  account: Account;
  /** A short text that says what the password is for. */
  purpose: string;
  /** Called with the right password before the overlay closes. */
  onSuccess: (passphrase: string) => unknown;
  /** Called if the user leaves without an answer. */
  onDismissed?: () => void;
}

interface State {
  passphrase: string;
  isChecking: boolean;
}

export class PassphraseAuthenticationOverlay extends OwnerQuestion<PassphraseAuthenticationOverlayProps, State> {
  static screenName = AppScreens.Overlay.PassphraseAuthentication;

  protected readonly id = PassphraseAuthenticationOverlay.screenName;
  override state = { passphrase: '', isChecking: false };
  private readonly field = createRef<PasswordInput>();
  private opening?: { cancel(): void };
  private isAnswered = false;

  override componentDidMount(): void {
    super.componentDidMount();
    this.opening = afterInteractions(() => this.field.current?.focus());
    if (!this.props.account.isValid()) this.dismiss();
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    this.opening?.cancel();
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
      else tellWrongPassword(this.presence, () => this.field.current?.retry());
    } catch (failure) {
      Prompt(Localize.t('global.error'), describeFailure(failure), [], { until: this.presence });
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

  protected override isWaiting(): boolean {
    return !this.state.isChecking && !this.isAnswered;
  }

  protected refuse(): void {
    if (this.isAnswered) return;
    this.isAnswered = true;
    this.props.onDismissed?.();
  }

  override render() {
    const { account, purpose } = this.props;
    const { passphrase, isChecking } = this.state;
    if (!account.isValid()) return null;
    return (
      <SecretPanel
        onCancel={this.dismiss}
        purpose={purpose}
        testID="passphrase-overlay"
        title={Localize.t('global.authenticate')}
      >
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

function tellWrongPassword(until: AbortSignal, onRetry: () => void): void {
  vibrateRefusal();
  const buttons = [
    { text: Localize.t('global.troubleshoot'), onPress: openTroubleshootLink },
    { text: Localize.t('global.tryAgain'), onPress: onRetry },
  ];
  const [title, text] = ['global.incorrectPassword', 'global.thePasswordYouEnteredIsIncorrectExplain'] as const;
  Prompt(Localize.t(title), Localize.t(text), buttons, { until });
}

function openTroubleshootLink(): void {
  Linking.openURL(WebLinks.FAQAccountSigningPasswordURL).catch(() =>
    Prompt(Localize.t('global.error'), Localize.t('global.cannotOpenLink')),
  );
}

const styles = StyleService.create({ question: { color: '$textSecondary' } });
