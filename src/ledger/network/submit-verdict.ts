/**
 * Interprets a node's first answer about a transaction. The first three letters of a result tell its class.
 */

/**
 * "refused": the transaction certainly has no effect. "accepted": a validated ledger will show the result. "unknown":
 * the transaction may or may not have reached the ledger, and only validated ledgers can tell.
 */
export type Verdict = 'accepted' | 'refused' | 'unknown';

/** All other results are refusals, but a node that keeps the transaction may still submit it later. */
const classes: Record<string, Verdict> = {
  tes: 'accepted',
  // The ledger takes the fee only. In a later ledger, the transaction may still succeed.
  tec: 'accepted',
  // Waits for its turn, for money, or for another transaction.
  ter: 'accepted',
  // The transaction is invalid, and no ledger accepts it.
  tem: 'refused',
};

const SUCCESS = 'tesSUCCESS';
/** The node has the transaction already. */
const KNOWN = 'tefALREADY';

/** The node is busy or has no ledger. It hasn't looked at the transaction yet, but it may do so later. */
const busy = new Set(['amendmentBlocked', 'noClosed', 'noCurrent', 'noNetwork', 'notSynced', 'slowDown', 'tooBusy']);

export const isBusy = (code: string): boolean => busy.has(code);

/**
 * Returns `true` if a transaction that was refused with this code can never succeed: it is malformed, or its number or
 * time is used up. `temDISABLED` is different, because the network may enable the feature later.
 */
export const isUseless = (code = ''): boolean =>
  /^(tem(?!DISABLED)|invalidTransaction$|tef(PAST_SEQ|NO_TICKET|MAX_LEDGER)$)/.test(code);

/**
 * Errors that come before a node looks at the transaction, or because the blob contains none. After any other error,
 * somebody may have the transaction: public servers pass submissions on, and answers get lost.
 */
const early = new Set([
  ...busy,
  'forbidden',
  'invalidParams',
  'invalidTransaction',
  'invalid_API_version',
  'jsonInvalid',
  'missingCommand',
  'noPermission',
  'unknownCmd',
]);

export interface Answer {
  /** A result of the ledger, or an error of the node. */
  code: string;
  isError: boolean;
  /**
   * `true` if the node has applied, queued, kept or broadcast the transaction. This doesn't depend on the code. Old
   * nodes don't report it.
   */
  isTaken?: boolean;
  /** How often the transaction may have been sent. */
  departures: number;
}

export function verdictOn({ code, isError, isTaken, departures }: Answer): Verdict {
  if (code === KNOWN || code === SUCCESS) return 'accepted';
  const isCertain = isError ? early.has(code) : isTaken === false || classes[code.slice(0, 3)] === 'refused';
  // If it was accepted the first time, the node refuses the second one just because of that.
  if (isCertain) return departures > 1 ? 'unknown' : 'refused';
  return (!isError && classes[code.slice(0, 3)]) || 'unknown';
}
