/**
 * Counts how often the backend or a node has come back after it was away. With each new number, ask again for what is
 * missing.
 */
import { useEffect, useReducer } from 'react';
import { NetworkService } from '#/ledger/network/network-service';
import { BackendPresence } from '#/services/backend-presence';

interface Source<Name> {
  on(event: Name, listener: () => void): unknown;
  off(event: Name, listener: () => void): unknown;
}

function useCount<Name>(source: Source<Name>, event: Name): number {
  const [times, count] = useReducer((before: number) => before + 1, 0);
  useEffect(() => {
    source.on(event, count);
    return () => void source.off(event, count);
  }, [source, event]);
  return times;
}

export const useBackendReturns = () => useCount(BackendPresence, 'back');
export const useNodeReturns = () => useCount(NetworkService, 'connect');
