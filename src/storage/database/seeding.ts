/**
 * Fills a new database with the built-in networks, their nodes and the default settings.
 */
import { NetworkConfig } from '#/base/constants';
import { type Database, ObjectId } from '#/platform/objects';
import { addNodes, networkRecord } from './networks';

/** Creates what is missing. The settings come last, because a database with settings counts as complete. */
export function populateDataStore(database: Database): void {
  database.write(() => {
    populateNetworks(database);
    populateNodes(database);
    populateCore(database);
  });
}

function populateNetworks(database: Database): void {
  for (const network of NetworkConfig.networks) {
    if (!database.matching('Network', { key: network.key }).isEmpty()) continue;
    database.create('Network', { ...networkRecord(network), id: new ObjectId() });
  }
}

function populateNodes(database: Database): void {
  for (const network of database.objects('Network')) {
    if (!network.defaultNode) addNodes(database, network);
  }
}

function populateCore(database: Database): void {
  const [network] = database.matching('Network', { networkId: NetworkConfig.defaultNetworkId });
  database.create('Core', { network });
}
