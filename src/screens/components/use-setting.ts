/**
 * The user's settings, for what is drawn of them.
 */
import { useSyncExternalStore } from 'react';
import type { Core } from '#/storage/models/core';
import type { Fields } from '#/storage/models/fields';
import { CoreRepository } from '#/storage/repositories';

/** Draws the component anew when the value changes: `useSetting(({ currency }) => currency)`. */
export const useSetting = <Value>(read: (settings: Core) => Value): Value =>
  useSyncExternalStore(followSettings, () => read(CoreRepository.getSettings()));

/** For what is no function component. Gives back its end. */
export function followSettings(onChange: (settings: Core, changes: Fields<Core>) => void): () => void {
  CoreRepository.on('updateSettings', onChange);
  return () => void CoreRepository.off('updateSettings', onChange);
}
