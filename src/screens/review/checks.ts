/**
 * Checks a request after the slide, and warns people of risks before they sign.
 */
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize, type TranslationKey } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { numberOf } from '#/base/unknown';
import { helpful } from '#/base/within';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { AccountDelete } from '#/ledger/model/transactions/account-delete';
import { AccountSet } from '#/ledger/model/transactions/account-set';
import { OfferCreate } from '#/ledger/model/transactions/offers';
import { Payment } from '#/ledger/model/transactions/payment';
import { TrustSet } from '#/ledger/model/transactions/trust-set';
import { transactionsWithin } from '#/ledger/model/transactions-within';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { errorOf } from '#/ledger/network/reply';
import { isRest } from '#/ledger/network/trust-line-changes';
import { BigNumber } from '#/platform/decimal';
import { BackendService } from '#/services/backend-service';
import { type ConcernName, findFacts, type IntendedPayment, nextConcern } from '#/services/payments/concerns';
import { runChecks } from '#/services/signing/run-checks';
import { Cancelled, checkType, type SigningCheck, type Warning } from '#/services/signing/signing-run';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { checkNumbers, checkSigner } from './network-checks';
import { needsActivation } from './preflight';
import { warning } from './warning';

type Ask = Parameters<SigningCheck>[1];

const logger = LoggerService.createLogger('Review');

/** Refuses to sign with an account that the ledger doesn't know. */
const checkActivation: SigningCheck = async ({ transaction, source, payload }) => {
  if (!needsActivation(payload, transaction)) return;
  const answer = LedgerService.getAccountInfo(source.address);
  const reply = await helpful(answer).catch(() => undefined);
  const isActivated = reply ? errorOf(reply) !== 'actNotFound' : source.balance > 0;
  if (!isActivated) throw new Error(Localize.t('account.selectedAccountIsNotActivatedPleaseChooseAnotherOne'));
};

/**
 * Runs the checks of the transaction's type. They tell whether the ledger would accept it now. If the requester only
 * wants a signature, he decides when to submit it, and the account may own something else by then.
 */
const checkSubmission: SigningCheck = async (accepted, ask) => {
  if (accepted.payload?.shouldSubmit()) await checkType(accepted, ask);
};

const onOwnRisk = (text: string) => warning(text, { title: Localize.t('global.warning') });

/** If the backend doesn't answer in time, the token counts as vetted, so that there is no warning. */
const isVetted = (issuer: string, currency: string): Promise<boolean> =>
  helpful(BackendService.isVettedCurrency(issuer, currency)).catch((failure) => {
    logger.warn('isVettedCurrency', failure);
    return true;
  });

/** Transactions inside another one have the same effects as if they were signed alone, so they are checked, too. */
const warnOfRisks: SigningCheck = ({ transaction, source }, ask) => {
  const all = [transaction, ...transactionsWithin(transaction)];
  return runChecks(
    all.map((each) => (askInOrder: Ask) => warnOfRisk(each, source, askInOrder)),
    ask,
  );
};

async function warnOfRisk(transaction: BaseTransaction, source: Account, ask: Ask): Promise<void> {
  if (transaction instanceof AccountDelete) await ask(deletion());
  if (transaction instanceof AccountSet && transaction.disablesMasterKey) {
    await ask(warning(Localize.t('account.disableMasterKeyWarning')));
  }
  if (transaction instanceof TrustSet) {
    const { Issuer: issuer = '', Currency: currency = '' } = transaction;
    const isKnown = AccountRepository.hasCurrency(source, { issuer, currency }) || (await isVetted(issuer, currency));
    if (!isKnown) await ask(onOwnRisk(Localize.t('asset.addingTrustLineWarning')));
  }
  if (transaction instanceof OfferCreate) {
    const { issuer, currency = '' } = transaction.TakerPays ?? {};
    const isKnown = !issuer || (await isVetted(issuer, currency));
    if (!isKnown) await ask(onOwnRisk(Localize.t('payload.notVettedTokenTradeWarning')));
  }
  const { Destination: address } = transaction._tx;
  if (transaction instanceof Payment) {
    const { DestinationTag: tag, Amount: amount, SendMax, DeliverMin } = transaction;
    // The user gives up a small rest of a token by sending it back. That is safe, even if the issuer is a scam.
    if (amount?.issuer === address && isRest(new BigNumber(amount?.value ?? 0)) && !SendMax) return;
    // A partial payment succeeds if it delivers `DeliverMin`, so the recipient only needs room for that.
    await warnOfRecipient({ address: String(address ?? ''), tag, amount: DeliverMin ?? amount }, ask);
    // Other types send money or tokens, too. Some of them can't have a tag.
  } else if (address) {
    const tag = numberOf(transaction._tx.DestinationTag);
    const accepted: ConcernName[] = 'DestinationTag' in transaction ? [] : ['TAG_REQUIRED'];
    await warnOfRecipient({ address: String(address), tag }, ask, accepted);
  }
}

function deletion(): Warning {
  const { OwnerReserve: ownerReserve } = NetworkService.getNetworkReserve();
  const nativeAsset = NetworkService.getNativeAsset();
  const text = Localize.t('account.deleteAccountWarning', { ownerReserve, nativeAsset });
  return warning(text, { type: 'error', title: Localize.t('global.danger') });
}

/**
 * Texts for risks that people may accept here, because the requester can have a good reason. Other screens call them
 * impossible.
 */
const ownWords: { [Name in ConcernName]?: TranslationKey } = {
  BLACK_HOLE: 'payload.paymentToBlackHoledAccountWarning',
  DISALLOWED_XRP_FLAG: 'payload.paymentToDisallowedNativeAssetWarning',
};

/** Asks about each risk that the ledger or the backend knows of the recipient, one after another. */
async function warnOfRecipient(payment: IntendedPayment, ask: Ask, accepted: ConcernName[] = []): Promise<void> {
  const facts = await findFacts(payment).catch((cause) => {
    throw new Cancelled(Localize.t('send.unableGetRecipientAccountInfoPleaseTryAgain'), { cause });
  });
  const settled = [...accepted];
  for (;;) {
    const concern = nextConcern(payment, facts, settled);
    if (!concern) return;
    const { name, type, text } = concern;
    const key = ownWords[name];
    const details: Partial<Warning> = { type };
    if (name === 'BLACK_HOLE') details.proceed = Localize.t('global.doIt');
    if (name === 'CONFIRMED_SCAM') details.ask = () => askForReason(payment.address);
    await ask(warning(key ? Localize.t(key, { nativeAsset: NetworkService.getNativeAsset() }) : text, details));
    settled.push(name);
    // Nobody can use an account without a key, so it doesn't matter which payments it refuses.
    if (name === 'BLACK_HOLE') settled.push('DISALLOWED_XRP_FLAG');
  }
}

/** Asks why the user wants to pay a known scam. Resolves to `true` if the user goes on. */
function askForReason(destination: string): Promise<boolean> {
  return new Promise((resolve) => {
    const answers = { onContinue: () => resolve(true), onDismissed: () => resolve(false) };
    const question = Navigator.showOverlay(AppScreens.Overlay.FlaggedDestination, { destination, ...answers });
    question.then((isShown) => isShown || resolve(false));
  });
}

export const reviewChecks = [checkActivation, checkSigner, checkNumbers, checkSubmission, warnOfRisks];
