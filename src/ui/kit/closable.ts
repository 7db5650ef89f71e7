/**
 * The base of components that follow something, such as the back key or a service. They stop when they close.
 */
import { Component } from 'react';

type Begun = (() => unknown) | { remove(): void } | { cancel(): void };

function end(begun: Begun): void {
  if (typeof begun === 'function') begun();
  else if ('remove' in begun) begun.remove();
  else begun.cancel();
}

export abstract class Closable<Props = object, State = object> extends Component<Props, State> {
  private readonly begun: Begun[] = [];

  /** Ends all of these when the component closes. */
  protected untilClosed(...begun: Begun[]): void {
    this.begun.push(...begun);
  }

  /** Calls the listener if the signal aborts before the component closes. */
  protected onAbort(signal: AbortSignal, listener: () => void): void {
    signal.addEventListener('abort', listener);
    this.untilClosed(() => signal.removeEventListener('abort', listener));
  }

  override componentWillUnmount(): void {
    for (const each of this.begun) end(each);
  }
}
