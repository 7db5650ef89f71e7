/**
 * Rows for money that waits in an escrow, a payment channel, an offer or a pool, and for what issuers do with their
 * tokens.
 */
import { Localize, type TranslationKey } from '#/base/localize';
import { FormatDate, FormatTimestamp } from '#/base/localize/dates';
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import type { BaseTransaction } from '#/ledger/model/transaction';
import type * as amm from '#/ledger/model/transactions/amm';
import type { Clawback } from '#/ledger/model/transactions/clawback';
import type { EscrowCreate } from '#/ledger/model/transactions/escrows';
import { directionOf } from '#/ledger/model/transactions/moves';
import type { OfferCancel } from '#/ledger/model/transactions/offers';
import { POOL_SHARES } from '#/ledger/model/transactions/outlay';
import * as channels from '#/ledger/model/transactions/payment-channels';
import type * as plain from '#/ledger/model/transactions/plain';
import type { PaymentChannelAuthorize } from '#/ledger/model/transactions/pseudo';
import {
  account,
  amount,
  asset,
  box,
  date,
  listOrEmpty,
  notice,
  percent,
  required,
  type TemplateRow,
  type Told,
  text,
  textOrEmpty,
} from '#/screens/review/templates/rows';

/**
 * The five AMM types below that name an existing pool do so by its pair of assets. Picking these
 * two fields lets one helper take any of those transactions, whatever else they hold. `AMMCreate`
 * has two amounts instead, so it doesn't use it.
 */
type Pool = Pick<amm.AMMDelete, 'Asset' | 'Asset2'>;

/**
 * Templates spread this before their own members. Rows come out in the order of the members, so
 * the pair that names the pool stands above what happens to it.
 */
const pool = ({ Asset, Asset2 }: Pool): Told<Pool> => ({
  Asset: asset('events.asset', Asset),
  Asset2: asset('events.asset2', Asset2),
});

type PoolAmounts = Pick<amm.AMMDeposit, 'Amount' | 'Amount2' | 'EPrice'>;

/**
 * Shared by deposits and withdrawals, which may set just some of these fields. A field that is
 * missing gets no row, so a deposit with only `LPTokenOut` shows the pool and the shares, and
 * nothing from here.
 */
const poolAmounts = ({ Amount, Amount2, EPrice }: PoolAmounts): Told<PoolAmounts> => ({
  Amount: amount('global.amount', Amount),
  Amount2: amount('events.amount2', Amount2),
  EPrice: amount('events.ePrice', EPrice),
});

/**
 * Stands in where `date` has nothing to show for a missing date. The caption is a parameter
 * because an escrow keeps the one of its date, while a payment channel switches to another one.
 */
const never = (caption: TranslationKey) => text(caption, Localize.t('global.neverExpires'));

/**
 * In seconds, like the delay it is compared with. The comparison is strict: 86400 seconds stay
 * without a date, and 86401 get one on a second line. A delay of 3600 gives just "3600 seconds",
 * because `filter(Boolean)` drops the `false` that the comparison leaves behind.
 */
const DAY = 24 * 60 * 60;

/** Nobody can read more than a day in seconds, so the date on which a delay from now would end is added. */
const delay = (seconds: number | undefined): string | undefined =>
  seconds === undefined
    ? undefined
    : [`${seconds} ${Localize.t('global.seconds')}`, seconds > DAY && FormatDate(Date.now() + seconds * 1000)]
        .filter(Boolean)
        .join('\n');

/** For a single asset, the shares depend on the price in the pool, and nothing else promises any of them. */
const leastShares = ({ _tx }: amm.AMMDeposit) =>
  Number(_tx.Flags) & transactionFlags.AMMDeposit.tfSingleAsset
    ? amount('exchange.minimumReceived', { currency: POOL_SHARES, value: '0' })
    : undefined;

/** The transaction only names the channel, which is loaded. */
function payee(item: BaseTransaction): TemplateRow | undefined {
  // Until the channel is there, `payChannelOf` may give nothing. The empty object keeps the
  // destructuring from throwing, and without a destination the row is left out, so the other rows
  // can be shown at once.
  const { Destination, DestinationTag } = channels.payChannelOf(item) ?? {};
  return account('global.to', Destination, DestinationTag);
}

/**
 * Each key is a transaction type, by which the template is looked up, and each template maps
 * fields to rows. The order of the members is the order on the screen, so moving a line here
 * changes what the user reads first. A member may hold one row, an array of rows, or `undefined`
 * for no row.
 */
export const moneyRows = {
  // `FinishAfter` has no fallback, unlike `CancelAfter`: an escrow that depends on a condition
  // alone has no such date, and then the row is left out.
  EscrowCreate: (item: EscrowCreate): Told<EscrowCreate> => ({
    Destination: required('Destination', account('global.to', item.Destination, item.DestinationTag)),
    Amount: required('Amount', amount('global.amount', item.Amount)),
    FinishAfter: date('global.finishAfter', item.FinishAfter),
    // Without a date, nobody can ever take the money back.
    CancelAfter: date('global.cancelAfter', item.CancelAfter) ?? never('global.cancelAfter'),
  }),

  // `SettleDelay` is a number of seconds that starts when the channel is being closed, not now.
  // The date that `delay` adds for long ones is therefore the earliest end, counted from this
  // moment.
  PaymentChannelCreate: (item: channels.PaymentChannelCreate): Told<channels.PaymentChannelCreate> => ({
    Destination: required('Destination', account('global.to', item.Destination, item.DestinationTag)),
    Amount: required('Amount', amount('global.amount', item.Amount)),
    SettleDelay: text('global.settleDelay', delay(item.SettleDelay)),
    // The sender can close a channel at any time, but without a date, the money never comes back by itself.
    CancelAfter: date('global.cancelAfter', item.CancelAfter) ?? never('global.expire'),
    PublicKey: text('global.publicKey', item.PublicKey),
  }),

  // `ClaimedAmount` comes first and makes two rows, the receiver and the amount, whose caption
  // tells the direction. If no direction is known, the neutral caption for a payment is used.
  // `Amount` and `Balance` are shown as the transaction has them. A transaction without flags is
  // no problem for the check of `tfClose`: `Number(undefined)` is `NaN`, and `NaN & flag` is 0, so
  // there is no notice.
  PaymentChannelClaim: (item: channels.PaymentChannelClaim): Told<channels.PaymentChannelClaim> => ({
    // The owner of the channel pays, and everybody else is paid.
    ClaimedAmount: [payee(item), amount(directionOf(item) ?? 'global.payment', item.ClaimedAmount)],
    Channel: text('global.channel', item.Channel),
    Amount: amount('global.amount', item.Amount),
    Balance: amount('global.balance', item.Balance),
    Signature: text('global.signature', item.Signature),
    PublicKey: text('global.publicKey', item.PublicKey),
    // The receiver loses what he hasn't claimed yet.
    notice:
      Number(item._tx.Flags) & transactionFlags.PaymentChannelClaim.tfClose
        ? notice('warning', Localize.t('events.thePaymentChannelWillBeClosed'))
        : undefined,
  }),

  /** A signed promise to pay from the channel. */
  PaymentChannelAuthorize: (item: PaymentChannelAuthorize): Told<PaymentChannelAuthorize> => ({
    Amount: [payee(item), required('Amount', amount('global.amount', item.Amount))],
    Channel: required('Channel', text('global.channel', item.Channel)),
  }),

  // The receiver is put in front of the channel within the same member, because the ID of a
  // channel tells a reader nothing about who gets the money.
  PaymentChannelFund: (item: channels.PaymentChannelFund): Told<channels.PaymentChannelFund> => ({
    Channel: [payee(item), text('global.channel', item.Channel)],
    Amount: required('Amount', amount('global.amount', item.Amount)),
    Expiration: date('global.expireAfter', item.Expiration),
  }),

  OfferCancel: ({ OfferID, OfferSequence }: OfferCancel): Told<OfferCancel> => ({
    OfferID: text('global.offerID', OfferID),
    OfferSequence: text('global.offerSequence', OfferSequence),
  }),

  // The two amounts are what the account puts into the new pool, so they stand in for the pair of
  // assets that the other AMM types name.
  AMMCreate: ({ Amount, Amount2, TradingFee }: amm.AMMCreate): Told<amm.AMMCreate> => ({
    Amount: required('Amount', amount('global.amount', Amount)),
    Amount2: required('Amount2', amount('events.amount2', Amount2)),
    TradingFee: percent('events.tradingFee', TradingFee),
  }),

  // An `LPTokenOut` in the transaction wins over the fallback. The fallback needs the flag
  // `tfSingleAsset`: a deposit of 5 XRP with it shows a minimum of 0 shares, while one that is
  // limited by `EPrice` shows no such row. Missing flags count as 0 here too.
  AMMDeposit: (item: amm.AMMDeposit): Told<amm.AMMDeposit> => ({
    ...pool(item),
    ...poolAmounts(item),
    LPTokenOut: amount('events.lpTokenOut', item.LPTokenOut) ?? leastShares(item),
    TradingFee: percent('events.tradingFee', item.TradingFee),
  }),

  AMMWithdraw: (item: amm.AMMWithdraw): Told<amm.AMMWithdraw> => ({
    ...pool(item),
    ...poolAmounts(item),
    LPTokenIn: amount('events.lpTokenIn', item.LPTokenIn),
  }),

  // A vote for a fee of 0 is a real vote, and its row says 0%.
  AMMVote: (item: amm.AMMVote): Told<amm.AMMVote> => ({
    ...pool(item),
    TradingFee: percent('events.tradingFee', item.TradingFee),
  }),

  // Both bids are optional, and without them no row here limits the price. `AuthAccounts` is kept
  // as an empty row when nobody is named, so the user sees that no other account shares the slot.
  AMMBid: (item: amm.AMMBid): Told<amm.AMMBid> => ({
    ...pool(item),
    BidMin: amount('events.bidMin', item.BidMin),
    BidMax: amount('events.bidMax', item.BidMax),
    AuthAccounts: listOrEmpty(
      'events.authAccounts',
      item.AuthAccounts?.map(({ Account }) => account('events.authAccounts', Account)),
    ),
  }),

  AMMDelete: (item: amm.AMMDelete): Told<amm.AMMDelete> => pool(item),

  /** In this type, the issuer in `Amount` is the holder of the token. */
  Clawback: ({ Amount, TokenHolder }: Clawback): Told<Clawback> => ({
    Amount: required('Amount', amount('global.amount', Amount && { ...Amount, issuer: undefined })),
    Holder: account('global.holder', TokenHolder),
  }),

  MPTokenIssuanceCreate: (item: plain.MPTokenIssuanceCreate): Told<plain.MPTokenIssuanceCreate> => ({
    AssetScale: text('global.assetScale', item.AssetScale),
    MaximumAmount: text('global.maximumAmount', item.MaximumAmount),
    TransferFee: percent('global.transferFee', item.TransferFee),
    MPTokenMetadata: text('global.mpTokenMetadata', item.MPTokenMetadata),
  }),

  // A missing ID becomes an empty text, which keeps the row and shows it as empty. The two
  // templates below pass a missing ID on as it is, so there the row disappears.
  MPTokenIssuanceDestroy: (item: plain.MPTokenIssuanceDestroy): Told<plain.MPTokenIssuanceDestroy> => ({
    MPTokenIssuanceID: text('global.mpTokenIssuanceID', item.MPTokenIssuanceID ?? ''),
  }),

  MPTokenIssuanceSet: (item: plain.MPTokenIssuanceSet): Told<plain.MPTokenIssuanceSet> => ({
    Holder: account('global.holder', item.Holder),
    MPTokenIssuanceID: text('global.mpTokenIssuanceID', item.MPTokenIssuanceID),
  }),

  MPTokenAuthorize: (item: plain.MPTokenAuthorize): Told<plain.MPTokenAuthorize> => ({
    Holder: account('global.holder', item.Holder),
    MPTokenIssuanceID: text('global.mpTokenIssuanceID', item.MPTokenIssuanceID),
  }),

  // `LastUpdateTime` is compared with `undefined`, so that a time of 0 would still be formatted.
  // Each entry of the series becomes a box. A missing price stays visible as empty, while a
  // missing scale is left out. Strings of up to 16 hexadecimal digits are converted, so "2E6" is
  // shown as 742, and numbers pass unchanged. `assetPrice` is declared below this object, which
  // works because it is first called when a template runs, after the module has loaded.
  OracleSet: (item: plain.OracleSet): Told<plain.OracleSet> => ({
    OracleDocumentID: text('global.oracleDocumentID', item.OracleDocumentID),
    Provider: text('global.provider', item.Provider),
    AssetClass: text('global.assetClass', item.AssetClass),
    URI: text('global.uri', item.URI),
    LastUpdateTime: text(
      'global.lastUpdateTime',
      item.LastUpdateTime === undefined ? undefined : FormatTimestamp(item.LastUpdateTime),
    ),
    PriceDataSeries: listOrEmpty(
      'global.priceDataSeries',
      item.PriceDataSeries?.map(({ BaseAsset, QuoteAsset, AssetPrice, Scale }) =>
        box([
          text('global.baseAsset', BaseAsset),
          text('global.quoteAsset', QuoteAsset),
          textOrEmpty('global.assetPrice', assetPrice(AssetPrice)),
          text('global.scale', Scale),
        ]),
      ),
    ),
  }),

  OracleDelete: ({ OracleDocumentID }: plain.OracleDelete): Told<plain.OracleDelete> => ({
    OracleDocumentID: text('global.oracleDocumentID', OracleDocumentID),
    notice: notice('warning', Localize.t('payload.oracleDeleteWarning')),
  }),
};

/** The ledger writes the price in hexadecimal digits. */
const assetPrice = (price: string | number | undefined) =>
  typeof price === 'string' && /^[0-9a-f]{1,16}$/i.test(price) ? BigInt(`0x${price}`).toString() : price;
