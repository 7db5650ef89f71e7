/**
 * Asks for the password of one account before an action that only the owner may start.
 */
import { AppScreens } from '#/base/constants';
import { WebLinks } from '#/base/endpoints';
import { describeFailure } from '#/base/failure';
import { Localize } from '#/base/localize';
import { OwnerQuestion } from '#/screens/overlays/owner-question';
import { PasswordPanel } from '#/screens/overlays/password-panel';
import { tellInvalidAuth } from '#/screens/overlays/vault/tell-invalid-auth';
import { AuthMethods } from '#/services/signing/signature';
import type { Account } from '#/storage/models/account';
import { Vault } from '#/storage/vault';

interface PassphraseAuthenticationOverlayProps {
  account: Account;
  /** A short text that says what the password is for. */
  purpose: string;
  /** Called with the right password before the overlay closes. */
  onSuccess: (passphrase: string) => unknown;
  onDismissed?: () => void;
}

/**
 * The password goes from the panel to `check`, then to the vault, and reaches the caller through
 * `answer`, which lets only one answer out. Dismissing counts as an answer too, so a password that
 * proves right after that is not passed on.
 */
export class PassphraseAuthenticationOverlay extends OwnerQuestion<
  PassphraseAuthenticationOverlayProps,
  { isChecking: boolean }
> {
  static screenName = AppScreens.Overlay.PassphraseAuthentication;

  protected readonly id = PassphraseAuthenticationOverlay.screenName;
  override state = { isChecking: false };

  /**
   * The base class must set up the back key and the lock handling first. An invalid account then
   * ends the question at once, and the caller gets `onDismissed`.
   */
  override componentDidMount(): void {
    super.componentDidMount();
    if (!this.props.account.isValid()) this.dismiss();
  }

  private check = async (passphrase: string, onRetry: () => void): Promise<void> => {
    const { account, onSuccess } = this.props;
    this.setState({ isChecking: true });
    try {
      const isRight = await Vault.open(account.publicKey ?? '', passphrase);
      // If `onSuccess` fails, `answer` makes the question open again and throws. The error is then
      // shown below, and the overlay stays for another try.
      if (isRight) await this.answer(() => onSuccess(passphrase));
      else if (!this.isAnswered) {
        tellInvalidAuth(AuthMethods.PASSPHRASE, this.presence, onRetry, WebLinks.FAQAccountSigningPasswordURL);
      }
    } catch (failure) {
      this.tell(describeFailure(failure));
    } finally {
      // Runs after success, a wrong password and an error alike; otherwise the field would stay
      // locked.
      this.setState({ isChecking: false });
    }
  };

  /**
   * While the vault is being opened, `isAnswered` is still false, so the base class alone could
   * let a link interrupt the check.
   */
  protected override isWaiting(): boolean {
    return super.isWaiting() && !this.state.isChecking;
  }

  override render() {
    const { account, purpose } = this.props;
    if (!account.isValid()) return null;
    const title = Localize.t('global.authenticate');
    return (
      <PasswordPanel
        account={account}
        button={{ label: title, testID: 'authenticate-button' }}
        isBusy={this.state.isChecking}
        onCancel={this.dismiss}
        onSubmit={this.check}
        purpose={purpose}
        testID="passphrase-overlay"
        title={title}
      />
    );
  }
}
