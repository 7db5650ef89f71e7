/**
 * State that lives beside what draws it. `useObserved` draws a component anew with every change.
 */
import { useSyncExternalStore } from 'react';

export abstract class Observed {
  private readonly listeners = new Set<() => void>();
  private version = 0;

  readonly subscribe = (listener: () => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** Another one after every change. */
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
