/**
 * Makes a node behave like one of the two kinds of servers behind most public addresses. A node without a character is
 * friendlier than both: it has every command, full pages and the whole history.
 */
import { CommandError, type ErrorName } from './command-error';
import type { Reply, Request } from './commands/command';
import type { PlannedFailure } from './planned-failures';
import type { Session } from './session';

export interface Character {
  /** The ledger that is used if a request doesn't name one. */
  usualLedger: 'current' | 'validated';
  /** The errors of commands that it doesn't have, or doesn't offer to everybody. */
  refused: Record<string, ErrorName>;
  /** By command: the failure of every third request. */
  thirds: Record<string, PlannedFailure>;
  /** The number of ledgers whose transactions it still knows. */
  ledgersKept?: number;
  /** The size of a page. After each page except the last one comes an empty page. */
  pageSize?: number;
  /** Tells where a marker is valid: on all nodes of this kind, or only on the connection that got it. */
  markersOf(session: Session): string;
  /** Members beside "result" in each answer. */
  envelope?: object;
  /** Errors have a name only. */
  isTerse?: boolean;
  /** By command: changes its result. */
  rewrites: Record<string, (result: Reply) => Reply>;
}

const isCharacter = (name: unknown): name is CharacterName => Object.hasOwn(characters, String(name));

export type CharacterName = keyof typeof characters;

export function characterOf(name: unknown): Character {
  if (!isCharacter(name)) throw new Error(`There is no character ${name}. Use one of: ${Object.keys(characters)}.`);
  return characters[name];
}

const characters = {
  /** A full node. It is part of the network and knows the ledger in progress. */
  full: {
    usualLedger: 'current',
    refused: { gateway_balances: 'noPermission' },
    thirds: { submit: { engineResult: 'telINSUF_FEE_P', isDone: true, fate: { broadcast: true, kept: false } } },
    ledgersKept: 200,
    pageSize: 10,
    markersOf: () => 'full',
    isTerse: true,
    rewrites: {
      // Within a page, nodes don't promise any order.
      account_tx: ({ transactions, ...result }) => ({ ...result, transactions: listOf(transactions).toReversed() }),
      // This kind tells the number of its network in the ledger stream only.
      server_info: ({ info }) => ({ info: { ...Object(info), network_id: undefined } }),
    },
  },
  /** An API server. It has validated ledgers only, and passes some requests on to a full node. */
  api: {
    usualLedger: 'validated',
    refused: { path_find: 'unknownCmd', server_definitions: 'unknownCmd' },
    thirds: { fee: { error: 'failedToForward' }, submit: { error: 'failedToForward', isDone: true } },
    markersOf: ({ number }) => `connection ${number}`,
    envelope: { warnings: [{ id: 2001, message: 'This server only serves validated data.' }] },
    rewrites: {
      account_info: ({ account_flags, ...result }) => result,
      server_info: ({ info }) => {
        const { complete_ledgers, load_factor, network_id, validated_ledger, validation_quorum } = Object(info);
        const told = { complete_ledgers, load_factor, validated_ledger, validation_quorum };
        return { info: { ...told, network_id: String(network_id) } };
      },
      subscribe: ({ network_id, ...result }) => result,
    },
  },
} satisfies Record<string, Character>;

const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** Commands that read one ledger. */
const ledgerReads = new Set<unknown>([
  ...['account_info', 'account_lines', 'account_nfts', 'account_objects', 'amm_info', 'book_offers'],
  ...['gateway_balances', 'ledger_data', 'ledger_entry'],
]);

/** Commands whose answers have pages, and the name of the list. */
const lists: Record<string, string | undefined> = {
  account_lines: 'lines',
  account_nfts: 'account_nfts',
  account_objects: 'account_objects',
  account_tx: 'transactions',
  ledger_data: 'state',
};

/** The content of a marker from such a server. */
interface Sealed {
  place: unknown;
  by: string;
  isPause: boolean;
}

/** Runs a request and changes the answer to what a node of this character would say. */
export function answerAs(character: Character, session: Session, request: Request, run: (request: Request) => Reply) {
  const command = String(request.command);
  const refusal = character.refused[command];
  if (refusal) throw new CommandError(refusal);

  const by = character.markersOf(session);
  const { marker, ...rest } = request;
  const opened = marker === undefined ? undefined : open(marker, by);
  const isAnyLedger = request.ledger_index === undefined && request.ledger_hash === undefined;
  const result = run({
    ...rest,
    ...(ledgerReads.has(command) && isAnyLedger && { ledger_index: character.usualLedger }),
    ...(character.pageSize !== undefined && { limit: character.pageSize }),
    ...(opened && { marker: opened.place }),
  });

  const list = lists[command];
  const seal = (place: unknown, isPause: boolean) => JSON.stringify({ place, by, isPause } satisfies Sealed);
  if (list && opened?.isPause) Object.assign(result, { [list]: [], marker: seal(opened.place, false) });
  else if (result.marker !== undefined) result.marker = seal(result.marker, character.pageSize !== undefined);
  return character.rewrites[command]?.(result) ?? result;
}

function open(marker: unknown, by: string): Sealed {
  try {
    const sealed: Sealed = JSON.parse(String(marker));
    if (sealed.by === by) return sealed;
  } catch {
    // The marker isn't from this server.
  }
  throw new CommandError('invalidParams', { error_message: "Invalid field 'marker'." });
}
