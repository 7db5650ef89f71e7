/**
 * Counts how often the backend or a node has come back after it was away. With each new number, ask again for what is
 * missing.
 */
import { useEffect, useReducer } from 'react';
import { listen } from '#/base/listen';
import { NetworkService } from '#/ledger/network/network-service';
import { BackendPresence } from '#/services/backend-presence';

/** Draws the component again each time. */
export function useCount(follow: (count: () => void) => () => void): number {
  const [times, count] = useReducer((before: number) => before + 1, 0);
  useEffect(() => follow(count), [follow]);
  return times;
}

const followBackend = (count: () => void) => listen(BackendPresence, 'back', count);
const followNode = (count: () => void) => listen(NetworkService, 'connect', count);

export const useBackendReturns = () => useCount(followBackend);
export const useNodeReturns = () => useCount(followNode);
