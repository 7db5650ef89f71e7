/**
 * Makes the records of the built-in networks.
 */
import { NetworkConfig } from '#/base/constants';
import { type Database, ObjectId, type PlainObject } from '#/platform/objects';

type ConfiguredNetwork = (typeof NetworkConfig.networks)[number];

/** Returns the values of a network in the configuration. The reserves start with the schema's defaults. */
export function networkRecord({ key, networkId, name, color, type, nativeAsset }: ConfiguredNetwork) {
  return { key, networkId, name, color, type, nativeAsset, definitionsString: '' };
}

/** Adds the nodes in the configuration to a stored network. The first one becomes the default. */
export function addNodes(database: Database, network: PlainObject): void {
  const configured = NetworkConfig.networks.find(({ key }) => key === network.key);
  if (!configured) throw new Error(`Unable to find network config for network ${network.key}`);
  const nodes = configured.nodes.map((endpoint) => database.create('Node', { id: new ObjectId(), endpoint }));
  network.nodes = nodes;
  network.defaultNode = nodes[0];
}
