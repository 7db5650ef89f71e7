/**
 * What the app stores about a network after a node has sent it. If an answer is incomplete or invalid, the stored
 * values stay.
 */
import { amendmentsEntry } from '#/base/constants';
import { DROPS_PER_UNIT } from '#/base/drops';
import { isRecord, numberOf, recordOf } from '#/base/unknown';
import type { Message } from '#/platform/ledger-client';
import type { Fields } from '#/storage/models/fields';
import type { Network } from '#/storage/models/network';
import { buildDefinitions, definitionsOf } from './definitions';
import type { Reply } from './reply';

/** In drops, as in the stream of ledgers. */
interface StreamReserves {
  base?: number;
  owner?: number;
}

export interface Refresh {
  name: string;
  request(network: Network): Message;
  read(reply: Reply, network: Network): Fields<Network> | undefined;
}

const isText = (value: unknown) => typeof value === 'string';

/** They are stored in this order. */
const definitionsParts: [name: string, isValid: (value: unknown) => boolean, isRequired: boolean][] = [
  ['TYPES', isRecord, true],
  ['TRANSACTION_RESULTS', isRecord, true],
  ['TRANSACTION_TYPES', isRecord, true],
  ['LEDGER_ENTRY_TYPES', isRecord, true],
  ['FIELDS', Array.isArray, true],
  ['hash', isText, true],
  ['TRANSACTION_FLAGS', isRecord, false],
  ['TRANSACTION_FLAGS_INDICES', isRecord, false],
];

export const features: Refresh = {
  name: 'updateNetworkFeatures',
  request: () => ({ command: 'ledger_entry', index: amendmentsEntry }),
  read: readAmendments,
};

/** The requests to each new node, in this order. */
export const refreshes: Refresh[] = [
  features,
  {
    name: 'updateNetworkDefinitions',
    request: ({ definitionsString }) => {
      const { hash } = definitionsOf(definitionsString);
      return { command: 'server_definitions', ...(hash && { hash }) };
    },
    read: readDefinitions,
  },
];

/**
 * Reads the reserves from the node's description of itself. Some networks use other names there; the values from the
 * stream of ledgers are used then.
 */
export function readReserves(
  { validated_ledger }: Message,
  network: Network,
  { base, owner }: StreamReserves,
): Fields<Network> | undefined {
  const ledger = recordOf(validated_ledger);
  const baseReserve = numberOf(ledger.reserve_base_xrp) ?? (base === undefined ? undefined : base / DROPS_PER_UNIT);
  const ownerReserve = numberOf(ledger.reserve_inc_xrp) ?? (owner === undefined ? undefined : owner / DROPS_PER_UNIT);
  if (baseReserve === undefined || ownerReserve === undefined) return;
  if (baseReserve === network.baseReserve && ownerReserve === network.ownerReserve) return;
  return { baseReserve, ownerReserve };
}

function readDefinitions(reply: Reply, { definitionsString }: Network): Fields<Network> | undefined {
  if (reply.hash === definitionsOf(definitionsString).hash) return;
  const parts = definitionsParts.filter(([name, isValid, isRequired]) => isRequired || isValid(reply[name]));
  const wrong = parts.find(([name, isValid]) => !isValid(reply[name]));
  if (wrong) throw new Error(`The node's definitions have no ${wrong[0]}.`);
  const document = Object.fromEntries(parts.map(([name]) => [name, reply[name]]));
  buildDefinitions(document);
  return { definitionsString: JSON.stringify(document) };
}

function readAmendments({ node }: Reply, network: Network): Fields<Network> | undefined {
  const { Amendments: amendments } = recordOf(node);
  if (!Array.isArray(amendments) || !amendments.every(isText)) return;
  if (amendments.join() !== [...network.amendments].join()) return { amendments };
}
