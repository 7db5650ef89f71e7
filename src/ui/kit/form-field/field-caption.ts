import { createContext } from 'react';

/** The caption of the `FormField` around a field. It is the name of all fields that have no other name. */
export const FieldCaption = createContext<string | undefined>(undefined);
