/**
 * Hooks and listeners for the user's settings.
 */
import { useSyncExternalStore } from 'react';
import { listen } from '#/base/listen';
import type { Core } from '#/storage/models/core';
import type { Fields } from '#/storage/models/fields';
import { CoreRepository } from '#/storage/repositories';

const followAll = (onChange: () => void) => followSettings('all', onChange);

/** Draws the component again when the value changes: `useSetting(({ currency }) => currency)`. */
export const useSetting = <Value>(read: (settings: Core) => Value): Value =>
  useSyncExternalStore(followAll, () => read(CoreRepository.getSettings()));

/**
 * For code that isn't a function component. Calls `onChange` whenever one of the named settings is saved. An account or
 * a network may be the same record as before, with other content. Name only what you use: the lock also saves its notes
 * in the settings, while people wait for the screen behind it. Returns a function that removes the listener.
 */
export function followSettings(names: readonly (keyof Fields<Core>)[] | 'all', onChange: () => void): () => void {
  return listen(CoreRepository, 'updateSettings', (_: Core, changes: Fields<Core>) => {
    if (names === 'all' || names.some((name) => name in changes)) onChange();
  });
}
