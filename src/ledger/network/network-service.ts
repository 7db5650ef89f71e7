/**
 * The ledger network that the app is on.
 */

import { NormalizeCurrencyCode, readNativeAssetFrom } from '#/ledger/model/monetary';
import type { Core } from '#/storage/models/core';
import type { Network } from '#/storage/models/network';
import { showCurrencyCodesWith } from '#/storage/models/trust-line';

class NetworkConnection {
  network?: Network;
  /** By which the maker's own nodes know who connects. */
  userId?: string;

  async initialize(settings: Core): Promise<void> {
    this.network = settings.network;
    readNativeAssetFrom(() => this.getNetwork().nativeAsset.asset);
    showCurrencyCodesWith(NormalizeCurrencyCode);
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
