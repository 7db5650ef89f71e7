/**
 * Money that waits: in an escrow, a payment channel, an offer or a pool; and what issuers do with theirs.
 */
import { Localize } from '#/base/localize';
import type * as amm from '#/ledger/model/transactions/amm';
import type { Clawback } from '#/ledger/model/transactions/clawback';
import type { EscrowCreate } from '#/ledger/model/transactions/escrows';
import type { OfferCancel } from '#/ledger/model/transactions/offers';
import type * as channels from '#/ledger/model/transactions/payment-channels';
import type * as plain from '#/ledger/model/transactions/plain';
import type { PaymentChannelAuthorize } from '#/ledger/model/transactions/pseudo';
import {
  account,
  amount,
  asset,
  box,
  date,
  ledgerField,
  listOrEmpty,
  notice,
  percent,
  type Rows,
  required,
  text,
} from '#/screens/review/templates/rows';

const pool = ({ Asset, Asset2 }: Pick<amm.AMMDelete, 'Asset' | 'Asset2'>): Rows => [
  asset('events.asset', Asset),
  asset('events.asset2', Asset2),
];

const poolAmounts = ({ Amount, Amount2, EPrice }: Pick<amm.AMMDeposit, 'Amount' | 'Amount2' | 'EPrice'>): Rows => [
  amount('global.amount', Amount),
  amount('events.amount2', Amount2),
  amount('events.ePrice', EPrice),
];

export const moneyRows = {
  EscrowCreate: (item: EscrowCreate): Rows => [
    required('Destination', account('global.to', item.Destination, item.DestinationTag)),
    amount('global.amount', item.Amount),
    date('global.finishAfter', item.FinishAfter),
    date('global.cancelAfter', item.CancelAfter),
    // Who can't fulfil it never gets the money.
    ledgerField('Condition', item.Condition),
  ],

  PaymentChannelCreate: (item: channels.PaymentChannelCreate): Rows => [
    required('Destination', account('global.to', item.Destination, item.DestinationTag)),
    amount('global.amount', item.Amount),
    text('global.settleDelay', item.SettleDelay ? `${item.SettleDelay} ${Localize.t('global.seconds')}` : undefined),
    date('global.cancelAfter', item.CancelAfter),
    text('global.publicKey', item.PublicKey || undefined),
  ],

  PaymentChannelClaim: ({ Channel, Amount, Balance, Signature, PublicKey }: channels.PaymentChannelClaim): Rows => [
    text('global.channel', Channel),
    amount('global.amount', Amount),
    amount('global.balance', Balance),
    text('global.signature', Signature || undefined),
    text('global.publicKey', PublicKey || undefined),
  ],

  /** A promise to pay out of the channel, signed and handed over. */
  PaymentChannelAuthorize: ({ Amount, Channel }: PaymentChannelAuthorize): Rows => [
    required('Amount', amount('global.amount', Amount)),
    text('global.channel', Channel),
  ],

  PaymentChannelFund: ({ Channel, Amount, Expiration }: channels.PaymentChannelFund): Rows => [
    text('global.channel', Channel),
    amount('global.amount', Amount),
    date('global.expireAfter', Expiration),
  ],

  OfferCancel: ({ OfferID, OfferSequence }: OfferCancel): Rows => [
    text('global.offerID', OfferID),
    text('global.offerSequence', OfferSequence),
  ],

  AMMCreate: ({ Amount, Amount2, TradingFee }: amm.AMMCreate): Rows => [
    amount('global.amount', Amount),
    amount('events.amount2', Amount2),
    percent('events.tradingFee', TradingFee),
  ],

  AMMDeposit: (item: amm.AMMDeposit): Rows => [
    ...pool(item),
    ...poolAmounts(item),
    amount('events.lpTokenOut', item.LPTokenOut),
  ],

  AMMWithdraw: (item: amm.AMMWithdraw): Rows => [
    ...pool(item),
    ...poolAmounts(item),
    amount('events.lpTokenIn', item.LPTokenIn),
  ],

  AMMVote: (item: amm.AMMVote): Rows => [...pool(item), percent('events.tradingFee', item.TradingFee)],

  AMMBid: (item: amm.AMMBid): Rows => [
    ...pool(item),
    amount('events.bidMin', item.BidMin),
    amount('events.bidMax', item.BidMax),
    ...listOrEmpty(
      'events.authAccounts',
      item.AuthAccounts?.map(({ Account }) => account('events.authAccounts', Account)),
    ),
  ],

  AMMDelete: pool as (item: amm.AMMDelete) => Rows,

  /** Taken from its holder, whom nobody would otherwise see. */
  Clawback: ({ Amount, TokenHolder }: Clawback): Rows => [
    amount('global.amount', Amount),
    account('global.holder', TokenHolder),
  ],

  MPTokenIssuanceCreate: (item: plain.MPTokenIssuanceCreate): Rows => [
    text('global.assetScale', item.AssetScale),
    text('global.maximumAmount', item.MaximumAmount),
    percent('global.transferFee', item.TransferFee),
    text('global.mpTokenMetadata', item.MPTokenMetadata),
  ],

  MPTokenIssuanceDestroy: ({ MPTokenIssuanceID = '' }: plain.MPTokenIssuanceDestroy): Rows => [
    text('global.mpTokenIssuanceID', MPTokenIssuanceID),
  ],

  MPTokenIssuanceSet: ({ Holder, MPTokenIssuanceID }: plain.MPTokenIssuanceSet): Rows => [
    account('global.holder', Holder),
    text('global.mpTokenIssuanceID', MPTokenIssuanceID),
  ],

  MPTokenAuthorize: ({ Holder, MPTokenIssuanceID }: plain.MPTokenAuthorize): Rows => [
    account('global.holder', Holder),
    text('global.mpTokenIssuanceID', MPTokenIssuanceID),
  ],

  OracleSet: (item: plain.OracleSet): Rows => [
    text('global.oracleDocumentID', item.OracleDocumentID),
    text('global.provider', item.Provider),
    text('global.assetClass', item.AssetClass),
    text('global.uri', item.URI),
    date('global.lastUpdateTime', item.LastUpdateTime === undefined ? undefined : item.LastUpdateTime * 1000),
    ...listOrEmpty(
      'global.priceDataSeries',
      item.PriceDataSeries?.map(({ BaseAsset, QuoteAsset, AssetPrice, Scale }) =>
        box([
          text('global.baseAsset', BaseAsset),
          text('global.quoteAsset', QuoteAsset),
          text('global.assetPrice', assetPrice(AssetPrice)),
          text('global.scale', Scale),
        ]),
      ),
    ),
  ],

  OracleDelete: ({ OracleDocumentID }: plain.OracleDelete): Rows => [
    text('global.oracleDocumentID', OracleDocumentID),
    notice('warning', Localize.t('payload.oracleDeleteWarning')),
  ],
};

/** The ledger writes it in hexadecimal digits. */
const assetPrice = (price: string | number | undefined) =>
  typeof price === 'string' && /^[0-9a-f]{1,16}$/i.test(price) ? BigInt(`0x${price}`).toString() : price;
