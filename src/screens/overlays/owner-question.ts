/**
 * The base of all overlays that ask the app's owner for a passcode, a password, a card or a fingerprint. If something
 * else closes the overlay, the answer is "no". The lock closes all of them.
 */
import { Component } from 'react';
import { Keyboard } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import type { ScreenId } from '#/app/navigation/screens';
import { isCardAsked } from '#/base/card';
import { onBackKey } from '#/platform/back-key';
import { AuthenticationService } from '#/services/authentication-service';
import { Interruptions } from '#/services/interruptions';

export abstract class OwnerQuestion<Props, State = object> extends Component<Props, State> {
  /** The id of the overlay. */
  protected abstract readonly id: ScreenId;
  /** Ends when the app locks. Messages about the question then close together with it. */
  protected readonly presence = AuthenticationService.presence;
  private backKey?: { remove(): void };
  private question?: { remove(): void };

  /**
   * `true` while a link may interrupt the question. It may not interrupt a check of an answer, or a key that is
   * signing.
   */
  protected isWaiting(): boolean {
    return !AuthenticationService.isChecking;
  }

  /** Tells the caller that there is no answer, unless the caller has got one already. */
  protected abstract refuse(): void;

  override componentDidMount(): void {
    this.backKey = onBackKey(this.id, this.dismiss);
    this.question = Interruptions.addQuestion(() => this.isWaiting());
    this.presence.addEventListener('abort', this.onLock);
    if (this.presence.aborted) this.dismiss();
  }

  override componentWillUnmount(): void {
    this.backKey?.remove();
    this.question?.remove();
    this.presence.removeEventListener('abort', this.onLock);
    // Something more urgent may have closed the overlay, such as a link.
    this.refuse();
  }

  /** A card that is working may finish, and its answer counts. */
  private onLock = (): void => {
    if (!isCardAsked()) this.dismiss();
  };

  protected readonly dismiss = (): true => {
    this.refuse();
    this.close();
    return true;
  };

  protected close(): void {
    Keyboard.dismiss();
    void Navigator.dismissOverlay(this.id);
  }
}
