/**
 * The WebSocket endpoints of the networks.
 */
import type { Fields } from '#/storage/models/fields';
import { Node } from '#/storage/models/node';
import { BaseRepository } from './base-repository';

class NodeRecords extends BaseRepository<Node> {
  /** Does nothing when the endpoint is known. */
  async add(node: Fields<Node> & { endpoint: string }): Promise<void> {
    if (this.findBy('endpoint', node.endpoint).isEmpty()) await this.create(node);
  }

  getNodes() {
    return this.findAll();
  }

  async update(record: Fields<Node>): Promise<Node> {
    if (!this.hasKey(record)) throw new Error('Update require primary key (id) to be set');
    return this.create(record, true);
  }
}

export const NodeRepository = new NodeRecords(Node);
