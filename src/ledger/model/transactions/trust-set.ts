/**
 * Changes how much of a token an account may hold, and the settings of that trust line.
 */
import { Localize } from '#/base/localize';
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import { type Explanation, line, quantity } from '#/ledger/model/explanation';
import { Amount, type Asset, UInt32, WHOLE } from '#/ledger/model/fields';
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

  /**
   * Set if others can then swap the account's tokens of this name: they take those of one issuer, and leave as many of
   * another one. The ledger lets them as soon as one of the two trust lines is open to payments of others.
   */
  get Swappable(): Asset | undefined {
    const { line, others = [] } = storedLines(this) ?? {};
    const next = { balance: line?.balance, limit: this.Limit };
    const isClosed = becomes(this, tfSetNoRipple, tfClearNoRipple, line?.no_ripple);
    const isSwappable = !isClosed && others.some((other) => canSwap(other, next) || canSwap(next, other));
    return isSwappable ? { currency: this.Currency ?? '' } : undefined;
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

/** Returns the sender's trust line for the token, and the other ones for tokens of the same name, as far as known. */
function storedLines({ Account: address, Issuer, Currency }: TrustSet) {
  const { lines, flags } = (address && AccountRepository.findOne({ address })) || {};
  const alike = lines?.filter(({ currency }) => currency?.currencyCode === Currency);
  const line = alike?.find(({ currency }) => currency?.issuer === Issuer);
  return alike && { line, others: alike.filter((each) => each !== line), ripplesByDefault: flags?.defaultRipple };
}

const canSwap = (given: { balance?: string }, taken: { limit?: string }) =>
  Number(given.balance) > 0 && Number(taken.limit) > 0;

/** Predicts the change from the stored data of the sender, as long as the transaction isn't in a ledger. */
function plannedChange(item: TrustSet): OperationActions | undefined {
  const isWanted = parseDecimal(item.Limit)?.gt(0);
  const stored = storedLines(item);
  if (!stored || isWanted === undefined) return undefined;
  if (!stored.line) return isWanted ? 'INC' : undefined;
  return isWanted || !becomesPlain(stored.line, item, stored.ripplesByDefault) ? undefined : 'DEC';
}

const { tfSetNoRipple, tfClearNoRipple, tfSetFreeze, tfClearFreeze } = transactionFlags.TrustSet;

/** Returns whether the trust line has a setting after the transaction, which may set or clear it. */
const becomes = ({ _tx }: TrustSet, set: number, clear: number, before = false) =>
  (Number(_tx.Flags) & set) !== 0 || (before && (Number(_tx.Flags) & clear) === 0);

/**
 * The ledger deletes a trust line that is empty and has only default settings. Returns `true` if this would be such a
 * line.
 */
function becomesPlain(line: TrustLine, item: TrustSet, ripplesByDefault = false): boolean {
  return (
    Number(line.balance) === 0 &&
    !becomes(item, tfSetFreeze, tfClearFreeze, line.freeze) &&
    becomes(item, tfSetNoRipple, tfClearNoRipple, line.no_ripple) !== ripplesByDefault &&
    [item.QualityIn, item.QualityOut].every((quality) => !quality || quality === WHOLE)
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
