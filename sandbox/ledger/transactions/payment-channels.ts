/*
 * Sets native drops aside in a channel, out of which the receiver is paid by claims. `Amount` is
 * the total put in and `Balance` the total paid out, so their difference is what the channel still
 * holds, and `Balance` must not exceed `Amount`. Creating and funding put drops in through `fill`,
 * claims raise `Balance`, and `close` returns the difference. Funding and claiming first test
 * `isOver`, and on a channel past its time they close it and do nothing else.
 */
import { BinaryCodec } from '#/ledger/codec';
import { verify } from '#/ledger/codec/keypairs';
import { disown, findAccount, findDestination, own, pay, reserveOf } from '../accounts';
import { decimal, isToken, quantityOf } from '../amounts';
import type { PayChannel } from '../entries';
import { accountFlags, has } from '../flags';
import { channelKey } from '../keys';
import { demand, refuse } from '../results';
import { hasExpired } from '../time';
import { type Context, transactionType } from './transaction-type';

const [renew, closeChannel] = [0x0001_0000, 0x0002_0000];

export const paymentChannelCreate = transactionType({
  required: ['Amount', 'Destination', 'PublicKey', 'SettleDelay'],
  optional: ['CancelAfter', 'DestinationTag'],
  apply(context) {
    const { tx, view, now, sequence } = context;
    const { Account, Amount, Destination, CancelAfter, DestinationTag, PublicKey, SettleDelay, SourceTag } = tx;
    demand(Account !== Destination, 'temDST_IS_SRC');
    demand(!isToken(Amount) && quantityOf(Amount).gt(0), 'temBAD_AMOUNT');
    const destination = findDestination(context, Destination);
    demand(!has(destination.Flags, accountFlags.disallowIncomingPayChan), 'tecNO_PERMISSION');
    demand(!CancelAfter || CancelAfter > now, 'tecEXPIRED');
    // Counted before `fill`, which takes the reserve from the owner count.
    own(context);
    fill(context, Amount);
    view.set(channelKey(Account, Destination, sequence), {
      LedgerEntryType: 'PayChannel',
      Account,
      Amount,
      Balance: '0',
      CancelAfter,
      Destination,
      DestinationNode: '0',
      DestinationTag,
      Flags: 0,
      OwnerNode: '0',
      PublicKey,
      SettleDelay,
      SourceTag,
    });
  },
});

/** Moves drops from the sender's account to the channel. The sender must keep its reserve. */
function fill({ account, balanceBefore, network }: Context, drops: string): void {
  demand(decimal(balanceBefore).gte(reserveOf(network, account.OwnerCount).plus(drops)), 'tecUNFUNDED');
  // The minus sign is put before the text, so `drops` must be positive and unsigned; both callers
  // check that it is above 0.
  pay(account, `-${drops}`);
}

export const paymentChannelFund = transactionType({
  required: ['Amount', 'Channel'],
  optional: ['Expiration'],
  apply(context) {
    const { tx, view, now } = context;
    const { Amount, Channel, Expiration } = tx;
    demand(!isToken(Amount) && quantityOf(Amount).gt(0), 'temBAD_AMOUNT');
    const channel = view.find('PayChannel', Channel) ?? refuse('tecNO_ENTRY');
    // This comes before the check of the owner, so anybody's transaction can close a channel that
    // is over. Nothing is added to it then.
    if (isOver(channel, now)) return close(context, Channel, channel);
    demand(channel.Account === tx.Account, 'tecNO_PERMISSION');
    if (Expiration) {
      // The receiver must keep the full delay: at 1000 with a delay of 60, the earliest end is
      // 1060.
      demand(Expiration >= now + channel.SettleDelay, 'temBAD_EXPIRATION');
      channel.Expiration = Expiration;
    }
    fill(context, Amount);
    channel.Amount = decimal(channel.Amount).plus(Amount).toFixed();
  },
});

export const paymentChannelClaim = transactionType({
  required: ['Channel'],
  optional: ['Amount', 'Balance', 'PublicKey', 'Signature'],
  apply(context) {
    const { tx, flags, view, now } = context;
    const { Account, Channel, Balance } = tx;
    const channel = view.find('PayChannel', Channel) ?? refuse('tecNO_TARGET');
    if (isOver(channel, now)) return close(context, Channel, channel);
    const isSource = channel.Account === Account;
    demand(isSource || channel.Destination === Account, 'tecNO_PERMISSION');

    if (Balance !== undefined) {
      // The owner may pay out without a signature, but one that is sent gets checked.
      if (!isSource || tx.Signature) checkClaim(context, channel);
      // `Balance` is a running total, not a payment. With 30 paid out of 100, a claim of 50 pays
      // 20. Sending the same claim again fails, as 50 is no longer more than what was paid.
      demand(quantityOf(Balance).lte(channel.Amount) && quantityOf(Balance).gt(channel.Balance), 'tecUNFUNDED_PAYMENT');
      const destination = findAccount(view, channel.Destination) ?? refuse('tecNO_DST');
      pay(destination, quantityOf(Balance).minus(channel.Balance).toFixed());
      channel.Balance = Balance;
    }
    if (has(flags, renew)) {
      demand(isSource, 'tecNO_PERMISSION');
      // Takes back a requested closing. `CancelAfter` still applies.
      channel.Expiration = undefined;
    }
    if (!has(flags, closeChannel)) return;
    // The receiver can close at once, and so can the owner if all has been paid, including by the
    // claim just above.
    if (!isSource || channel.Balance === channel.Amount) return close(context, Channel, channel);
    // The receiver gets some time to claim what is due.
    channel.Expiration = Math.min(channel.Expiration ?? Number.POSITIVE_INFINITY, now + channel.SettleDelay);
  },
});

/** A claim that the owner of the channel didn't send needs the signature of the channel's key. */
function checkClaim({ tx }: Context, channel: PayChannel): void {
  // The signed `Amount` is a ceiling for `Balance`. A signature for 100 covers a claim of 40 and
  // later one of 70. Without `Amount`, the signature must be for `Balance` itself.
  const { Amount = tx.Balance, Balance = '0', PublicKey, Signature = '' } = tx;
  demand(PublicKey === channel.PublicKey, 'temBAD_SIGNATURE');
  demand(typeof Amount === 'string' && quantityOf(Balance).lte(Amount), 'temBAD_AMOUNT');
  // The channel's id is part of what is signed, so a signature for one channel doesn't work for
  // another.
  const claim = BinaryCodec.encodeForSigningClaim({ channel: tx.Channel, amount: Amount });
  demand(verify(claim, Signature, channel.PublicKey), 'temBAD_SIGNATURE');
}

/**
 * A channel is over from the very second of `CancelAfter`, which is why `paymentChannelCreate`
 * wants a later time than now.
 */
const isOver = (channel: PayChannel, now: number) =>
  hasExpired(channel, now) || (channel.CancelAfter !== undefined && channel.CancelAfter <= now);

/** Closes the channel. Its owner gets back the rest. */
function close({ view }: Context, index: string, { Account, Amount, Balance }: PayChannel): void {
  const source = findAccount(view, Account);
  // With 100 put in and 30 paid out, 70 go back.
  if (source) pay(source, decimal(Amount).minus(Balance).toFixed());
  view.delete(index);
  disown(view, Account);
}
