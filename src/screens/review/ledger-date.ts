/**
 * When a ledger closes, about.
 */
import { dayjs } from '#/base/localize/dates';
import { LedgerService } from '#/ledger/network/ledger-service';

/** Between two ledgers. */
const LEDGER_MS = 4000;

/** Nothing for one that has closed, and as long as no ledger is known. */
export function dateOfLedger(index: number): string | undefined {
  const { LastLedger } = LedgerService.getLedgerStatus();
  return LastLedger && index > LastLedger
    ? dayjs(Date.now() + (index - LastLedger) * LEDGER_MS).format('lll')
    : undefined;
}
