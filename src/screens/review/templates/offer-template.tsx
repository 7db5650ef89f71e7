/**
 * An offer on the order book.
 */

import { Localize } from '#/base/localize';
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import type { AmountValue } from '#/ledger/model/fields';
import { getNativeAsset } from '#/ledger/model/monetary';
import type { OfferCreate } from '#/ledger/model/transactions/offers';
import { CalculateAvailableBalance } from '#/ledger/network/reserve';
import { BigNumber } from '#/platform/decimal';
import { findLine } from '#/services/payments/available-amount';
import type { Account } from '#/storage/models/account';
import { RowList } from './row-list';
import { type AmountRow, account, amount, currencyName, date, notice, required, text } from './rows';
import type { PropsFor } from './template-props';
import { transferFeeRow, useTransferRate } from './use-transfer-fee';

export function OfferCreateTemplate(props: PropsFor<OfferCreate>) {
  const { transaction, source } = props;
  const { TakerGets, TakerPays, Expiration, OfferID, OfferSequence } = transaction;
  const issuer = TakerGets?.issuer ?? TakerPays?.issuer;
  const transferRate = useTransferRate(issuer);
  const isSale = Number(transaction._tx.Flags) & transactionFlags.OfferCreate.tfSell;
  const receives = isSale ? 'global.inExchangeForAtLeastReceive' : 'global.inExchangeForReceive';
  const warning = Localize.t('payload.tradeEntireTokenWorthWarning', { currency: currencyName(TakerGets?.currency) });
  return (
    <RowList
      review={props}
      rows={{
        TakerGets: [
          account('global.issuer', issuer),
          TakerGets && isAll(TakerGets, source, transferRate.percent) ? notice('error', warning) : undefined,
          required('TakerGets', fromIssuer(amount('global.selling', TakerGets), issuer)),
        ],
        TakerPays: [
          required('TakerPays', fromIssuer(amount(receives, TakerPays), issuer)),
          transferFeeRow(issuer, transferRate),
        ],
        Expiration: date('global.expireAfter', Expiration),
        OfferID: text('global.offerID', OfferID),
        OfferSequence: text('global.offerSequence', OfferSequence),
      }}
    />
  );
}

/** The issuer who stands above needn't be told again. */
const fromIssuer = (row: AmountRow | undefined, issuer?: string): AmountRow | undefined =>
  row && { ...row, issuer: row.issuer === issuer ? undefined : row.issuer };

/** Whether nothing of the asset would be left to the account. The issuer of a token takes its percentage beside it. */
function isAll({ value, ...asset }: AmountValue, account: Account, percent = 0): boolean {
  if (asset.currency === getNativeAsset()) return new BigNumber(value).gte(CalculateAvailableBalance(account));
  const held = findLine(account, asset)?.balance;
  return held !== undefined && new BigNumber(percent).div(100).plus(1).times(value).gte(held);
}
