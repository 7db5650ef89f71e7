/**
 * Where every transaction gets its signature. It finds out whose key signs, and shows what unlocks that key.
 */

import { Component, type ComponentType } from 'react';
import { Keyboard } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { EncryptionLevels } from '#/base/enums';
import { describeFailure } from '#/base/failure';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { onBackKey } from '#/platform/back-key';
import { isUnderstood } from '#/services/cards/card-session';
import { signWithCard } from '#/services/signing/sign-with-card';
import { signWithKey } from '#/services/signing/sign-with-key';
import { AuthMethods, type VaultRequest } from '#/services/signing/signature';
import { findSigners, type Signers } from '#/services/signing/signers';
import { type VaultCallbacks, VaultSession } from '#/services/signing/vault-session';
import type { Account } from '#/storage/models/account';
import { type Methods, MethodsContext } from './methods-context';
import { PasscodeMethod } from './passcode-method';
import { PassphraseMethod } from './passphrase-method';
import { SelectSigner } from './select-signer';
import { TangemMethod } from './tangem-method';
import { tellInvalidAuth } from './tell-invalid-auth';

export type VaultOverlayProps = VaultRequest & VaultCallbacks;

interface State {
  step: 'SelectSigner' | 'Authentication';
  signers?: Signers;
  isSigning: boolean;
}

const methods: Partial<Record<EncryptionLevels, ComponentType>> = {
  [EncryptionLevels.Passcode]: PasscodeMethod,
  [EncryptionLevels.Passphrase]: PassphraseMethod,
  [EncryptionLevels.Physical]: TangemMethod,
};

/** Until what was set has been drawn: a key at work keeps the screen from changing. */
const drawn = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));

export class VaultOverlay extends Component<VaultOverlayProps, State> {
  static screenName = AppScreens.Overlay.Vault;

  override state: State = { step: 'Authentication', isSigning: false };
  private readonly session = new VaultSession(this.props);
  private backKey?: { remove(): void };

  override componentDidMount(): void {
    this.backKey = onBackKey(VaultOverlay.screenName, this.dismiss);
    try {
      const { account, transaction } = this.props;
      const signers = findSigners(account, transaction.SigningKey);
      const hasChoice = signers.signer && signers.signerDelegate;
      this.setState({ signers, step: hasChoice ? 'SelectSigner' : 'Authentication' });
    } catch (failure) {
      Prompt(Localize.t('global.error'), describeFailure(failure));
      this.dismiss();
    }
  }

  override componentWillUnmount(): void {
    this.backKey?.remove();
    // Taken away by something more urgent, such as a link.
    this.session.dismiss();
  }

  private onPreferredSignerSelect = (preferredSigner: Account): void => {
    const { signers } = this.state;
    if (signers) this.setState({ signers: { ...signers, preferredSigner }, step: 'Authentication' });
  };

  private sign: Methods['sign'] = async (method, { encryptionKey = '', tangemCard, onRetry }) => {
    const signer = this.state.signers?.preferredSigner;
    if (!signer) return true;
    try {
      const answer = await this.session.sign(async (request) => {
        if (method === AuthMethods.TANGEM) return signWithCard(request, tangemCard);
        this.setState({ isSigning: true });
        await drawn();
        return signWithKey(request, signer, encryptionKey, method).finally(() => this.setState({ isSigning: false }));
      });
      if (answer === 'signed') this.close();
      if (answer === 'wrongKey') tellInvalidAuth(method, onRetry);
      return answer !== 'wrongKey';
    } catch (failure) {
      this.onSignError(method, failure);
      return true;
    }
  };

  private onSignError(method: AuthMethods, failure: unknown): void {
    if (isUnderstood(failure)) {
      this.dismiss();
      return;
    }
    LoggerService.recordError(`Unexpected error in sign process [${method}]`, failure);
    const buttons = [{ text: Localize.t('global.tryAgain'), onPress: this.dismiss }];
    const [title, text] = ['global.unexpectedErrorOccurred', 'global.pleaseCheckSessionLogForMoreInfo'] as const;
    Prompt(Localize.t(title), Localize.t(text), buttons, { cancelable: false });
  }

  private dismiss = (): true => {
    this.session.dismiss();
    this.close();
    return true;
  };

  private close(): void {
    Keyboard.dismiss();
    void Navigator.dismissOverlay(VaultOverlay.screenName);
  }

  override render() {
    const { signers, step, isSigning } = this.state;
    if (!signers) return null;
    const Method = step === 'SelectSigner' ? SelectSigner : methods[signers.preferredSigner.encryptionLevel];
    const { sign, dismiss, onPreferredSignerSelect } = this;
    return (
      <MethodsContext
        value={{ ...signers, isSigning, sign, dismiss, onPreferredSignerSelect, onInvalidAuth: tellInvalidAuth }}
      >
        {Method ? <Method /> : null}
      </MethodsContext>
    );
  }
}
