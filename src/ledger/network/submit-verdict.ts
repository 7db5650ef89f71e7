/**
 * What a node's first answer says about a transaction. The first letters of a result tell its class.
 */

/**
 * "refused": certainly without effect. "accepted" and "unknown" are for the validated ledgers to settle; of an unknown one
 * nobody knows whether it has reached the ledger.
 */
export type Verdict = 'accepted' | 'refused' | 'unknown';

/** Whoever has taken a transaction with another result may yet bring it into the ledger. */
const classes: Record<string, Verdict> = {
  tes: 'accepted',
  // The ledger keeps the fee. Another one may still make it a success.
  tec: 'accepted',
  // Waits for its turn, for money, or for another transaction.
  ter: 'accepted',
  // Malformed: no ledger takes it.
  tem: 'refused',
};

const SUCCESS = 'tesSUCCESS';
/** The node has it already. */
const KNOWN = 'tefALREADY';

/** The node has no time, or no ledger. It has never looked at the transaction, and may do so a moment later. */
const busy = new Set(['amendmentBlocked', 'noClosed', 'noCurrent', 'noNetwork', 'notSynced', 'slowDown', 'tooBusy']);

export const isBusy = (code: string): boolean => busy.has(code);

/**
 * Errors that nodes answer before they look at a transaction, or because there is none in the blob. After any other one,
 * somebody may have it: public servers hand submissions on, and lose answers.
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
  /** Of the engine; or an error of the node. */
  code: string;
  isError: boolean;
  /**
   * Whether the node has applied, queued, kept or passed on the transaction: `accepted`, which doesn't depend on the code.
   * Old nodes don't tell.
   */
  isTaken?: boolean;
  /** How often the blob may have left. */
  departures: number;
}

export function verdictOn({ code, isError, isTaken, departures }: Answer): Verdict {
  if (code === KNOWN || code === SUCCESS) return 'accepted';
  const isCertain = isError ? early.has(code) : isTaken === false || classes[code.slice(0, 3)] === 'refused';
  // The first time, it may have been taken: that alone makes a node refuse the second one.
  if (isCertain) return departures > 1 ? 'unknown' : 'refused';
  return (!isError && classes[code.slice(0, 3)]) || 'unknown';
}
