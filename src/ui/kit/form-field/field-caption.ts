import { createContext } from 'react';

/** What the field in a `FormField` is called, for fields without a name of their own. */
export const FieldCaption = createContext<string | undefined>(undefined);
