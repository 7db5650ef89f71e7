/**
 * Checks a request after the slide, and warns people of risks before they sign.
 */
import { Localize, type TranslationKey } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { helpful } from '#/base/within';
import type { Asset } from '#/ledger/model/fields';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { AccountDelete } from '#/ledger/model/transactions/account-delete';
import { AccountSet } from '#/ledger/model/transactions/account-set';
import { AMMDeposit } from '#/ledger/model/transactions/amm';
import { OfferCreate } from '#/ledger/model/transactions/offers';
import { outlayOf } from '#/ledger/model/transactions/outlay';
import { TrustSet } from '#/ledger/model/transactions/trust-set';
import { ownTransactionsWithin } from '#/ledger/model/transactions-within';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { errorOf } from '#/ledger/network/reply';
import { warnOfCost } from '#/screens/components/fee-list/warn-of-cost';
import { BackendService } from '#/services/backend-service';
import { runChecks } from '#/services/signing/run-checks';
import { type Ask, checkValidity, type SigningCheck, type Warning } from '#/services/signing/signing-run';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { checkNumbers, checkSigner } from './network-checks';
import { needsActivation } from './preflight';
import { warnOfReceivers } from './receiver-checks';
import { warning } from './warning';

const logger = LoggerService.createLogger('Review');

/** Refuses to sign with an account that the ledger doesn't know. */
const checkActivation: SigningCheck = async ({ transaction, source, payload }) => {
  if (!needsActivation(payload, transaction)) return;
  const answer = LedgerService.getAccountInfo(source.address);
  const reply = await helpful(answer).catch(() => undefined);
  const isUnknown = reply ? errorOf(reply) === 'actNotFound' : source.balance === 0;
  if (isUnknown) throw new Error(Localize.t('account.selectedAccountIsNotActivatedPleaseChooseAnotherOne'));
};

/**
 * Runs the checks of the transaction's type. They tell whether the ledger would accept it now. If the requester only
 * wants a signature, he decides when to submit it, and the account may own something else by then.
 */
const checkSubmission: SigningCheck = async (accepted, ask) => {
  if (accepted.payload?.shouldSubmit()) await checkValidity(accepted, ask);
};

/** If the backend doesn't answer in time, the token counts as vetted, so that there is no warning. */
const isVetted = async ({ issuer, currency }: Asset): Promise<boolean> =>
  !issuer ||
  helpful(BackendService.isVettedCurrency(issuer, currency)).catch((failure) => {
    logger.warn('isVettedCurrency', failure);
    return true;
  });

async function warnOfTokens(tokens: (Asset | undefined)[], risk: TranslationKey, ask: Ask): Promise<void> {
  const answers = await Promise.all(tokens.map((token) => !token || isVetted(token)));
  if (answers.includes(false)) await ask(warning(Localize.t(risk), { title: Localize.t('global.warning') }));
}

/** Transactions inside another one have the same effects as if they were signed alone, so they are checked, too. */
const warnOfRisks: SigningCheck = ({ transaction, source, payload }, ask) => {
  const submitted = payload?.shouldSubmit() ? transaction : undefined;
  const all = [transaction, ...ownTransactionsWithin(transaction, source.address)];
  return runChecks(
    [
      ...all.map((each) => (askInOrder: Ask) => warnOfRisk(each, source, askInOrder)),
      (askInOrder) => warnOfReceivers(all, source, askInOrder, submitted),
    ],
    ask,
  );
};

async function warnOfRisk(transaction: BaseTransaction, source: Account, ask: Ask): Promise<void> {
  if (transaction instanceof AccountDelete) await ask(deletion());
  if (transaction instanceof AccountSet && transaction.disablesMasterKey) {
    await ask(warning(Localize.t('account.disableMasterKeyWarning')));
  }
  const isNew = ({ issuer = '', currency }: Asset = { currency: '' }) =>
    !AccountRepository.hasCurrency(source, { issuer, currency });
  const held = transaction instanceof TrustSet ? [transaction.LimitAmount] : [];
  await warnOfTokens(held.filter(isNew), 'asset.addingTrustLineWarning', ask);
  // Whoever can issue one token of a pool without limit can buy all of the other one.
  const pooled = transaction instanceof AMMDeposit ? [transaction.Asset, transaction.Asset2] : [];
  const { gets = [], trade } = outlayOf(transaction);
  const isInDoubt = (token?: Asset) => transaction instanceof OfferCreate || isNew(token);
  const traded = [...pooled, ...(trade ? gets : [])].filter(isInDoubt);
  await warnOfTokens(traded, 'payload.notVettedTokenTradeWarning', ask);
}

function deletion(): Warning {
  const { OwnerReserve: ownerReserve } = NetworkService.getNetworkReserve();
  const nativeAsset = NetworkService.getNativeAsset();
  const text = Localize.t('account.deleteAccountWarning', { ownerReserve, nativeAsset });
  return warning(text, { type: 'error', title: Localize.t('global.danger') });
}

export const reviewChecks = [checkActivation, checkSigner, checkNumbers, checkSubmission, warnOfRisks, warnOfCost];
