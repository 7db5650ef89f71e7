import { createContext } from 'react';

/**
 * `close` in a form that would otherwise be longer than its screen. Its fields are then closer to each other. If that
 * isn't enough, it is `closest`: cards are lower, too, and small amounts stand side by side.
 */
export const CloseFields = createContext<'close' | 'closest' | undefined>(undefined);
