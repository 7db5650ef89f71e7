/**
 * Every transaction is signed here. The vault finds out whose key can sign, and asks the user to unlock that key.
 */

import type { ComponentType } from 'react';
import { Prompt } from '#/app/dialogs';
import { AppScreens } from '#/base/constants';
import { EncryptionLevels, isOnCard } from '#/base/enums';
import { describeFailure } from '#/base/failure';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { OwnerQuestion } from '#/screens/overlays/owner-question';
import { settleFailure } from '#/services/cards/card-session';
import { ResolverService } from '#/services/resolver-service';
import { signWithPrivateKey } from '#/services/signing/sign-with-private-key';
import { signWithTangemCard } from '#/services/signing/sign-with-tangem-card';
import { AuthMethods, type VaultRequest } from '#/services/signing/signature';
import { type AvailableSigners, findSigners } from '#/services/signing/signers';
import { type VaultCallbacks, VaultSession } from '#/services/signing/vault-session';
import type { Account } from '#/storage/models/account';
import { type Methods, MethodsContext } from './methods-context';
import { PasscodeMethod } from './passcode-method';
import { PassphraseMethod } from './passphrase-method';
import { purposeOf, recipientsOf } from './purpose';
import { SelectSigner } from './select-signer';
import { TangemMethod } from './tangem-method';
import { tellInvalidAuth } from './tell-invalid-auth';

type VaultOverlayProps = VaultRequest & VaultCallbacks;

interface State {
  step: 'SelectSigner' | 'Authentication';
  signers?: AvailableSigners;
  isSigning: boolean;
  /** The names of the recipients. `undefined` until they are found. */
  names?: (string | undefined)[];
}

/**
 * Gives each encryption level the component that unlocks such a key. `None` has nothing to unlock,
 * so `render` shows no method for it.
 */
const methods: Record<EncryptionLevels, ComponentType | undefined> = {
  [EncryptionLevels.Passcode]: PasscodeMethod,
  [EncryptionLevels.Passphrase]: PassphraseMethod,
  [EncryptionLevels.Physical]: TangemMethod,
  [EncryptionLevels.None]: undefined,
};

/** Resolves when the last change is on the screen. While a key is signing, nothing can be drawn. */
const drawn = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));

/**
 * Control passes from `componentDidMount`, which finds the signers, to `SelectSigner` if two keys
 * qualify, and then to the method for the chosen key. That method calls `sign` through the
 * context, and the session's answer decides whether the overlay closes or asks again.
 */
export class VaultOverlay extends OwnerQuestion<VaultOverlayProps, State> {
  static screenName = AppScreens.Overlay.Vault;

  protected readonly id = VaultOverlay.screenName;
  /**
   * `Authentication` is only a placeholder here: without `signers`, `render` draws nothing.
   */
  override state: State = { step: 'Authentication', isSigning: false };
  /**
   * Created once from the first props, which carry both the request and the caller's callbacks.
   */
  private readonly session = new VaultSession(this.props);

  override componentDidMount(): void {
    super.componentDidMount();
    const { account, transaction } = this.props;
    this.onAbort(transaction.agreement, this.dismiss);
    // The caller may have ended the run while the vault was opening.
    if (transaction.isAborted) this.dismiss();
    // Not awaited, so that a slow lookup of names doesn't delay the question. `purposeOf` gets
    // `undefined` for the names until then.
    void this.nameRecipients();
    try {
      const signers = findSigners(account, transaction.SigningKey);
      // People choose only when both accounts are present. With one, `preferredSigner` already
      // settles it.
      const hasChoice = signers.signer && signers.signerDelegate;
      this.setState({ signers, step: hasChoice ? 'SelectSigner' : 'Authentication' });
    } catch (failure) {
      Prompt(Localize.t('global.error'), describeFailure(failure));
      this.dismiss();
    }
  }

  private async nameRecipients(): Promise<void> {
    // `Promise.all` keeps the order, so each name stays at the index of its recipient. A recipient
    // without an address keeps its place and gets no name.
    const found = recipientsOf(this.props).map(
      async ({ address, tag }) => address && (await ResolverService.getAccountName(address, tag)).name,
    );
    this.setState({ names: await Promise.all(found) });
  }

  /** `false` for a card: the dialog of its reader opens later, and would cover the question that a link asks. */
  protected override isWaiting(): boolean {
    // A card counts only from the `Authentication` step on. While people still choose between two
    // keys, the question waits like any other, even if the preferred key is on a card.
    const { isSigning, step, signers } = this.state;
    const isByCard = step === 'Authentication' && signers && isOnCard(signers.preferredSigner);
    return super.isWaiting() && !isSigning && !isByCard && !this.props.transaction.SignedBlob;
  }

  protected override refuse(): void {
    this.session.dismiss();
  }

  /**
   * Changes the account and the step in one update, so that no method is mounted for the previous
   * account. This matters for a card, because `TangemMethod` starts to sign as soon as it mounts.
   */
  private onPreferredSignerSelect = (preferredSigner: Account): void => {
    const { signers } = this.state;
    if (signers) this.setState({ signers: { ...signers, preferredSigner }, step: 'Authentication' });
  };

  /**
   * Resolves to `false` only for a wrong key, which tells the method that another try is possible.
   * Failures are caught and shown here, so a method can ignore the promise, as `TangemMethod`
   * does.
   */
  private sign: Methods['sign'] = async (method, { encryptionKey = '', tangemCard, onRetry }) => {
    const signer = this.state.signers?.preferredSigner;
    if (!signer) return true;
    try {
      const answer = await this.session.sign(async (request) => {
        // A card leaves `isSigning` unset, since `isWaiting` is already `false` for it.
        if (method === AuthMethods.TANGEM) return signWithTangemCard(request, tangemCard);
        this.setState({ isSigning: true });
        // The busy state has to reach the screen before the key starts to sign, because nothing
        // can be drawn after that.
        await drawn();
        // `finally` also resets the busy state when signing fails, so that the method can be used
        // again after a wrong key.
        return signWithPrivateKey(request, signer, encryptionKey, method).finally(() =>
          this.setState({ isSigning: false }),
        );
      });
      if (answer === 'signed') this.close();
      if (answer === 'wrongKey') this.onInvalidAuth(method, onRetry);
      return answer !== 'wrongKey';
    } catch (failure) {
      this.onSignError(method, failure);
      return true;
    }
  };

  private onInvalidAuth: Methods['onInvalidAuth'] = (method, onRetry) =>
    tellInvalidAuth(method, this.presence, onRetry);

  private onSignError(method: AuthMethods, failure: unknown): void {
    // A card may have failed while the app was locked.
    if (settleFailure(failure) || this.presence.aborted) {
      this.dismiss();
      return;
    }
    LoggerService.recordError(`Unexpected error in sign process [${method}]`, failure);
    const buttons = [{ text: Localize.t('global.tryAgain'), onPress: this.dismiss }];
    const [title, text] = ['global.unexpectedErrorOccurred', 'global.pleaseCheckSessionLogForMoreInfo'] as const;
    // The prompt can't be cancelled, so its one button leads to `dismiss`. "Try again" therefore
    // closes the vault, and people start over from where they came.
    Prompt(Localize.t(title), Localize.t(text), buttons, { cancelable: false, until: this.presence });
  }

  override render() {
    const { signers, step, isSigning, names } = this.state;
    if (!signers) return null;
    // The level of the preferred signer decides, not that of the account in the props. If people
    // choose a regular key with a passphrase for an account with a passcode, `PassphraseMethod`
    // appears.
    const Method = step === 'SelectSigner' ? SelectSigner : methods[signers.preferredSigner.encryptionLevel];
    const { sign, dismiss, onPreferredSignerSelect, onInvalidAuth } = this;
    const purpose = purposeOf(this.props, names);
    // Spreads `signer`, `signerDelegate` and `preferredSigner` into the context, where
    // `SelectSigner` and the methods read them.
    const value = { ...signers, purpose, isSigning, sign, dismiss, onPreferredSignerSelect, onInvalidAuth };
    return <MethodsContext value={value}>{Method ? <Method /> : null}</MethodsContext>;
  }
}
