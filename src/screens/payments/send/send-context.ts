import { createContext, useContext } from 'react';
import { useObserved } from '#/screens/components/observed';
import type { SendSession } from './send-session';

/** Gives the payment to the step on the screen. */
export const SendContext = createContext<SendSession | undefined>(undefined);

/** Returns the payment, and draws the step again after each of its changes. */
export function useSession(): SendSession {
  const session = useContext(SendContext);
  if (!session) throw new Error('A step stands outside of its screen.');
  return useObserved(session);
}
