/**
 * What all questions have in common that wait for the app's owner: his passcode, his password, his card or his finger.
 * Whatever takes one away means "no", and the lock takes them all.
 */
import { Component } from 'react';
import { Keyboard } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import type { ScreenId } from '#/app/navigation/screens';
import { isCardAsked } from '#/base/card';
import { onBackKey } from '#/platform/back-key';
import { AuthenticationService } from '#/services/authentication-service';
import { Arrivals } from '#/services/links/arrivals';

export abstract class OwnerQuestion<Props, State = object> extends Component<Props, State> {
  /** The overlay's own. */
  protected abstract readonly id: ScreenId;
  /** What is told beside the question goes with it. */
  protected readonly presence = AuthenticationService.presence;
  private backKey?: { remove(): void };
  private question?: { remove(): void };

  /** What arrives doesn't disturb an answer that is being checked, nor a key at work. */
  protected isWaiting(): boolean {
    return !AuthenticationService.isChecking;
  }

  /** Tells whoever asked, unless he has an answer. */
  protected abstract refuse(): void;

  override componentDidMount(): void {
    this.backKey = onBackKey(this.id, this.dismiss);
    this.question = Arrivals.addQuestion(() => this.isWaiting());
    this.presence.addEventListener('abort', this.onLock);
    if (this.presence.aborted) this.dismiss();
  }

  override componentWillUnmount(): void {
    this.backKey?.remove();
    this.question?.remove();
    this.presence.removeEventListener('abort', this.onLock);
    // Taken away by something more urgent, such as a link.
    this.refuse();
  }

  /** A card may be at work: then its answer counts. */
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
