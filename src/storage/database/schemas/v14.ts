/**
 * There are several networks. Each has its own nodes, and each account has a separate record for each network. Amounts
 * of tokens become decimal texts.
 */
import { NetworkConfig } from '#/base/constants';
import type { Database, List, PlainObject } from '#/platform/objects';
import { addNodes, networkRecord } from '#/storage/database/networks';
import { bool, double, int, link, linksFrom, list, now, optionalString, string } from './fields';
import { v13 } from './v13';
import { type Migration, reshape, version } from './version';

/**
 * Runs first, since the other steps look up or link these records.
 */
const createNetworks: Migration = (_oldDb, newDb) => {
  for (const network of NetworkConfig.networks) {
    // The ledger's number is the primary key in this version, so `networkId` is stored under the
    // name `id`. `v15` separates the two again.
    const { networkId: id, ...record } = networkRecord(network);
    newDb.create('Network', { ...record, id });
  }
};

/**
 * `addNodes` throws if a network has no configuration. The records come from `createNetworks`,
 * which reads the same configuration, so each key is found.
 */
const createNodes: Migration = (_oldDb, newDb) => {
  for (const network of newDb.objects('Network')) addNodes(newDb, network);
};

const selectMainNetwork: Migration = (oldDb, newDb) => {
  const [core] = newDb.objects('Core');
  // Without a Core record there are no settings to convert, and the later steps then find no
  // selected network.
  if (!core) return;
  core.developerMode = false;
  // The field has a new name and the old one is gone from the new schema, so the choice is read
  // from the old database.
  core.showReservePanel = oldDb.objects('Core')[0]?.showFiatPanel;
  core.network = newDb.objectForPrimaryKey('Network', NetworkConfig.defaultNetworkId);
  // `default` exists only in the old accounts. If none has it, `account` stays empty.
  for (const { address } of oldDb.matching('Account', { default: true })) {
    core.account = newDb.objectForPrimaryKey('Account', address);
  }
};

/**
 * Returns `undefined` if the first run was never finished. The accounts then get their records with the first refresh.
 */
function selectedNetwork(database: Database): PlainObject | undefined {
  // The link is set by `selectMainNetwork`, so that step has to come before the callers of this
  // function.
  return database.objects('Core')[0]?.network as PlainObject | undefined;
}

/**
 * Old accounts knew a single network, so their state goes to the selected one. The other networks
 * get no details here.
 */
const moveAccountStates: Migration = (oldDb, newDb) => {
  const network = selectedNetwork(newDb);
  if (!network) return;
  for (const { address, balance, ownerCount, sequence, regularKey } of oldDb.objects('Account')) {
    // Address `rABC` on network 0 gives `rABC.0`. `moveTrustLines` builds the same text to find
    // the record, so both must keep this form.
    const id = `${address}.${network.id}`;
    const state = { id, network, balance, ownerCount, sequence, regularKey, flagsString: '{}' };
    // With `'update'` the account that has this address is changed and keeps its label and keys.
    // The nested state becomes its AccountDetails record.
    newDb.create('Account', { address, details: [state] }, 'update');
  }
};

const moveTrustLines: Migration = (oldDb, newDb) => {
  const network = selectedNetwork(newDb);
  if (!network) return;
  for (const line of newDb.objects('TrustLine')) {
    const old = oldDb.objectForPrimaryKey('TrustLine', line.id);
    const [holder] = old ? oldDb.linkingObjects(old, 'Account', 'lines') : [];
    if (!old || !holder) {
      newDb.delete(line);
      continue;
    }
    // The type changes from number to text, so the values come from the old record: 12.5 becomes
    // `'12.5'`.
    line.balance = String(old.balance);
    line.limit = String(old.limit);
    line.limit_peer = String(old.limit_peer);
    const details = newDb.objectForPrimaryKey('AccountDetails', `${holder.address}.${network.id}`);
    // If the details don't exist, the line joins no list.
    (details?.lines as List<PlainObject> | undefined)?.push(line);
  }
};

/**
 * The reserves move here from Core, but start with the configured values, as the migration doesn't
 * copy the stored ones.
 */
const NetworkSchema = {
  schema: {
    name: 'Network',
    primaryKey: 'id',
    properties: {
      id: 'int',
      key: 'string',
      name: 'string',
      color: 'string',
      type: 'string',
      nativeAsset: { type: 'dictionary', objectType: 'string' },
      baseReserve: double(NetworkConfig.baseReserve),
      ownerReserve: double(NetworkConfig.ownerReserve),
      defaultNode: link('Node'),
      nodes: list('Node'),
      definitionsString: optionalString,
      amendments: list('string'),
      registerAt: now,
      updatedAt: now,
    },
  },
  migration: createNetworks,
} as const;

/**
 * `owners` leads back to the network that has the node in its `nodes` list.
 */
const NodeSchema = {
  schema: {
    name: 'Node',
    primaryKey: 'id',
    properties: {
      id: 'objectId',
      endpoint: 'string',
      owners: linksFrom('Network', 'nodes'),
      registerAt: now,
      updatedAt: now,
    },
  },
  migration: createNodes,
} as const;

/**
 * Has no migration of its own, because `moveAccountStates` creates the records. Fields such as
 * `domain` are new and stay empty there.
 */
const AccountDetailsSchema = {
  schema: {
    name: 'AccountDetails',
    primaryKey: 'id',
    properties: {
      id: 'string',
      network: link('Network'),
      balance: double(0),
      ownerCount: int(0),
      sequence: int(0),
      regularKey: optionalString,
      domain: optionalString,
      emailHash: optionalString,
      messageKey: optionalString,
      flagsString: optionalString,
      lines: list('TrustLine'),
      owners: linksFrom('Account', 'details'),
      registerAt: now,
      updatedAt: now,
    },
  },
} as const;

/**
 * `network` and `account` are links, so they are empty until something is selected.
 */
const CoreSchema = {
  schema: reshape(v13.schemas.CoreSchema.schema, {
    without: ['defaultNode', 'defaultExplorer', 'baseReserve', 'ownerReserve', 'showFiatPanel'],
    after: {
      currency: { network: link('Network'), account: link('Account') },
      discreetMode: { showReservePanel: bool(true) },
    },
  }),
  migration: selectMainNetwork,
};

/**
 * The removed fields differ between networks, except `default`, which Core now expresses. The new
 * label applies to new accounts only.
 */
const AccountSchema = {
  schema: reshape(v13.schemas.AccountSchema.schema, {
    without: ['balance', 'ownerCount', 'sequence', 'regularKey', 'flags', 'default', 'lines'],
    instead: { label: string('My account') },
    after: { hidden: { details: list('AccountDetails') } },
  }),
  migration: moveAccountStates,
};

/**
 * `owners` must point to AccountDetails, since that is where `lines` is now.
 */
const TrustLineSchema = {
  schema: reshape(v13.schemas.TrustLineSchema.schema, {
    without: ['transfer_rate'],
    instead: {
      balance: string('0'),
      limit: string('0'),
      limit_peer: string('0'),
      owners: linksFrom('AccountDetails', 'lines'),
    },
    after: { owners: { registerAt: now, updatedAt: now } },
  }),
  migration: moveTrustLines,
};

/**
 * Takes the custom nodes out, so that later versions, which spread these schemas, don't get them
 * back.
 */
const { CustomNodeSchema: _, ...remaining } = v13.schemas;

/**
 * The steps build on each other in this order: nodes need networks, Core links a network, accounts
 * read it from Core, and trust lines look for the details made with the accounts.
 */
export const v14 = version(
  14,
  { ...remaining, NetworkSchema, NodeSchema, AccountDetailsSchema, CoreSchema, AccountSchema, TrustLineSchema },
  ['NetworkSchema', 'NodeSchema', 'CoreSchema', 'AccountSchema', 'TrustLineSchema'],
);
