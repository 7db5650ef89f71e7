/**
 * Hooks for components that show the current network or its connection.
 */
import { useSyncExternalStore } from 'react';
import { NetworkService, type NetworkStateStatus } from '#/ledger/network/network-service';
import type { Network } from '#/storage/models/network';

const follow = (event: 'networkChange' | 'stateChange') => (onChange: () => void) => {
  NetworkService.on(event, onChange);
  return () => void NetworkService.off(event, onChange);
};

const followNetwork = follow('networkChange');
const followStatus = follow('stateChange');

export const useNetwork = (): Network | undefined => useSyncExternalStore(followNetwork, () => NetworkService.network);

export const useConnectionStatus = (): NetworkStateStatus =>
  useSyncExternalStore(followStatus, () => NetworkService.getConnectionStatus());
