/**
 * Hooks and listeners for components that show the user's accounts, or what people can do with them.
 */
import { listen } from '#/base/listen';
import { AccountRepository } from '#/storage/repositories';
import { useCount } from './use-returns';

const events = ['accountCreate', 'accountUpdate', 'accountRemove'] as const;

/**
 * Calls `onChange` when an account is added, changed or removed. An account that gets its key counts as added again.
 * Returns a function that removes the listener.
 */
export function followAccounts(onChange: () => void): () => void {
  const stops = events.map((event) => listen(AccountRepository, event, onChange));
  return () => stops.forEach((stop) => void stop());
}

/** Draws the component again each time. */
export const useAccountUpdates = (): void => void useCount(followAccounts);
