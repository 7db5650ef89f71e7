/**
 * Hooks and listeners for the user's settings.
 */
import { useSyncExternalStore } from 'react';
import type { Core } from '#/storage/models/core';
import type { Fields } from '#/storage/models/fields';
import { CoreRepository } from '#/storage/repositories';

/** Draws the component again when the value changes: `useSetting(({ currency }) => currency)`. */
export const useSetting = <Value>(read: (settings: Core) => Value): Value =>
  useSyncExternalStore(followSettings, () => read(CoreRepository.getSettings()));

/** For code that isn't a function component. Returns a function that removes the listener. */
export function followSettings(onChange: (settings: Core, changes: Fields<Core>) => void): () => void {
  CoreRepository.on('updateSettings', onChange);
  return () => void CoreRepository.off('updateSettings', onChange);
}
