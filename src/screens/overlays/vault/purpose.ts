/**
 * What the vault's panels say that they sign.
 */
import { readableName } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { Truncate } from '#/base/strings';
import type { Participant } from '#/ledger/model/explanation';
import { ExplainerFactory } from '#/ledger/model/factory';
import type { AmountValue } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { InstanceTypes } from '#/ledger/model/types';
import type { VaultRequest } from '#/services/signing/signature';

type Request = Pick<VaultRequest, 'account' | 'transaction'>;

const ADDRESS_LETTERS = 16;

export function recipientOf({ transaction, account }: Request): Participant | undefined {
  const { end } = ExplainerFactory.fromInstance(transaction, account).getParticipants();
  return end?.address === account.address ? undefined : end;
}

/**
 * In one line: what is done, what it costs and who gets it, such as "Payment: 40 XRP · Shop". Each detail keeps its own
 * reading direction.
 */
export function purposeOf(request: Request, name?: string): string {
  const { transaction, account } = request;
  const explainer = ExplainerFactory.fromInstance(transaction, account);
  const { factor: amounts = [] } = explainer.getMonetaryDetails();
  const amount = amounts.find(({ action }) => action !== 'INC') ?? amounts[0];
  const { address = '' } = recipientOf(request) ?? {};
  const who = transaction.InstanceType === InstanceTypes.PseudoTransaction ? transaction.RequestedBy : name;
  const details = [amount && amountText(amount), readableName(who ?? '') || Truncate(address, ADDRESS_LETTERS)]
    .filter(Boolean)
    .map((detail) => `\u2068${detail}\u2069`)
    .join(' · ');
  return [readableName(explainer.getEventsLabel()), details].filter(Boolean).join(': ');
}

const amountText = ({ value, currency, mpt_issuance_id: id }: AmountValue): string =>
  `${Localize.formatNumber(value, 0, false)} ${id ? Truncate(id, ADDRESS_LETTERS) : NormalizeCurrencyCode(currency)}`;
