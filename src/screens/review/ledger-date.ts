/**
 * When a ledger closes, about.
 */
import { dayjs } from '#/base/localize/dates';
import { FIRST_LEDGER } from '#/ledger/model/sign';
import { LedgerService } from '#/ledger/network/ledger-service';

/** Between two ledgers. */
const LEDGER_MS = 4000;

/** After which a signature by card expires, and that may close while people give their passcode. */
export const [CARD_LEDGERS, PASSCODE_LEDGERS] = [150, 15];

/** How many close until this one has. Requests may give that number in place of the index. */
export const ledgersUntil = (index: number): number =>
  index < FIRST_LEDGER ? index : index - LedgerService.getLedgerStatus().LastLedger;

/** Nothing for one that has closed, and as long as no ledger is known. */
export function dateOfLedger(index: number): string | undefined {
  const ledgers = ledgersUntil(index);
  const isKnown = LedgerService.getLedgerStatus().LastLedger > 0;
  return isKnown && ledgers > 0 ? dayjs(Date.now() + ledgers * LEDGER_MS).format('lll') : undefined;
}
