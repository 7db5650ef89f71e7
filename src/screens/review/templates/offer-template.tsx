/**
 * Shows an offer for the order book.
 */
import { useLayoutEffect } from 'react';
import { Localize } from '#/base/localize';
import { AmountParser } from '#/ledger/model/amount-parser';
import type { AmountValue } from '#/ledger/model/fields';
import { TOKEN_DIGITS } from '#/ledger/model/monetary';
import type { OfferCreate } from '#/ledger/model/transactions/offers';
import { outlayOf } from '#/ledger/model/transactions/outlay';
import { takesAll } from '#/services/payments/available-amount';
import { RowList } from './row-list';
import { account, amount, currencyName, date, notice, required, text } from './rows';
import type { PropsFor } from './template-props';
import { transferFeeRow, useTransferRate } from './use-transfer-fee';

/**
 * The fee rate feeds one value, `spent`, which is both shown as the maximum and written to the
 * draft as `Spent`, so people read the same number that the draft holds.
 */
export function OfferCreateTemplate(props: PropsFor<OfferCreate>) {
  const { transaction, source } = props;
  const { TakerGets, TakerPays, Expiration, OfferID, OfferSequence } = transaction;
  // The sold token's issuer comes first, and the bought token's is used only if the sold asset has
  // none. The rows below get this issuer too, so that an amount repeats its issuer only if it is a
  // different one.
  const issuer = TakerGets?.issuer ?? TakerPays?.issuer;
  const transferRate = useTransferRate(issuer);
  const spent = spentFor(transaction, transferRate.percent);
  // Without a dependency list, this runs after each render that is committed. A rate that arrives
  // late therefore replaces the earlier value, and `undefined` clears it when no fee applies.
  useLayoutEffect(() => {
    transaction.Spent = spent;
  });
  // The second entry of `trade` is the caption for what comes in. If there is no trade, the
  // neutral caption for amounts is used.
  const [, receives = 'global.amount'] = outlayOf(transaction).trade ?? [];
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
        TakerPays: [
          required('TakerPays', amount(receives, TakerPays, issuer)),
          transferFeeRow(issuer, transferRate),
          amount('global.sendMax', spent, issuer),
        ],
        Expiration: date('global.expireAfter', Expiration),
        OfferID: text('global.offerID', OfferID),
        OfferSequence: text('global.offerSequence', OfferSequence),
      }}
    />
  );
}

/**
 * Returns what leaves the account if the issuer of the sold token takes a fee, which the ledger adds to the offer.
 * Issuers don't pay it for their own token.
 */
function spentFor({ Account, TakerGets }: OfferCreate, percent?: number): AmountValue | undefined {
  // Without a known rate above 0 there is nothing to add. An asset without an issuer, such as the
  // native one, has no such fee either.
  if (!percent || !TakerGets?.issuer || TakerGets.issuer === Account) return undefined;
  // The ledger has rounded the last digit.
  const { amount: spent } = new AmountParser(TakerGets.value, false).withTransferRate(percent);
  // `precision` counts significant digits, not decimal places. `toFixed` without an argument
  // writes plain decimal text, never an exponent.
  return { ...TakerGets, value: spent.precision(TOKEN_DIGITS - 1).toFixed() };
}
