/**
 * Hooks and listeners for components that show the user's accounts, or what people can do with them.
 */
import { useEffect, useReducer } from 'react';
import { AccountRepository } from '#/storage/repositories';

const events = ['accountCreate', 'accountUpdate', 'accountRemove'] as const;

/**
 * Calls `onChange` when an account is added, changed or removed. An account that gets its key counts as added again.
 * Returns a function that removes the listener.
 */
export function followAccounts(onChange: () => void): () => void {
  for (const event of events) AccountRepository.on(event, onChange);
  return () => {
    for (const event of events) AccountRepository.off(event, onChange);
  };
}

/** Draws the component again each time. */
export function useAccountUpdates(): void {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => followAccounts(redraw), []);
}
