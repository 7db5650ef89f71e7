/**
 * Builds the text with which the vault says what is signed.
 */
import { quote, readableName } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { Truncate } from '#/base/strings';
import type { Participant } from '#/ledger/model/explanation';
import { ExplainerFactory } from '#/ledger/model/factory';
import type { AmountValue } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { receiversOf } from '#/ledger/model/receivers';
import { AMMBid, AMMCreate, AMMDeposit, AMMWithdraw } from '#/ledger/model/transactions/amm';
import { NFTokenAcceptOffer } from '#/ledger/model/transactions/nftoken-offers';
import { Payment } from '#/ledger/model/transactions/payment';
import { PaymentChannelAuthorize } from '#/ledger/model/transactions/pseudo';
import { Remit } from '#/ledger/model/transactions/remit';
import { transactionsWithin } from '#/ledger/model/transactions-within';
import { InstanceTypes } from '#/ledger/model/types';
import { BigNumber } from '#/platform/decimal';
import { hasRisen } from '#/services/payments/worth';
import type { VaultRequest } from '#/services/signing/signature';

type Request = Pick<VaultRequest, 'account' | 'transaction'>;

const ADDRESS_LETTERS = 16;
/**
 * The longest name that a contact can have. Beside the passcode field, people could take a longer text for a message of
 * the wallet.
 */
const NAME_LETTERS = 30;

/** A broker accepts an offer to sell together with an offer to buy. He pays nobody, and gets his fee. */
const isBroker = (transaction: Request['transaction']): transaction is Request['transaction'] & NFTokenAcceptOffer =>
  transaction instanceof NFTokenAcceptOffer && Boolean(transaction.NFTokenSellOffer && transaction.NFTokenBuyOffer);

export function recipientOf({ transaction, account }: Request): Participant | undefined {
  if (isBroker(transaction)) return undefined;
  const { end } = ExplainerFactory.fromInstance(transaction, account).getParticipants();
  const recipient = payeeOf(transaction) ?? end;
  return recipient?.address === account.address ? undefined : recipient;
}

/**
 * Whoever gets a thing would seem to get the amount beside his name. And if several get a right, none of them stands for
 * the others.
 */
function payeeOf(transaction: Request['transaction']): Participant | undefined {
  const [first, ...others] = receiversOf(transaction).filter(({ gets }) => gets !== 'thing');
  return first?.gets === 'money' || others.length === 0 ? first : undefined;
}

/** In lists, these types have no amount before the ledger has moved it. Here it is what the signature gives away. */
function givenAmounts(transaction: Request['transaction']): (AmountValue | undefined)[] | undefined {
  if (transaction instanceof Remit) return transaction.Amounts ?? [];
  if (transaction instanceof PaymentChannelAuthorize) return [transaction.Amount];
  if (transaction instanceof AMMBid) return [transaction.BidMax];
  if (isBroker(transaction)) return [transaction.NFTokenBrokerFee];
  if (transaction instanceof AMMWithdraw) {
    const { LPTokenIn, Amount, Amount2 } = transaction;
    return LPTokenIn ? [LPTokenIn] : [Amount, Amount2];
  }
  const isForPool = transaction instanceof AMMCreate || transaction instanceof AMMDeposit;
  return isForPool ? [transaction.Amount, transaction.Amount2] : undefined;
}

/** An amount that leaves the account is more important than one that arrives. */
function amountsIn(request: Request): AmountValue[] {
  const { transaction, account } = request;
  if (transaction.Spent) return [transaction.Spent];
  const given = givenAmounts(transaction);
  if (given) return given.filter((amount) => amount !== undefined);
  if (transaction instanceof Payment && transaction.SendMax && costsOther(transaction.SendMax, transaction.Amount)) {
    return [transaction.SendMax];
  }
  const inner = transactionsWithin(transaction);
  if (inner.length > 0) return inner.flatMap((each) => amountsIn({ transaction: each, account }));
  const { factor = [] } = ExplainerFactory.fromInstance(transaction, account).getMonetaryDetails();
  const amount = factor.find(({ action }) => action !== 'INC') ?? factor[0];
  return amount ? [amount] : [];
}

/**
 * `true` if a payment may cost something else than `amount`. The paths can be chosen so that it costs the whole maximum,
 * even if the same asset arrives. A partial payment may have a maximum below its amount.
 */
const costsOther = (maximum: AmountValue, amount?: AmountValue): boolean =>
  maximum.currency !== amount?.currency ||
  maximum.issuer !== amount.issuer ||
  maximum.mpt_issuance_id !== amount.mpt_issuance_id ||
  new BigNumber(maximum.value).lt(amount.value) ||
  hasRisen(amount.value, maximum.value);

/**
 * Returns one line that says what is done, what it costs and who gets it, such as "Payment: 40 XRP · Shop". Each part
 * keeps its own reading direction.
 */
export function purposeOf(request: Request, name?: string): string {
  const { transaction, account } = request;
  const explainer = ExplainerFactory.fromInstance(transaction, account);
  const { address = '' } = recipientOf(request) ?? {};
  const shorten = (text = '') => Truncate(readableName(text), NAME_LETTERS);
  const isPseudo = transaction.InstanceType === InstanceTypes.PseudoTransaction;
  const who = isPseudo ? quote(shorten(transaction.RequestedBy)) : shorten(name);
  const details = [...amountsIn(request).map(amountText), who || Truncate(address, ADDRESS_LETTERS)]
    .filter(Boolean)
    .map((detail) => `\u2068${detail}\u2069`)
    .join(' · ');
  return [readableName(explainer.getEventsLabel()), details].filter(Boolean).join(': ');
}

const amountText = ({ value, currency, mpt_issuance_id: id }: AmountValue): string =>
  `${Localize.formatNumber(value, 0, false)} ${id ? Truncate(id, ADDRESS_LETTERS) : NormalizeCurrencyCode(currency)}`;
