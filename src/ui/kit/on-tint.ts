import { createContext } from 'react';

/**
 * `true` on a tinted card and on the background shapes. The usual colour of a light button, "$tint", couldn't be seen
 * there.
 */
export const OnTint = createContext(false);
