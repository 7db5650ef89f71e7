/**
 * Shows an offer for the order book.
 */

import { Localize } from '#/base/localize';
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import type { OfferCreate } from '#/ledger/model/transactions/offers';
import { takesAll } from '#/services/payments/available-amount';
import { RowList } from './row-list';
import { account, amount, currencyName, date, notice, required, text } from './rows';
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
          TakerGets && takesAll(source, TakerGets, transferRate.percent) ? notice('error', warning) : undefined,
          required('TakerGets', amount('global.selling', TakerGets, issuer)),
        ],
        TakerPays: [required('TakerPays', amount(receives, TakerPays, issuer)), transferFeeRow(issuer, transferRate)],
        Expiration: date('global.expireAfter', Expiration),
        OfferID: text('global.offerID', OfferID),
        OfferSequence: text('global.offerSequence', OfferSequence),
      }}
    />
  );
}
