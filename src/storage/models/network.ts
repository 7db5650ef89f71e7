/**
 * A ledger network that the app can use.
 */
import { Amendments } from '#/base/constants';
import type { NetworkType } from '#/base/enums';
import { type List, type ObjectId, StoredObject } from '#/platform/objects';
import { NetworkSchema } from '#/storage/database/schemas/current';
import type { Node } from './node';

interface NativeAsset {
  /** The code, such as "XRP". */
  asset: string;
  icon: string;
  iconSquare: string;
}

export class Network extends StoredObject {
  static readonly schema = NetworkSchema.schema;

  declare id: ObjectId;
  /** The name in the configuration and at the backend, such as "MAINNET". */
  declare key: string;
  /** The number with which the ledger identifies the network. */
  declare networkId: number;
  declare name: string;
  declare color: string;
  declare type: NetworkType;
  declare nativeAsset: NativeAsset;
  /** Reserves are in units of the native asset. */
  declare baseReserve: number;
  declare ownerReserve: number;
  declare defaultNode?: Node;
  declare nodes: List<Node>;
  declare definitionsString?: string;
  /** The ids of enabled amendments. */
  declare amendments: List<string>;
  declare registerAt: Date;
  declare updatedAt: Date;

  isFeatureEnabled(name: string): boolean {
    const id = Amendments[name];
    return id !== undefined && this.amendments.includes(id);
  }

  /** The definitions that a node of this network has sent. */
  get definitions(): Record<string, unknown> | undefined {
    return this.definitionsString ? JSON.parse(this.definitionsString) : undefined;
  }

  set definitions(document: Record<string, unknown>) {
    this.definitionsString = JSON.stringify(document);
  }
}
