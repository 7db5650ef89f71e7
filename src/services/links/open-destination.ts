/**
 * Starts a payment to a destination from outside: on the right network, to be reviewed when the amount is known and to be
 * completed on the Send screen when it isn't.
 */
import { confirm } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import type { ShowArguments } from '#/app/navigation/screens';
import { AppScreens } from '#/base/constants';
import { NetworkType } from '#/base/enums';
import { term } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { Amount } from '#/ledger/codec/types/amount';
import { AmountParser } from '#/ledger/model/amount-parser';
import { Payment } from '#/ledger/model/transactions/payment';
import { checkDelivery } from '#/ledger/model/transactions/payment-validation';
import { ifReachable } from '#/ledger/network/if-reachable';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';
import { AccountService } from '#/services/account-service';
import { openReview } from '#/services/payload/open-review';
import { Payload } from '#/services/payload/payload';
import { findLine, getAvailableAmount, type Token } from '#/services/payments/available-amount';
import type { Account } from '#/storage/models/account';
import { AccountRepository, CoreRepository, NetworkRepository } from '#/storage/repositories';
import { askForTag } from './ask-for-tag';
import type { Destination } from './destination';
import type { Opening, Source } from './open-reading';
import { whileOpening } from './opening-notice';

type Payee = Destination | { payId: string };

export async function prepareDestination(payee: Payee, { makeRoom }: Pick<Source, 'makeRoom'>): Promise<Opening> {
  if (!('payId' in payee) && !(await isOnNetwork(networkMeantBy(payee), makeRoom))) return undefined;
  const token = 'payId' in payee ? undefined : tokenToSend(payee);
  await whileOpening(knowAccounts(token));
  if (AccountRepository.getSpendableAccounts().length === 0) {
    throw new Error(Localize.t('global.noSpendableAccountIsAvailableForSendingPayment'));
  }
  if ('payId' in payee) return () => openSend({ to: payee.payId });

  if (!hasPrice(payee)) {
    const { to, tag, doubtfulTag } = payee;
    return () => openSend({ to, tag, doubtfulTag, token });
  }
  const answer = payee.doubtfulTag === undefined ? payee : await askForTag(payee);
  if (!answer) return undefined;
  const payload = await whileOpening(requestFor({ ...payee, tag: answer.tag }));
  return () => openReview(payload);
}

type ScanResult = NonNullable<ShowArguments<typeof AppScreens.Transaction.Payment>[0]>['scanResult'];
const openSend = (scanResult: ScanResult) => Navigator.push(AppScreens.Transaction.Payment, { scanResult });

/** A price can be paid with others, too. */
function tokenToSend(payee: Destination): Token | undefined {
  const { currency, issuer } = payee;
  return currency && issuer && !hasPrice(payee) ? { currency, issuer } : undefined;
}

/**
 * On a network where the wallet has not been for a while, accounts may have come to money since, or never been seen. They are
 * asked for one after another, until somebody can pay.
 */
async function knowAccounts(token?: Token): Promise<void> {
  const hasPayer = (asset?: Token) =>
    AccountRepository.getSpendableAccounts().some((account) => !asset || findLine(account, asset));
  const accounts = [...AccountRepository.getAccounts()];
  const due = new Set(accounts.map(({ address }) => address));
  const ask = async (some: Account[], isEnough: () => boolean) => {
    for (const { address } of some) {
      if (isEnough()) return;
      if (due.delete(address)) await AccountService.updateAccountsDetails([address]);
    }
  };
  const usual = accounts.filter(({ address }) => address === CoreRepository.getDefaultAccount()?.address);
  const lookUp = async () => {
    await ask(usual, () => usual.every((account) => account.getDetails() !== undefined));
    await ask(AccountRepository.getSignableAccounts(), () => hasPayer(token));
    // The ledger may tell that the key of one of them is good for another.
    await ask(accounts, hasPayer);
  };
  await ifReachable(lookUp).catch(() => undefined);
}

/** Key of the network that is meant: the one in use, unless the text names another one or the asset of another one. */
export function networkMeantBy({
  network,
  currency,
  issuer,
}: Pick<Destination, 'network' | 'currency' | 'issuer'>): string {
  const named = network ?? NetworkService.getNetwork().key;
  if (!currency || issuer) return named;
  const networks = [...NetworkRepository.findAll()].filter(({ nativeAsset }) => nativeAsset.asset === currency);
  const isNamed = networks.some(({ key }) => key === named);
  return (isNamed ? undefined : networks.find(({ type }) => type === NetworkType.Main)?.key) ?? named;
}

/** Money that is meant for another network is lost or worth something else there. */
async function isOnNetwork(key: string, makeRoom: Source['makeRoom']): Promise<boolean> {
  const current = NetworkService.getNetwork();
  if (key === current.key) return true;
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
  // What is open was meant for the network that the app leaves.
  if (!isMeant || !(await makeRoom())) return false;
  await NetworkService.switchNetwork(wanted);
  return true;
}

/** Without it the amount is open. A currency without an issuer says nothing about the network's own asset. */
export const hasPrice = ({ amount, currency, issuer }: Destination): boolean =>
  Boolean(amount && (!currency || issuer || currency === NetworkService.getNativeAsset()));

function amountOf({ amount = '', currency, issuer }: Destination) {
  if (currency && issuer) return { currency, issuer, value: amount };
  return new AmountParser(amount, false).nativeToDrops().toString();
}

/** Rejects what the ledger has no number for, with the words for one that is typed. */
async function checkAmount(payee: Destination, payer: Account): Promise<void> {
  const amount = amountOf(payee);
  try {
    if (typeof amount === 'string') Amount.assertNativeAssetIsValid(amount);
    else Amount.assertIouIsValid(new BigNumber(amount.value));
  } catch (cause) {
    if (typeof amount !== 'string') {
      throw new Error(Localize.t('global.amountCannotBeRead', { amount: term(amount.value) }), { cause });
    }
    const spendable = Localize.formatNumber(await getAvailableAmount(payer));
    const currency = NetworkService.getNativeAsset();
    throw new Error(Localize.t('send.theMaxAmountYouCanSendIs', { spendable, currency }), { cause });
  }
}

/** The account in use, unless it is only there to be looked at. */
function findPayer(): Account | undefined {
  const usual = CoreRepository.getDefaultAccount();
  return usual && AccountRepository.isSignable(usual) ? usual : AccountRepository.getSpendableAccounts()[0];
}

async function requestFor(payee: Destination): Promise<Payload> {
  const { to, tag, invoiceid } = payee;
  const account = findPayer();
  if (!account) throw new Error(Localize.t('global.noSpendableAccountIsAvailableForSendingPayment'));
  await checkAmount(payee, account);
  const payment = new Payment({
    Account: account.address,
    Destination: to,
    Amount: amountOf(payee),
    ...(tag !== undefined && { DestinationTag: tag }),
    ...(invoiceid && { InvoiceID: invoiceid }),
  });
  // What it costs, and in what, is chosen in the review: a payer who holds little of the token may pay with another.
  await checkDelivery(payment);
  return Payload.build(payment.JsonForSigning, undefined, true, true);
}
