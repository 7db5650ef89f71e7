/**
 * Changes how much of a token an account may hold, and the settings of that trust line.
 */
import { Localize } from '#/base/localize';
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import { type Explanation, line, quantity } from '#/ledger/model/explanation';
import { Amount, UInt32, WHOLE } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { transaction } from '#/ledger/model/transaction';
import type { OperationActions } from '#/ledger/model/types';
import { parseDecimal } from '#/platform/decimal';
import type { TrustLine } from '#/storage/models/trust-line';
import { AccountRepository } from '#/storage/repositories';

export class TrustSet extends transaction('TrustSet', {
  LimitAmount: Amount,
  QualityIn: UInt32,
  QualityOut: UInt32,
}) {
  get Currency(): string | undefined {
    return this.LimitAmount?.currency;
  }

  get Issuer(): string | undefined {
    return this.LimitAmount?.issuer;
  }

  /** A decimal text, because a number may have too few digits. */
  get Limit(): string | undefined {
    return this.LimitAmount?.value;
  }

  /**
   * Tells whether the sender's trust line is new or removed. A freeze is neither, although it may change the number of
   * owned objects.
   */
  get LineChange(): OperationActions | undefined {
    if (this.Meta.nodes.length === 0) return plannedChange(this);
    if (!this.ChangesLimit) return undefined;
    const { action, value = 0 } = this.OwnerCountChange() ?? {};
    // A used ticket reduces the number of owned objects by one.
    const lines = (action === 'DEC' ? -value : value) + (this.TicketSequence ? 1 : 0);
    if (lines === 0) return undefined;
    return lines > 0 ? 'INC' : 'DEC';
  }

  get ChangesLimit(): boolean {
    return this.Meta.nodes.some(
      ({ diffType, LedgerEntryType, PreviousFields }) =>
        LedgerEntryType === 'RippleState' &&
        // If an issuer authorises a holder in advance, the new line has no limit.
        (diffType === 'CreatedNode'
          ? Number(this.Limit) !== 0
          : diffType === 'DeletedNode' || 'LowLimit' in PreviousFields || 'HighLimit' in PreviousFields),
    );
  }
}

/** Predicts the change from the stored data of the sender, as long as the transaction isn't in a ledger. */
function plannedChange(item: TrustSet): OperationActions | undefined {
  const isWanted = parseDecimal(item.Limit)?.gt(0);
  if (!item.Account || isWanted === undefined) return undefined;
  const { lines, flags } = AccountRepository.findOne({ address: item.Account }) ?? {};
  if (!lines) return undefined;
  const line = lines.find(
    ({ currency }) => currency?.issuer === item.Issuer && currency?.currencyCode === item.Currency,
  );
  if (!line) return isWanted ? 'INC' : undefined;
  return isWanted || !becomesPlain(line, item, flags?.defaultRipple === true) ? undefined : 'DEC';
}

const { tfSetNoRipple, tfClearNoRipple, tfSetFreeze, tfClearFreeze } = transactionFlags.TrustSet;

/**
 * The ledger deletes a trust line that is empty and has only default settings. Returns `true` if this would be such a
 * line.
 */
function becomesPlain(line: TrustLine, { _tx, QualityIn, QualityOut }: TrustSet, ripplesByDefault: boolean): boolean {
  const after = (set: number, clear: number, before: boolean) =>
    (Number(_tx.Flags) & set) !== 0 || (before && (Number(_tx.Flags) & clear) === 0);
  return (
    Number(line.balance) === 0 &&
    !after(tfSetFreeze, tfClearFreeze, line.freeze) &&
    after(tfSetNoRipple, tfClearNoRipple, line.no_ripple) !== ripplesByDefault &&
    [QualityIn, QualityOut].every((quality) => !quality || quality === WHOLE)
  );
}

export const TrustSetInfo: Explanation<TrustSet> = {
  label(item, viewer) {
    if (viewer === item.Issuer && item.ChangesLimit) {
      return Localize.t(Number(item.Limit) === 0 ? 'events.incomingTrustLineRemoved' : 'events.incomingTrustLineAdded');
    }
    const change = viewer === item.Account ? item.LineChange : undefined;
    if (!change) return Localize.t('events.updatedATrustLine');
    return Localize.t(change === 'INC' ? 'events.addedATrustLine' : 'events.removedATrustLine');
  },

  lines({ Account: address, Issuer: issuer, Limit: limit, Currency, LineChange }) {
    const currency = NormalizeCurrencyCode(Currency);
    return [
      LineChange === 'DEC'
        ? line('events.itRemovedTrustLineCurrencyTo', { currency, issuer })
        : line('events.itEstablishesTrustLineTo', { limit: quantity(limit), currency, issuer, address }),
    ];
  },

  end: ({ Issuer }) => ({ address: Issuer }),
};
