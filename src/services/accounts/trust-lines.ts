/**
 * Reads an account's trust lines and the tokens that it has issued, and converts them to the form in which they are
 * stored.
 */
import { LedgerService } from '#/ledger/network/ledger-service';
import type { LineRecord, ObligationRecord } from '#/ledger/network/trust-line-record';
import { BigNumber } from '#/platform/decimal';
import type { SendOptions } from '#/platform/ledger-client';
import type { Fields } from '#/storage/models/fields';
import type { TrustLine } from '#/storage/models/trust-line';
import { CurrencyRepository } from '#/storage/repositories';

/** A record of issued tokens lacks some members of a trust line. */
type Line = Pick<LineRecord, keyof LineRecord & keyof ObligationRecord> & Partial<LineRecord> & { obligation?: true };

/** Rejects if some of the lines can't be read. `state` is the id of the account's record for the present network. */
export async function getNormalizedAccountLines(address: string, state: string, sending: SendOptions) {
  const { own, issued, count } = await LedgerService.getFilteredAccountLines(address, sending);
  const lines: Line[] = [...own, ...issued];
  return { lines: await Promise.all(lines.map((line) => lineToStore(state, line))), count };
}

/** Leaves out the order and the mark as favourite, which belong to the user. */
async function lineToStore(state: string, line: Line): Promise<Fields<TrustLine>> {
  const { account: issuer, currency: currencyCode, balance, locked_balance = 0 } = line;
  const currency = await CurrencyRepository.upsert({ id: `${issuer}.${currencyCode}`, issuer, currencyCode });
  return {
    // Stored ids end with this brace.
    id: `${state}.${currency.id}}`,
    currency,
    balance: new BigNumber(balance).minus(locked_balance).toFixed(),
    no_ripple: line.no_ripple ?? false,
    no_ripple_peer: line.no_ripple_peer ?? false,
    limit: line.limit,
    limit_peer: line.limit_peer,
    quality_in: line.quality_in ?? 0,
    quality_out: line.quality_out ?? 0,
    authorized: line.authorized ?? false,
    peer_authorized: line.peer_authorized ?? false,
    freeze: line.freeze ?? false,
    obligation: line.obligation ?? false,
  };
}
