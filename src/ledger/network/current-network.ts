/**
 * The app's present network, and what is known about it without asking a node.
 */
import { EventEmitter } from 'eventemitter3';
import type { NetworkType } from '#/base/enums';
import { DEFAULT_DEFINITIONS, type XrplDefinitionsBase } from '#/ledger/codec/definitions';
import { needsNetworkId } from '#/ledger/codec/network-id';
import type { Network } from '#/storage/models/network';
import { ProfileRepository } from '#/storage/repositories';
import { definitionsOf } from './definitions';

interface ConnectionDetails {
  networkKey: string;
  networkId: number;
  /** The default node. The app may be connected to another one. */
  node: string;
  type: NetworkType;
}

export class CurrentNetwork<Events extends Record<keyof Events, unknown[]>> extends EventEmitter<Events> {
  /** The stored record itself, so it always has the latest values. */
  network?: Network;

  getNetwork(): Network {
    if (!this.network) throw new Error('Network instance is not initiated in the NetworkService class!');
    return this.network;
  }

  /** The number with which the ledger identifies its network. */
  getNetworkId(): number {
    return this.getNetwork().networkId;
  }

  /** The code of the native asset, such as "XRP". */
  getNativeAsset(): string {
    return this.getNetwork().nativeAsset.asset;
  }

  getNativeAssetIcons(): { currency: string; asset: string } {
    const { icon, iconSquare } = this.getNetwork().nativeAsset;
    return { currency: icon, asset: iconSquare };
  }

  getNetworkDefinitions(): XrplDefinitionsBase {
    return definitionsOf(this.network?.definitionsString);
  }

  /**
   * `false` if the built-in definitions are used, because the node has sent none, or none of use. Those are for the XRP
   * Ledger, and lack what other networks have.
   */
  hasOwnDefinitions(): boolean {
    return this.getNetworkDefinitions() !== DEFAULT_DEFINITIONS || !needsNetworkId(this.getNetworkId());
  }

  /** In units of the native asset. */
  getNetworkReserve(): { BaseReserve: number; OwnerReserve: number } {
    const { baseReserve, ownerReserve } = this.getNetwork();
    return { BaseReserve: baseReserve, OwnerReserve: ownerReserve };
  }

  getConnectionDetails(): ConnectionDetails {
    const { key, networkId, defaultNode, type } = this.getNetwork();
    return { networkKey: key, networkId, node: defaultNode?.endpoint ?? '', type };
  }

  /** `true` if the backend offers exchanges on this network. */
  hasSwap(): boolean {
    const networks = ProfileRepository.getProfile()?.swapNetworks?.split(',') ?? [];
    return networks.includes(this.getNetwork().key);
  }
}
