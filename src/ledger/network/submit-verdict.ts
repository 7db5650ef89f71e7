/**
 * What a node's first answer says about a transaction. The first letters of a result tell its class.
 */

/**
 * "refused": certainly without effect. "accepted" and "unknown" are for the validated ledgers to settle; of an unknown one
 * nobody knows whether it has reached the ledger.
 */
export type Verdict = 'accepted' | 'refused' | 'unknown';

const classes: Record<string, Verdict> = {
  tes: 'accepted',
  // The ledger keeps the fee. Another one may still make it a success.
  tec: 'accepted',
  // Waits for its turn, for money, or for another transaction.
  ter: 'accepted',
  tef: 'refused',
  tel: 'refused',
  tem: 'refused',
};

/** The node has it already. */
const KNOWN = 'tefALREADY';

/**
 * Errors that nodes answer before they look at a transaction, or because there is none in the blob. After any other one,
 * somebody may have it: public servers hand submissions on, and lose answers.
 */
const early = new Set([
  'amendmentBlocked',
  'forbidden',
  'invalidParams',
  'invalidTransaction',
  'invalid_API_version',
  'jsonInvalid',
  'missingCommand',
  'noClosed',
  'noCurrent',
  'noNetwork',
  'noPermission',
  'notSynced',
  'slowDown',
  'tooBusy',
  'unknownCmd',
]);

export interface Answer {
  /** Of the engine; or an error of the node. */
  code: string;
  isError: boolean;
  /** The node was told to forget the transaction unless it succeeds. */
  failHard: boolean;
  /** The node has kept it all the same, and may try it again by itself. */
  isKept: boolean;
  /** How often the blob may have left. */
  departures: number;
}

export function verdictOn({ code, isError, failHard, isKept, departures }: Answer): Verdict {
  if (code === KNOWN) return 'accepted';
  // Too little for the present crowd, for instance. The next ledger may have room.
  if (isKept && code.startsWith('tel')) return 'unknown';
  const verdict = isError ? (early.has(code) ? 'refused' : 'unknown') : (classes[code.slice(0, 3)] ?? 'unknown');
  const isForgotten = failHard && !isError && code !== 'tesSUCCESS';
  if (verdict !== 'refused' && !isForgotten) return verdict;
  // The first time, it may have been taken: that alone makes a node refuse the second one.
  return departures > 1 ? 'unknown' : 'refused';
}
