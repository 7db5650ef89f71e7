/**
 * A payment channel: an amount that is reserved for many small payments to one receiver.
 */
import { amountWords, dateWords, type Explanation, line, transfer } from '#/ledger/model/explanation';
import { AccountID, Amount, Blob, RippleTime, UInt32, UInt64 } from '#/ledger/model/fields';
import { ledgerObject } from './ledger-object';

export class PayChannel extends ledgerObject('PayChannel', {
  Account: AccountID,
  Amount,
  /** The part of `Amount` that was claimed already. */
  Balance: Amount,
  CancelAfter: RippleTime,
  Expiration: RippleTime,
  Destination: AccountID,
  DestinationTag: UInt32,
  SourceTag: UInt32,
  PublicKey: Blob,
  SettleDelay: UInt32,
  DestinationNode: UInt64,
}) {}

type ChannelTerms = Omit<Partial<PayChannel>, 'Type' | 'InstanceType'>;

/** `id` is `undefined` until the channel exists. */
export const channelLines = (item: ChannelTerms, id?: string) => [
  line(id ? 'events.accountCreatedAPaymentChannelTo' : 'events.accountWillCreateAPaymentChannelTo', {
    account: item.Account,
    destination: item.Destination,
  }),
  line('events.theChannelIdIs', { channel: id }),
  line('events.theChannelAmountIs', amountWords(item.Amount)),
  line('events.theASourceTagIs', { tag: item.SourceTag }),
  line('events.theDestinationTagIs', { tag: item.DestinationTag }),
  line('events.theChannelExpiresAt', { expiration: dateWords(item.Expiration) }),
  line('events.theChannelHasASettlementDelay', { delay: item.SettleDelay || undefined }),
  line('events.itCanBeCancelledAfter', { cancelAfter: dateWords(item.CancelAfter) }),
];

/** Also explains the transaction that makes the channel. */
export const PayChannelInfo: Explanation<ChannelTerms> = {
  label: 'events.paymentChannel',
  lines: (item) => channelLines(item, item.Index),
  end: ({ Destination, DestinationTag }) => ({ address: Destination, tag: DestinationTag }),
  // The amount has left the sender's account, but the receiver only has what it claims.
  factor: (item, viewer) =>
    transfer(item, item.Amount, viewer === item.Account ? 'IMMEDIATE_EFFECT' : 'POTENTIAL_EFFECT', viewer),
};
