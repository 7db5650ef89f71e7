import { createContext } from 'react';

/** True in a form that would otherwise be longer than its screen: its fields stand closer to each other. */
export const CloseFields = createContext(false);
