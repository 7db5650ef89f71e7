/**
 * Starts a payment to a recipient from a link or code, on the right network. Without an amount, people fill in the
 * payment on the Send screen. Otherwise, or if they lack the token that is asked for, the review opens, which finds
 * other ways to pay.
 */
import { confirm } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import type { ShowArguments } from '#/app/navigation/screens';
import { AppScreens } from '#/base/constants';
import { NetworkType } from '#/base/enums';
import { term } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { LONGEST_WAIT } from '#/base/within';
import { Amount } from '#/ledger/codec/types/amount';
import { AmountParser } from '#/ledger/model/amount-parser';
import { TOKEN_DIGITS } from '#/ledger/model/monetary';
import { Payment } from '#/ledger/model/transactions/payment';
import { checkDelivery, checkReceiver } from '#/ledger/model/transactions/payment-validation';
import { ifReachable } from '#/ledger/network/if-reachable';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';
import { AccountService } from '#/services/account-service';
import { openReview } from '#/services/payload/open-review';
import { Payload } from '#/services/payload/payload';
import { canPayWith, getAvailableAmount } from '#/services/payments/available-amount';
import type { Account } from '#/storage/models/account';
import type { TokenId } from '#/storage/models/currency';
import { AccountRepository, CoreRepository, NetworkRepository } from '#/storage/repositories';
import { askForTag } from './ask-for-tag';
import type { Destination } from './destination';
import type { Opening, Source } from './open-reading';
import { whileOpening } from './opening-notice';

type Payee = Destination | { payId: string };

export async function prepareDestination(payee: Payee, { makeRoom }: Pick<Source, 'makeRoom'>): Promise<Opening> {
  if (!('payId' in payee) && !(await goToNetwork(networkMeantBy(payee), makeRoom))) return undefined;
  const token = 'payId' in payee ? undefined : tokenToSend(payee);
  await whileOpening(knowAccounts(token));
  if (!hasPayer()) {
    const isKnown = AccountRepository.getAccounts().every((account) => account.getDetails());
    const reason = isKnown ? 'global.noSpendableAccountIsAvailableForSendingPayment' : 'account.unableGetAccountInfo';
    throw new Error(Localize.t(reason));
  }
  if ('payId' in payee) return () => openSend({ to: payee.payId });

  if (!needsReview(payee)) {
    const { to, tag, doubtfulTag, invoiceid } = payee;
    return () => openSend({ to, tag, doubtfulTag, invoiceid, token });
  }
  const answer = payee.doubtfulTag === undefined ? payee : await askForTag(payee);
  if (!answer) return undefined;
  const payload = await whileOpening(requestFor({ ...payee, tag: answer.tag }));
  return () => openReview(payload);
}

type ScanResult = NonNullable<ShowArguments<typeof AppScreens.Transaction.Payment>[0]>['scanResult'];
const openSend = (scanResult: ScanResult) => Navigator.push(AppScreens.Transaction.Payment, { scanResult });

/** Returns the token that the Send screen selects. If the amount is known, people choose in the review how to pay. */
function tokenToSend(payee: Destination): TokenId | undefined {
  const { currency, issuer } = payee;
  return currency && issuer && !hasPrice(payee) ? { currency, issuer } : undefined;
}

const hasPayer = (token?: TokenId) =>
  AccountRepository.getSpendableAccounts().some((account) => canPayWith(account, token));

/**
 * `false` if people fill in the payment on the Send screen. There, they can only send what they have. If they have none
 * of the token, they fill in the amount in the review, which finds other ways to pay.
 */
export function needsReview(payee: Destination): boolean {
  const token = tokenToSend(payee);
  return hasPrice(payee) || (token !== undefined && !hasPayer(token));
}

/**
 * Refreshes the accounts on a network that the wallet hasn't used for a while, because they may have received money
 * since. Stops as soon as one of them can pay.
 */
async function knowAccounts(token?: TokenId): Promise<void> {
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
    // The ledger may show that the key of one account can sign for another one.
    await ask(accounts, hasPayer);
  };
  // Without the ledger's answer, the wallet may seem to have no money.
  await ifReachable(lookUp, LONGEST_WAIT).catch(() => undefined);
}

/**
 * Returns the key of the network that the text means. Without a network or a network's native asset in the text, it is
 * the present one.
 */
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

/**
 * Switches to this network if the user agrees. Returns whether the app is on it. Money on a wrong network would be lost
 * or worth something else.
 */
async function goToNetwork(key: string, makeRoom: Source['makeRoom']): Promise<boolean> {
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
  // The open screens belong to the network that the app leaves, so they are closed.
  if (!isMeant || !(await makeRoom())) return false;
  await NetworkService.switchNetwork(wanted);
  return true;
}

/** `false` if people have to enter the amount. A currency without an issuer is no price in the network's own asset. */
const hasPrice = ({ amount, currency, issuer }: Destination): boolean =>
  Boolean(amount && (!currency || issuer || currency === NetworkService.getNativeAsset()));

/**
 * The value of a token is empty if people have to enter it. Amounts are rounded to what the ledger can store, because
 * programs calculate 13.049999999999999 for 3 x 4.35.
 */
function amountOf({ amount = '', currency, issuer }: Destination) {
  if (currency && issuer) {
    return { currency, issuer, value: amount && new BigNumber(amount).precision(TOKEN_DIGITS).toFixed() };
  }
  return new AmountParser(amount, false).nativeToDrops().toString();
}

/** Rejects amounts that the ledger can't store, with the same messages as for a typed amount. */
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

/** Returns the present account, unless it is read-only. */
function findPayer(): Account | undefined {
  const usual = CoreRepository.getDefaultAccount();
  return usual && AccountRepository.isSignable(usual) ? usual : AccountRepository.getSpendableAccounts()[0];
}

async function requestFor(payee: Destination): Promise<Payload> {
  const { to, tag, invoiceid, amount, currency = '', issuer } = payee;
  const account = findPayer();
  if (!account) throw new Error(Localize.t('global.noSpendableAccountIsAvailableForSendingPayment'));
  if (amount) await checkAmount(payee, account);
  const payment = new Payment({
    Account: account.address,
    Destination: to,
    Amount: amountOf(payee),
    ...(tag !== undefined && { DestinationTag: tag }),
    ...(invoiceid && { InvoiceID: invoiceid }),
  });
  // People choose in the review which asset they pay with, so the payer may have little of this token.
  if (amount) await checkDelivery(payment);
  else await checkReceiver({ currency, issuer, value: '0' }, account.address, to);
  return Payload.build(payment.JsonForSigning, undefined, true, true);
}
