/**
 * Counts how often the backend has come back after it was away. With each new number, ask again for what is missing.
 */
import { useEffect, useReducer } from 'react';
import { BackendPresence } from '#/services/backend-presence';

export function useBackendReturns(): number {
  const [returns, count] = useReducer((before: number) => before + 1, 0);
  useEffect(() => {
    BackendPresence.on('back', count);
    return () => void BackendPresence.off('back', count);
  }, []);
  return returns;
}
