/**
 * Estimates when a ledger closes.
 */
import { FormatDate } from '#/base/localize/dates';
import { FIRST_LEDGER } from '#/ledger/model/sign';
import { LedgerService } from '#/ledger/network/ledger-service';

/** Milliseconds between two ledgers. */
const LEDGER_MS = 4000;

/** The number of ledgers that may close while people enter their passcode. */
export const PASSCODE_LEDGERS = 15;

/**
 * Returns how many ledgers close until the one with this index. Some requests contain that number instead of an index.
 */
export const ledgersUntil = (index: number): number =>
  index < FIRST_LEDGER ? index : index - LedgerService.getLedgerStatus().LastLedger;

/** Returns `undefined` if that ledger has closed already, or if no ledger is known yet. */
export function dateOfLedger(index: number): string | undefined {
  const ledgers = ledgersUntil(index);
  const isKnown = LedgerService.getLedgerStatus().LastLedger > 0;
  return isKnown && ledgers > 0 ? FormatDate(Date.now() + ledgers * LEDGER_MS) : undefined;
}
