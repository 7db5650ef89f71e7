/**
 * How much of a token an account is willing to hold, and what may be done with it.
 */
import { Localize } from '#/base/localize';
import { type Explanation, line } from '#/ledger/model/explanation';
import { Amount, UInt32 } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { transaction } from '#/ledger/model/transaction';
import type { OperationActions } from '#/ledger/model/types';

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

  /** As decimal text: it may have more digits than a number holds. */
  get Limit(): string | undefined {
    return this.LimitAmount?.value;
  }

  /** Whether the sender's line has come or gone. A freeze is neither, though a line with flags counts as owned. */
  get LineChange(): OperationActions | undefined {
    if (!this.ChangesLimit) return undefined;
    const { action, value = 0 } = this.OwnerCountChange() ?? {};
    // A used ticket counts no longer, whatever became of the line.
    const lines = (action === 'DEC' ? -value : value) + (this.TicketSequence ? 1 : 0);
    if (lines === 0) return undefined;
    return lines > 0 ? 'INC' : 'DEC';
  }

  get ChangesLimit(): boolean {
    return this.Meta.nodes.some(
      ({ diffType, LedgerEntryType, PreviousFields }) =>
        LedgerEntryType === 'RippleState' &&
        (diffType !== 'ModifiedNode' || 'LowLimit' in PreviousFields || 'HighLimit' in PreviousFields),
    );
  }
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
        : line('events.itEstablishesTrustLineTo', { limit, currency, issuer, address }),
    ];
  },

  end: ({ Issuer }) => ({ address: Issuer }),
};
