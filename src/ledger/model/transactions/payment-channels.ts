/**
 * Transactions for payment channels. A channel reserves an amount for many small payments to one receiver, who can
 * claim them at any time.
 */
import {
  amountWords,
  direction,
  type Explanation,
  factor,
  hasFailed,
  line,
  quantity,
} from '#/ledger/model/explanation';
import { AccountID, Amount, type AmountValue, Blob, Hash256, RippleTime, STArray, UInt32 } from '#/ledger/model/fields';
import type { AffectedNode } from '#/ledger/model/metadata';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { channelLines, PayChannel, PayChannelInfo } from '#/ledger/model/objects/pay-channel';
import { type BaseTransaction, transaction } from '#/ledger/model/transaction';
import { parseDecimal } from '#/platform/decimal';

/** Finds what the transaction has changed in its channel. */
const channelOf = ({ Meta }: Pick<BaseTransaction, 'Meta'>): AffectedNode | undefined =>
  Meta.nodes.find(({ LedgerEntryType }) => LedgerEntryType === 'PayChannel');

/** Returns the channel that the transaction names, or `undefined` if it wasn't loaded and hasn't changed. */
export function payChannelOf(
  item: Pick<BaseTransaction, 'Meta' | 'NamedEntries'> & { Channel?: string },
): PayChannel | undefined {
  const entry = channelOf(item)?.fields ?? item.NamedEntries.get(item.Channel ?? '');
  return entry && new PayChannel({ ...entry });
}

export class PaymentChannelCreate extends transaction('PaymentChannelCreate', {
  Amount,
  Destination: AccountID,
  DestinationTag: UInt32,
  SettleDelay: UInt32,
  PublicKey: Blob,
  CancelAfter: RippleTime,
}) {
  /** `undefined` until the channel exists. */
  get ChannelID(): string | undefined {
    const index = channelOf(this)?.LedgerIndex;
    return typeof index === 'string' ? index : undefined;
  }
}

export const PaymentChannelCreateInfo: Explanation<PaymentChannelCreate> = {
  ...PayChannelInfo,
  label: 'events.createPaymentChannel',
  lines: (item) => channelLines(item, item.ChannelID),
};

export class PaymentChannelClaim extends transaction('PaymentChannelClaim', {
  Channel: Hash256,
  /** The total of all claims, including this one. */
  Balance: Amount,
  /** The signature allows claims up to this total. */
  Amount,
  Signature: Blob,
  PublicKey: Blob,
  CredentialIDs: STArray,
}) {
  get IsChannelClosed(): boolean {
    return channelOf(this)?.diffType === 'DeletedNode';
  }

  /** The amount that this claim pays. */
  get ClaimedAmount(): AmountValue | undefined {
    const changed = channelOf(this);
    const after = parseDecimal((changed?.fields ?? this._tx).Balance);
    const before = parseDecimal((changed?.PreviousFields ?? payChannelOf(this)?._object)?.Balance);
    return after && before && Amount.decode(after.minus(before).toFixed(), this._tx);
  }
}

export const PaymentChannelClaimInfo: Explanation<PaymentChannelClaim> = {
  label: 'events.claimPaymentChannel',
  lines: (item) => [
    line('events.itWillUpdateThePaymentChannel', { channel: item.Channel }),
    hasFailed(item)
      ? undefined
      : line('events.theChannelBalanceClaimedIs', {
          balance: quantity(item.Balance?.value),
          currency: NormalizeCurrencyCode(item.Balance?.currency),
        }),
    item.IsChannelClosed ? line('events.thePaymentChannelWillBeClosed') : undefined,
  ],
  // The amount left the owner's account when the channel was filled.
  factor: ({ ClaimedAmount }) => [factor(ClaimedAmount, 'NO_EFFECT')],
};

export class PaymentChannelFund extends transaction('PaymentChannelFund', {
  Channel: Hash256,
  Amount,
  Expiration: RippleTime,
}) {}

export const PaymentChannelFundInfo: Explanation<PaymentChannelFund> = {
  label: 'events.fundPaymentChannel',
  lines: ({ Channel: channel, Amount }) => [
    line('events.itWillUpdateThePaymentChannel', { channel }),
    line('events.itWillIncreaseTheChannelAmount', amountWords(Amount)),
  ],
  factor(item, viewer) {
    const payee = payChannelOf(item)?.Destination;
    const sides = { payer: item.Account, payee };
    return [factor(item.Amount, 'POTENTIAL_EFFECT', payee ? direction(viewer, sides) : undefined)];
  },
};
