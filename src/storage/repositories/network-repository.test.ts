/*
 * Checks how the stored networks follow the backend's list, and how networks and nodes are added
 * and updated by their ids. Most lists here are made from the stored networks by `railsOfStored`
 * and then altered, so that a test sees just the differences it made. `apply` computes the changes
 * first and then applies them, the order that the repository needs. Each test starts with new
 * storage that has its initial networks.
 */
import { beforeEach, expect, test } from 'vitest';
import { ObjectId } from '#/platform/objects';
import type { Network } from '#/storage/models/network';
import { openTestStorage } from '#/storage/testing';
import { CoreRepository, NetworkRepository, NodeRepository } from './index';
import type { NetworkRail, NetworkRails } from './network-repository';

beforeEach(openTestStorage);

/**
 * The cast hides that the result is `undefined` for an unknown key. The test of a removed network
 * relies on that, while `endpoints` would throw for such a key.
 */
const network = (key: string) => NetworkRepository.findOne({ key }) as Network;
const endpoints = (key: string) => network(key).nodes.map(({ endpoint }) => endpoint);

/** Returns a list of the backend that equals the stored networks. */
function railsOfStored(): NetworkRails {
  // This is the reverse of what the repository does when it applies a list. The type is reduced to
  // a boolean, so any type but 'Mainnet' comes back as a test network.
  const rails = NetworkRepository.findAll().map((stored): [string, NetworkRail] => [
    stored.key,
    {
      name: stored.name,
      color: stored.color,
      chain_id: stored.networkId,
      is_livenet: stored.type === 'Mainnet',
      native_asset: stored.nativeAsset.asset,
      icons: { icon_asset: stored.nativeAsset.icon, icon_square: stored.nativeAsset.iconSquare },
      endpoints: stored.nodes.map(({ endpoint }) => ({ url: endpoint })),
    },
  ]);
  return Object.fromEntries(rails);
}

async function apply(rails: NetworkRails) {
  // The changes must be computed before they are applied, because afterwards the stored networks
  // equal the list and there would be nothing left to return.
  const changes = NetworkRepository.getNetworkChanges(rails);
  expect(await NetworkRepository.applyNetworkChanges(rails, changes)).toBe(true);
  return changes;
}

test('neither an equal list nor another network id changes anything', () => {
  const rails = railsOfStored();
  expect(NetworkRepository.getNetworkChanges(rails)).toEqual({});
  // `chain_id` isn't among the compared properties, so a list that differs in nothing else counts
  // as equal.
  Object.assign(rails.XAHAU as NetworkRail, { chain_id: 7 });
  expect(NetworkRepository.getNetworkChanges(rails)).toEqual({});
});

test('adds and removes networks, and changes their nodes and properties, as the list says', async () => {
  // TESTNET is left out of the new list and so must be removed. `rest` has to be in it, or those
  // networks would be removed too.
  const { DEVNET, TESTNET, MAINNET, ...rest } = railsOfStored() as Record<string, NetworkRail>;
  // MAINNET starts with exactly three nodes. The new list drops the first, adds one, and names the
  // other two in reverse order, which must not count as a change.
  const [first, kept, last] = endpoints('MAINNET');
  const { definitionsString, id } = network('MAINNET');
  const rails = {
    MAINNET: { ...MAINNET, endpoints: [{ url: last }, { url: 'wss://new' }, { url: kept }] },
    DEVNET: { ...DEVNET, icons: { icon_asset: 'new icon', icon_square: DEVNET?.icons.icon_square } },
    SIDE: { ...DEVNET, name: 'Side', endpoints: [{ url: 'wss://a' }, { url: 'wss://b' }] },
    ...rest,
  } as NetworkRails;
  const nodesBefore = NodeRepository.count();

  expect(await apply(rails)).toEqual({
    MAINNET: [
      { type: 'AddedNode', value: 'wss://new' },
      { type: 'RemovedNode', value: first },
    ],
    DEVNET: [{ type: 'ChangedProperty', value: 'Native Asset Icon' }],
    SIDE: [
      { type: 'AddedNetwork', value: 'Side' },
      { type: 'AddedNode', value: 'wss://a' },
      { type: 'AddedNode', value: 'wss://b' },
    ],
    TESTNET: [{ type: 'RemovedNetwork', value: TESTNET?.name }],
  });
  // Applying a list leaves no difference to it, so a second run would find nothing to do.
  expect(NetworkRepository.getNetworkChanges(rails)).toEqual({});

  // New nodes come first, and kept ones follow in their stored order, although the list has `last`
  // before `kept`.
  expect(endpoints('MAINNET')).toEqual(['wss://new', kept, last]);
  // The former default node was the deleted one, so the first node of the new order takes its
  // place. The definitions aren't in the list and must survive.
  expect(network('MAINNET')).toMatchObject({ definitionsString, id, defaultNode: { endpoint: 'wss://new' } });
  // The network is updated in place, so the selection still leads to the same object.
  expect(CoreRepository.getSelectedNetwork()).toBe(network('MAINNET'));
  // The backend's list only distinguishes live networks from others.
  expect(network('DEVNET').type).toBe('Testnet');
  expect(endpoints('SIDE')).toEqual(['wss://a', 'wss://b']);
  // The list says nothing about reserves, so these are the defaults of a new network.
  expect(network('SIDE')).toMatchObject({ baseReserve: 10, ownerReserve: 2, defaultNode: { endpoint: 'wss://a' } });
  expect(network('TESTNET')).toBeUndefined();
  // MAINNET gains one node and loses one, SIDE brings two, and TESTNET takes its own nodes with
  // it.
  expect(NodeRepository.count()).toBe(nodesBefore + 1 - 1 + 2 - (TESTNET?.endpoints.length ?? 0));
});

test('an invalid list changes nothing', async () => {
  const rails = railsOfStored();
  const { SIDE, ...stored } = { ...rails, SIDE: { ...rails.XAHAU, name: undefined } } as unknown as NetworkRails;
  // MAINNET stands before SIDE, so its nodes are already deleted when the network without a name
  // would be reached. The comparison below shows that this deletion is undone as well. The other
  // networks, absent from this list, must also still be there.
  const broken = { MAINNET: { ...stored.MAINNET, endpoints: [] }, SIDE } as NetworkRails;
  await expect(apply(broken)).rejects.toThrow();
  expect(NetworkRepository.getNetworkChanges(rails)).toEqual({});
});

test('adds and updates networks and nodes by their ids', async () => {
  const { id, ...known } = network('MAINNET').toJSON() as unknown as Network;
  await expect(NetworkRepository.add({ ...known, id })).rejects.toThrow(`Network already exists with id ${id}`);
  await expect(NetworkRepository.update({ name: 'Side' })).rejects.toThrow('Update require primary key id to be set');
  // `definitions` is parsed from `definitionsString`, so storing the text is enough to change it.
  await NetworkRepository.update({ id, amendments: [], definitionsString: '{"TYPES":{}}' });
  expect(network('MAINNET').definitions).toEqual({ TYPES: {} });

  await NodeRepository.add({ id: new ObjectId(), endpoint: 'wss://own' });
  // The ids differ, but nodes are looked up by their address, so the second call returns the first
  // node and stores nothing.
  await NodeRepository.add({ id: new ObjectId(), endpoint: 'wss://own' });
  expect(NodeRepository.findBy('endpoint', 'wss://own')).toHaveLength(1);
  await expect(NodeRepository.update({ endpoint: '' })).rejects.toThrow('Update require primary key (id) to be set');
});
