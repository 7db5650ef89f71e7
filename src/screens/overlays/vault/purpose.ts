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
import { movesOf, wholeBalance } from '#/ledger/model/transactions/moves';
import type { Receiver } from '#/ledger/model/transactions/outlay';
import { Payment } from '#/ledger/model/transactions/payment';
import { ownTransactionsWithin } from '#/ledger/model/transactions-within';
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
/** A longer text would push the keys for the passcode off a small screen. The review has shown the amounts. */
const INNER_LETTERS = 200;

/** Returns everybody beside the signer who has to be named, the most important one first. */
export function recipientsOf({ transaction, account }: Request): Participant[] {
  const { end } = ExplainerFactory.fromInstance(transaction, account).getParticipants();
  const receivers = receiversOf(transaction);
  // Types without receivers may have another side, such as the issuer of a trust line.
  const recipients = receivers.length > 0 ? payeesOf(receivers) : [end ?? {}];
  return recipients.filter(({ address }) => address !== account.address);
}

/**
 * Whoever gets a thing would seem to get the amount beside his name. And if several get a right, none of them stands for
 * the others.
 */
function payeesOf(receivers: Receiver[]): Participant[] {
  const paid = receivers.filter(({ gets }) => gets === 'money');
  if (paid.length > 0) return paid;
  const entitled = receivers.filter(({ gets }) => gets !== 'thing');
  return entitled.length === 1 ? entitled : [];
}

/** Says what leaves the account at most, and what arrives. */
function amountsIn(transaction: Request['transaction']): string[] {
  if (transaction instanceof Payment && !costsOther(transaction)) {
    return transaction.Amount ? [amountText(transaction.Amount)] : [];
  }
  return movesOf(transaction, transaction.Spent).flatMap(({ direction, amounts }) =>
    amounts
      .map(amountText)
      .map((text, index) => (direction && index === 0 ? `${Localize.t(direction)} ${isolated(text)}` : text)),
  );
}

/** Says what the transactions inside another one do. They have the same effects as if they were signed alone. */
function innerPurposes({ transaction, account }: Request): string[] {
  const own = ownTransactionsWithin(transaction, account.address);
  const purposes = own.map((inner) => told(labelOf(inner, account), amountsIn(inner)));
  if (purposes.join('').length <= INNER_LETTERS) return purposes;
  // Harmless ones beside it must not hide what can take everything.
  return [...new Set(own.map((inner) => told(labelOf(inner, account), mayEmpty(inner) ? amountsIn(inner) : [])))];
}

/** `true` if only the balance limits what leaves the account. */
const mayEmpty = (transaction: Request['transaction']): boolean =>
  movesOf(transaction).some(({ amounts }) => amounts.some(wholeBalance));

const labelOf = (transaction: Request['transaction'], account: Request['account']): string =>
  readableName(ExplainerFactory.fromInstance(transaction, account).getEventsLabel());

/**
 * `true` if a payment may cost something else than its amount. The paths can be chosen so that it costs the whole
 * maximum, even if the same asset arrives. A partial payment may have a maximum below its amount.
 */
const costsOther = ({ SendMax: maximum, Amount: amount }: Payment): boolean =>
  maximum !== undefined &&
  (maximum.currency !== amount?.currency ||
    maximum.issuer !== amount.issuer ||
    maximum.mpt_issuance_id !== amount.mpt_issuance_id ||
    new BigNumber(maximum.value).lt(amount.value) ||
    hasRisen(amount.value, maximum.value));

/**
 * Returns one line that says what is done, what it costs and who gets it, such as "Payment: 40 XRP · Shop". Each part
 * keeps its own reading direction. `names` has the names of the recipients, in their order, as far as they are known.
 */
export function purposeOf(request: Request, names: (string | undefined)[] = []): string {
  const { transaction, account } = request;
  const shorten = (text = '') => Truncate(readableName(text), NAME_LETTERS);
  const isPseudo = transaction.InstanceType === InstanceTypes.PseudoTransaction;
  const requester = isPseudo && quote(shorten(transaction.RequestedBy));
  const recipients = recipientsOf(request).map(
    ({ address = '' }, index) => shorten(names[index]) || Truncate(address, ADDRESS_LETTERS),
  );
  const others = requester ? [requester] : recipients;
  return told(labelOf(transaction, account), [...amountsIn(transaction), ...innerPurposes(request), ...others]);
}

const told = (label = '', details: string[]): string =>
  [label, details.filter(Boolean).map(isolated).join(' · ')].filter(Boolean).join(': ');

/** Keeps the reading direction of the text, whatever stands beside it. */
const isolated = (text: string) => `\u2068${text}\u2069`;

const amountText = (amount: AmountValue): string => wholeBalance(amount) ?? numberText(amount);

const numberText = ({ value, currency, mpt_issuance_id: id }: AmountValue): string =>
  `${Localize.formatNumber(value, 0, false)} ${id ? Truncate(id, ADDRESS_LETTERS) : NormalizeCurrencyCode(currency)}`;
