import { createContext } from 'react';

/** True on a tinted card and over the background shapes, where a light button's own "$tint" would vanish. */
export const OnTint = createContext(false);
