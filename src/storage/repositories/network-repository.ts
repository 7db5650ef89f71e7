/**
 * The ledger networks and their nodes. They are updated from a list of the backend.
 */
import { NetworkRailsChangesType, NetworkType } from '#/base/enums';
import { type Collection, ObjectId } from '#/platform/objects';
import type { Fields } from '#/storage/models/fields';
import { Network } from '#/storage/models/network';
import { Node } from '#/storage/models/node';
import { BaseRepository, type Conditions } from './base-repository';

/** A network in the backend's list. */
export interface NetworkRail {
  name: string;
  color: string;
  /** The number with which the ledger identifies the network. */
  chain_id: number;
  is_livenet: boolean;
  native_asset: string;
  icons: { icon_asset: string; icon_square: string };
  endpoints: { url: string }[];
}

/** The backend's list, by network key. */
export type NetworkRails = Record<string, NetworkRail>;

/**
 * The meaning of `value` depends on `type`: the network's name if a network is added or removed,
 * the address for a node, and the label from `COMPARED` for a property.
 */
export interface NetworkChange {
  type: NetworkRailsChangesType;
  value: string;
}

/** By network key. Networks without a change aren't included. */
export type NetworkChanges = Record<string, NetworkChange[]>;

const { AddedNetwork, RemovedNetwork, AddedNode, RemovedNode, ChangedProperty } = NetworkRailsChangesType;

/**
 * Each row has the label to report and two functions that read the same property from the stored
 * network and from the list. `chain_id` and `is_livenet` have no row: a difference in them alone
 * isn't reported, but they are written whenever the network is applied for another reason.
 */
const COMPARED: [label: string, stored: (network: Network) => unknown, listed: (rail: NetworkRail) => unknown][] = [
  ['Name', ({ name }) => name, ({ name }) => name],
  ['Color', ({ color }) => color, ({ color }) => color],
  ['Native Asset', ({ nativeAsset }) => nativeAsset.asset, (rail) => rail.native_asset],
  ['Native Asset Icon', ({ nativeAsset }) => nativeAsset.icon, ({ icons }) => icons?.icon_asset],
  ['Native Asset Icon Square', ({ nativeAsset }) => nativeAsset.iconSquare, ({ icons }) => icons?.icon_square],
];

const endpointsOf = (rail: NetworkRail) => rail.endpoints.map(({ url }) => url);

/**
 * An update from the backend takes two steps: `getNetworkChanges` reads and reports, and
 * `applyNetworkChanges` writes with the same list and that report.
 */
class NetworkRecords extends BaseRepository<Network> {
  async add(network: Fields<Network>): Promise<Network> {
    if (this.database.objectForPrimaryKey(Network, network.id)) {
      throw new Error(`Network already exists with id ${network.id}`);
    }
    return this.create(network);
  }

  getNetworks(conditions?: Conditions<Network>): Collection<Network> {
    return conditions ? this.query(conditions) : this.findAll();
  }

  async update(record: Fields<Network>): Promise<Network> {
    if (!this.hasKey(record)) throw new Error('Update require primary key id to be set');
    return this.create(record, true);
  }

  /** Compares the stored networks with the backend's list. */
  getNetworkChanges(rails: NetworkRails): NetworkChanges {
    const listed = Object.entries(rails).map(([key, rail]) => [key, this.changesOf(key, rail)] as const);
    const removed = this.findAll()
      .filter(({ key }) => !Object.hasOwn(rails, key))
      .map(({ key, name }) => [key, [{ type: RemovedNetwork, value: name }]] as const);
    // A network equal to its entry has an empty array up to here. Without this filter it would be
    // included, and `applyNetworkChanges` would write it again.
    return Object.fromEntries([...listed, ...removed].filter(([, changes]) => changes.length > 0));
  }

  /**
   * Nodes are compared by address and without regard to order. With A and B stored and B and C
   * listed, the result is C added and A removed. A network that isn't stored yet reports its name
   * first and then each address as an added node, with no property changes.
   */
  private changesOf(key: string, rail: NetworkRail): NetworkChange[] {
    const endpoints = endpointsOf(rail);
    const [network] = this.findBy('key', key);
    if (!network) {
      return [{ type: AddedNetwork, value: rail.name }, ...endpoints.map((value) => ({ type: AddedNode, value }))];
    }
    const stored = network.nodes.map(({ endpoint }) => endpoint);
    return [
      ...endpoints.filter((value) => !stored.includes(value)).map((value) => ({ type: AddedNode, value })),
      ...stored.filter((value) => !endpoints.includes(value)).map((value) => ({ type: RemovedNode, value })),
      ...COMPARED.filter(([, ours, theirs]) => ours(network) !== theirs(rail)).map(([value]) => ({
        type: ChangedProperty,
        value,
      })),
    ];
  }

  /** Uses a single transaction, so that a network always has nodes. */
  async applyNetworkChanges(rails: NetworkRails, changes: NetworkChanges): Promise<true> {
    await this.store(() => {
      // `changes` decides which networks are written, and `rails` what is written. `Object.hasOwn`
      // ignores inherited members, so a key such as 'constructor' isn't found by accident.
      for (const [key, rail] of Object.entries(rails)) if (Object.hasOwn(changes, key)) this.applyRail(key, rail);
      for (const network of this.findAll()) {
        // Removal goes by `rails` alone, whatever `changes` says. A list with a part of the
        // networks would delete the rest.
        if (Object.hasOwn(rails, network.key)) continue;
        // The nodes are reached through their network, so they have to go first.
        this.database.delete(network.nodes);
        this.database.delete(network);
      }
    });
    return true;
  }

  /**
   * Must run inside the transaction of `applyNetworkChanges`. It writes the network's own
   * properties first, because the object returned from that gives the current nodes, and links the
   * new set of nodes in a second write.
   */
  private applyRail(key: string, rail: NetworkRail): void {
    // A known network keeps its id, so this updates it, and members that aren't named here, such
    // as `definitionsString`, keep their values. A new network gets a new id.
    const network = this.database.create(
      Network,
      {
        id: this.findBy('key', key)[0]?.id ?? new ObjectId(),
        key,
        name: rail.name,
        networkId: rail.chain_id,
        type: rail.is_livenet ? NetworkType.Main : NetworkType.Test,
        nativeAsset: { asset: rail.native_asset, icon: rail.icons.icon_asset, iconSquare: rail.icons.icon_square },
        color: rail.color,
        updatedAt: new Date(),
      },
      'update',
    );
    const endpoints = endpointsOf(rail);
    // Read before anything is added or deleted. For a new network this is empty, so each listed
    // address becomes a node.
    const known = network.nodes.map(({ endpoint }) => endpoint);
    const added = endpoints
      .filter((endpoint) => !known.includes(endpoint))
      .map((endpoint) => this.database.create(Node, { id: new ObjectId(), endpoint }));
    // Deleting a node also takes it out of `network.nodes`, so the next line must come after this
    // one to get just the kept nodes.
    this.database.delete(network.nodes.filter(({ endpoint }) => !endpoints.includes(endpoint)));
    // Added nodes come first, then the kept ones in stored order. With A, B and C stored and C, N
    // and B listed, the result is N, B, C. If A was the default node, N replaces it; if B was, it
    // stays.
    const nodes = [...added, ...network.nodes];
    // If the default node was deleted, the link to it is empty now.
    this.database.create(Network, { id: network.id, nodes, defaultNode: network.defaultNode ?? nodes[0] }, 'update');
  }
}

export const NetworkRepository = new NetworkRecords(Network);
