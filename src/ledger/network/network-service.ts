/**
 * The ledger network that the app is on.
 */
import type { Core } from '#/storage/models/core';
import type { Network } from '#/storage/models/network';

class NetworkConnection {
  network?: Network;
  /** By which the maker's own nodes know who connects. */
  userId?: string;

  async initialize(settings: Core): Promise<void> {
    this.network = settings.network;
  }

  getNetwork(): Network {
    if (!this.network) throw new Error('There is no network yet.');
    return this.network;
  }

  setUserId(userId: string): void {
    this.userId = userId;
  }
}

export const NetworkService = new NetworkConnection();
