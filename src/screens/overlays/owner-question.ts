/**
 * The base of all overlays that ask the app's owner for a passcode, a password, a card or a fingerprint. The caller gets
 * one answer. If something else closes the overlay, the answer is "no". The lock closes all of them.
 */
import { Keyboard } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import type { ScreenId } from '#/app/navigation/screens';
import { isCardAsked } from '#/base/card';
import { Localize } from '#/base/localize';
import { onBackKey } from '#/platform/back-key';
import { AuthenticationService } from '#/services/authentication-service';
import { Interruptions } from '#/services/interruptions';
import { Closable } from '#/ui/kit/closable';

interface Callbacks {
  /** Called if the user leaves without an answer. */
  onDismissed?: () => void;
}

export abstract class OwnerQuestion<Props extends Callbacks, State = object> extends Closable<Props, State> {
  /** The id of the overlay. */
  protected abstract readonly id: ScreenId;
  /** Ends when the app locks. Messages about the question then close together with it. */
  protected readonly presence = AuthenticationService.presence;
  protected isAnswered = false;

  /**
   * `true` while a link may interrupt the question. It may not interrupt a check of an answer, or a key that is
   * signing.
   */
  protected isWaiting(): boolean {
    return !AuthenticationService.isChecking && !this.isAnswered;
  }

  override componentDidMount(): void {
    this.untilClosed(
      onBackKey(this.id, this.dismiss),
      Interruptions.addQuestion(() => this.isWaiting()),
    );
    this.onAbort(this.presence, this.onLock);
    if (this.presence.aborted) this.dismiss();
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // Something more urgent may have closed the overlay, such as a link.
    this.refuse();
  }

  /** A card that is working may finish, and its answer counts. */
  private onLock = (): void => {
    if (!isCardAsked()) this.dismiss();
  };

  /** Passes the answer on and closes. If the caller can't use the answer, the question stays open. */
  protected async answer(tell: () => unknown): Promise<void> {
    if (this.isAnswered) return;
    this.isAnswered = true;
    try {
      await tell();
    } catch (failure) {
      this.isAnswered = false;
      throw failure;
    }
    this.close();
  }

  /** Tells the caller that there is no answer, unless the caller has got one already. */
  protected refuse(): void {
    if (this.isAnswered) return;
    this.isAnswered = true;
    this.props.onDismissed?.();
  }

  protected readonly dismiss = (): true => {
    this.refuse();
    this.close();
    return true;
  };

  protected close(): void {
    Keyboard.dismiss();
    void Navigator.dismissOverlay(this.id);
  }

  protected tell(message: string): void {
    Prompt(Localize.t('global.error'), message, [], { until: this.presence });
  }
}
