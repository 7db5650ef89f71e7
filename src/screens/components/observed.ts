/**
 * The base of state that isn't part of a component. `useObserved` draws a component again after each change.
 */
import { useSyncExternalStore } from 'react';

export abstract class Observed {
  private readonly listeners = new Set<() => void>();
  private version = 0;

  readonly subscribe = (listener: () => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** Returns another number after each change. */
  readonly getVersion = (): number => this.version;

  protected changed(): void {
    this.version += 1;
    for (const listener of this.listeners) listener();
  }
}

export function useObserved<State extends Observed>(state: State): State {
  useSyncExternalStore(state.subscribe, state.getVersion);
  return state;
}
