/**
 * The WebSocket address of a node.
 */
import { type Collection, type ObjectId, StoredObject } from '#/platform/objects';
import { NodeSchema } from '#/storage/database/schemas/current';
import type { Network } from './network';

export class Node extends StoredObject {
  static readonly schema = NodeSchema.schema;

  declare id: ObjectId;
  declare endpoint: string;
  /**
   * Being read-only, it is skipped by the `Fields` type, so a typed write to a node can't set the
   * networks that own it.
   */
  declare readonly owners: Collection<Network>;
  declare registerAt: Date;
  declare updatedAt: Date;
}
