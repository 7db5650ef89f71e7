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
import { type AmountRow, account, amount, currencyName, date, notice, text } from './rows';
import type { PropsFor } from './template-props';
import { useTransferFee } from './use-transfer-fee';

export function OfferCreateTemplate(props: PropsFor<OfferCreate>) {
  const { transaction, source } = props;
  const { TakerGets, TakerPays, Expiration, OfferID, OfferSequence } = transaction;
  const issuer = TakerGets?.issuer ?? TakerPays?.issuer;
  const transferFee = useTransferFee(issuer);
  const isSale = Number(transaction._tx.Flags) & transactionFlags.OfferCreate.tfSell;
  const receives = isSale ? 'global.inExchangeForAtLeastReceive' : 'global.inExchangeForReceive';
  const warning = Localize.t('payload.tradeEntireTokenWorthWarning', { currency: currencyName(TakerGets?.currency) });
  return (
    <RowList
      review={props}
      rows={{
        TakerGets: [
          account('global.issuer', issuer),
          TakerGets && isAll(TakerGets, source) ? notice('error', warning) : undefined,
          fromIssuer(amount('global.selling', TakerGets), issuer),
        ],
        TakerPays: [fromIssuer(amount(receives, TakerPays), issuer), transferFee],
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

/** Whether nothing of the asset would be left to the account. */
function isAll(sold: AmountValue, account: Account): boolean {
  const held =
    sold.currency === getNativeAsset() ? CalculateAvailableBalance(account) : findLine(account, sold)?.balance;
  return held !== undefined && new BigNumber(sold.value).isGreaterThanOrEqualTo(held);
}
