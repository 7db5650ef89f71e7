/**
 * Transactions that write prices to the ledger.
 */
import { disown, own } from '../accounts';
import type { PriceData } from '../entries';
import { oracleKey } from '../keys';
import { demand, refuse } from '../results';
import { unixTime } from '../time';
import { transactionType } from './transaction-type';

/** More prices would need a second reserve. */
const mostPrices = 5;
/** The largest difference between the given time and the ledger's, in seconds. */
const mostDistance = 300;

/**
 * The order counts: A/B and B/A are two pairs.
 */
const pairOf = ({ BaseAsset, QuoteAsset }: PriceData) => `${BaseAsset}/${QuoteAsset}`;

export const oracleSet = transactionType({
  asset: 'XRP',
  required: ['LastUpdateTime', 'OracleDocumentID', 'PriceDataSeries'],
  optional: ['AssetClass', 'Provider', 'URI'],
  apply(context) {
    const { tx, view, now } = context;
    const { Account, LastUpdateTime, OracleDocumentID, PriceDataSeries } = tx;
    // `unixTime` gives milliseconds, hence the division. The distance counts in both directions:
    // 300 seconds early or late pass, 301 don't.
    demand(Math.abs(LastUpdateTime - unixTime(now) / 1000) <= mostDistance, 'tecINVALID_UPDATE_TIME');
    const index = oracleKey(Account, OracleDocumentID);
    const known = view.find('Oracle', index);
    // An update may leave these out and keeps the stored values. The first transaction has to
    // bring class and provider.
    const { AssetClass = known?.AssetClass, Provider = known?.Provider, URI = known?.URI } = tx;
    demand(AssetClass && Provider, 'temMALFORMED');

    // The stored prices come first, so that a new one with the same pair replaces them in the map.
    const prices = new Map(
      [...(known?.PriceDataSeries ?? []), ...PriceDataSeries].map((it) => [pairOf(it.PriceData), it]),
    );
    // Pairs without a price are removed.
    const told = [...prices.values()].filter(({ PriceData }) => PriceData.AssetPrice !== undefined);
    // Counted after merging: 5 stored pairs, one new and one removed make 5 and pass. An update
    // that would remove the last price is refused.
    demand(told.length > 0 && told.length <= mostPrices, 'temARRAY_TOO_LARGE');
    // An update reuses the reserve of the existing entry; `oracleDelete` releases it.
    if (!known) own(context);
    view.set(index, {
      LedgerEntryType: 'Oracle',
      AssetClass,
      Flags: 0,
      LastUpdateTime,
      Owner: Account,
      OwnerNode: '0',
      PriceDataSeries: told,
      Provider,
      URI,
    });
  },
});

export const oracleDelete = transactionType({
  asset: 'XRP',
  required: ['OracleDocumentID'],
  apply({ tx, view }) {
    const index = oracleKey(tx.Account, tx.OracleDocumentID);
    view.find('Oracle', index) ?? refuse('tecNO_ENTRY');
    view.delete(index);
    disown(view, tx.Account);
  },
});
