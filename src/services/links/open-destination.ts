/**
 * Starts a payment to a destination from outside: on the right network, to be reviewed when the amount is known and to be
 * completed on the Send screen when it isn't.
 */
import { confirm, tell } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { AmountParser } from '#/ledger/model/amount-parser';
import { Payment } from '#/ledger/model/transactions/payment';
import { checkDelivery } from '#/ledger/model/transactions/payment-validation';
import { NetworkService } from '#/ledger/network/network-service';
import { openReview } from '#/services/payload/open-review';
import { Payload } from '#/services/payload/payload';
import { AccountRepository, CoreRepository, NetworkRepository } from '#/storage/repositories';
import type { Destination } from './destination';
import type { Source } from './open-reading';

type Payee = Destination | { payId: string };

export async function openDestination(payee: Payee, { clearTheWay }: Pick<Source, 'clearTheWay'>): Promise<boolean> {
  if (AccountRepository.getSpendableAccounts().length === 0) {
    const message = Localize.t('global.noSpendableAccountIsAvailableForSendingPayment');
    await tell(Localize.t('global.error'), message);
    return false;
  }
  if ('payId' in payee) {
    await clearTheWay();
    return Navigator.push(AppScreens.Transaction.Payment, { scanResult: { to: payee.payId } });
  }
  if (!(await isOnNetwork(payee.network))) return false;

  const amount = amountOf(payee);
  if (!amount) {
    await clearTheWay();
    const { to, tag, currency, issuer } = payee;
    const token = currency && issuer ? { currency, issuer } : undefined;
    return Navigator.push(AppScreens.Transaction.Payment, { scanResult: { to, tag, token } });
  }
  const payload = await requestFor(payee, amount);
  await clearTheWay(AppScreens.Modal.ReviewTransaction);
  return openReview(payload);
}

/** Money that is meant for another network is lost or worth something else there. */
async function isOnNetwork(key?: string): Promise<boolean> {
  const current = NetworkService.getNetwork();
  if (!key || key === current.key) return true;
  const wanted = NetworkRepository.findOne({ key });
  if (!wanted) throw new Error(Localize.t('payload.payloadForceNetworkError'));
  const isMeant = await confirm({
    title: Localize.t('global.switchNetwork'),
    message: Localize.t('settings.disableDeveloperModeRevertNetworkWarning', {
      currentNetwork: current.name,
      defaultNetwork: wanted.name,
    }),
    proceed: Localize.t('global.continue'),
  });
  if (!isMeant) return false;
  // What they offer was meant for the network that the app leaves.
  while (await Navigator.dismissTopOverlay());
  await NetworkService.switchNetwork(wanted);
  return true;
}

/** Nothing while it is open. A currency without an issuer says nothing about the network's own asset. */
function amountOf({ amount, currency, issuer }: Destination) {
  if (!amount) return undefined;
  if (currency && issuer) return { currency, issuer, value: amount };
  const isNative = !currency || currency === NetworkService.getNativeAsset();
  return isNative ? new AmountParser(amount, false).nativeToDrops().toString() : undefined;
}

async function requestFor({ to, tag, invoiceid }: Destination, amount: string | object): Promise<Payload> {
  const account = CoreRepository.getDefaultAccount();
  if (!account) throw new Error(Localize.t('global.noSpendableAccountIsAvailableForSendingPayment'));
  const payment = new Payment({
    Account: account.address,
    Destination: to,
    Amount: amount,
    ...(tag && { DestinationTag: tag }),
    ...(invoiceid && { InvoiceID: invoiceid }),
  });
  // What it costs, and in what, is chosen in the review: a payer who holds little of the token may pay with another.
  await checkDelivery(payment);
  return Payload.build(payment.JsonForSigning, undefined, true, true);
}
