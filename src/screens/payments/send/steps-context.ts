import { createContext, useContext } from 'react';
import { useObserved } from '#/screens/components/observed';
import type { SendSession } from './send-session';

/** What the screen hands to the step that it shows. */
export const SendContext = createContext<SendSession | undefined>(undefined);

/** Draws the step again with every change of the payment. */
export function useSession(): SendSession {
  const session = useContext(SendContext);
  if (!session) throw new Error('A step stands outside of its screen.');
  return useObserved(session);
}
