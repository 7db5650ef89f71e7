/**
 * Checks before a payment is signed.
 */
import { Localize } from '#/base/localize';
import type { Validation } from '#/ledger/model/family';
import type { AmountValue } from '#/ledger/model/fields';
import { getNativeAsset, NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { LedgerService } from '#/ledger/network/ledger-service';
import type { LineRecord } from '#/ledger/network/trust-line-record';
import { BigNumber } from '#/platform/decimal';
import type { Payment } from './payment';
import { checkLineBalance, checkNativeBalance, exceeds, fetchLine, isEntered } from './spending';

export const PaymentValidation: Validation<Payment> = async (payment) => {
  const { Account = '', Destination, SendMax, Paths } = payment;
  // The ledger has found these paths for this sender and amount, so the sender can pay.
  if (Paths) return;
  const amount = await checkDelivery(payment);
  const spent = SendMax ?? amount;
  const isReturn = isSameToken(spent, amount) && spent.issuer === Destination;
  await checkSender(spent, Account, isReturn);
};

/** Rejects if the amount can't arrive, whatever asset the sender pays with. Returns the amount otherwise. */
export async function checkDelivery(payment: Payment): Promise<AmountValue> {
  const { Account = '', Destination = '', Amount } = payment;
  if (!isEntered(Amount)) throw new Error(Localize.t('send.pleaseEnterAmount'));
  await checkReceiver(payment.LeastDelivered ?? Amount, Account, Destination);
  return Amount;
}

/** `true` if the holder of the trust line can receive the amount. Even a partial payment needs room for something. */
export function hasRoomFor(value: string, { limit, balance }: Pick<LineRecord, 'limit' | 'balance'>): boolean {
  const room = new BigNumber(limit).minus(balance);
  return room.gt(0) && !exceeds(value, room);
}

/** The receiver's trust line must have room for the tokens. An issuer can always receive its own tokens. */
export async function checkReceiver({ issuer, currency, value }: AmountValue, sender: string, receiver: string) {
  if (!issuer || issuer === receiver) return;
  const line = await LedgerService.getFilteredAccountLine(receiver, { issuer, currency }).catch((cause) => {
    throw new Error(Localize.t('send.unableGetRecipientAccountInfoPleaseTryAgain'), { cause });
  });
  if (!line || (Number(line.limit) === 0 && Number(line.balance) === 0)) {
    throw new Error(Localize.t('send.unableToSendPaymentRecipientDoesNotHaveTrustLine'));
  }
  if (issuer !== sender || hasRoomFor(value, line)) return;
  const values = {
    balance: Localize.formatNumber(line.balance),
    peer_limit: Localize.formatNumber(line.limit),
    available: Localize.formatNumber(BigNumber.max(new BigNumber(line.limit).minus(line.balance), 0)),
  };
  throw new Error(Localize.t('send.trustLineLimitExceeded', values));
}

const isSameToken = (one: AmountValue, other: AmountValue) =>
  one.issuer === other.issuer && one.currency === other.currency;

/** `isReturn` means that the tokens go back to their issuer. The ledger allows that even if they are frozen. */
async function checkSender({ issuer, currency, value }: AmountValue, sender: string, isReturn: boolean) {
  if (currency === getNativeAsset() && !issuer) return checkNativeBalance(sender, value);
  // An issuer can always pay with its own tokens. In `SendMax`, the sender's address means any issuer.
  if (!issuer || issuer === sender) return;
  const line = await fetchLine(sender, { issuer, currency });
  if (!line) return;
  if (line.freeze_peer && !isReturn) {
    const values = { currency: NormalizeCurrencyCode(line.currency) };
    throw new Error(Localize.t('send.trustLineIsFrozenByIssuer', values));
  }
  checkLineBalance(line, value);
}
