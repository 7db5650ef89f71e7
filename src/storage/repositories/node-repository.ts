/**
 * The WebSocket addresses of the networks' nodes.
 */
import type { Fields } from '#/storage/models/fields';
import { Node } from '#/storage/models/node';
import { BaseRepository } from './base-repository';

class NodeRecords extends BaseRepository<Node> {
  /** If there is a node with this address already, it is returned. */
  async add(node: Fields<Node> & { endpoint: string }): Promise<Node> {
    return this.findBy('endpoint', node.endpoint)[0] ?? this.create(node);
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
