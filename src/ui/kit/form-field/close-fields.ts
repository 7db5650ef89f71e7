import { createContext } from 'react';

/** `true` in a form that would otherwise be longer than its screen. Its fields are then closer to each other. */
export const CloseFields = createContext(false);
