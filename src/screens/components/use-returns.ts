/**
 * Tells when the backend or a node has come back after it was away. Ask again then for what is missing.
 */
import { useEffect, useReducer } from 'react';
import { listen } from '#/base/listen';
import { NetworkService } from '#/ledger/network/network-service';
import { BackendPresence } from '#/services/backend-presence';

/** Returns a function that removes the listeners. */
export function followReturns(onReturn: () => void): () => void {
  const stops = [listen(BackendPresence, 'back', onReturn), listen(NetworkService, 'connect', onReturn)];
  return () => stops.forEach((stop) => void stop());
}

/** Counts how often `follow` has told something, and draws the component again each time. */
export function useCount(follow: (count: () => void) => () => void): number {
  const [times, count] = useReducer((before: number) => before + 1, 0);
  useEffect(() => follow(count), [follow]);
  return times;
}
