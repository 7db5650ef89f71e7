/**
 * Hooks and listeners for components that show the current network or its connection.
 */
import { useSyncExternalStore } from 'react';
import { listen } from '#/base/listen';
import type { NetworkStateStatus } from '#/ledger/network/network-connection';
import { NetworkService } from '#/ledger/network/network-service';
import type { Network } from '#/storage/models/network';

const followNetwork = (onChange: () => void) => listen(NetworkService, 'networkChange', onChange);
const followStatus = (onChange: () => void) => listen(NetworkService, 'stateChange', onChange);

export const useNetwork = (): Network | undefined => useSyncExternalStore(followNetwork, () => NetworkService.network);

export const useConnectionStatus = (): NetworkStateStatus =>
  useSyncExternalStore(followStatus, () => NetworkService.getConnectionStatus());

/**
 * For screens whose amounts, fees and names belong to the present network. `leave` closes the screen as soon as the app
 * uses another one; a change of the node doesn't count. Returns a function that removes the listener.
 */
export function onNetworkLeft(leave: (left: Network) => void): () => void {
  const left = NetworkService.getNetwork();
  return followNetwork(() => {
    if (!left.id.equals(NetworkService.getNetwork().id)) leave(left);
  });
}
