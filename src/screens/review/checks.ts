/**
 * What speaks against a request between the slide and the signature.
 */
import { Toast } from '#/app/dialogs';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { AccountDelete } from '#/ledger/model/transactions/account-delete';
import { AccountSet } from '#/ledger/model/transactions/account-set';
import { OfferCreate } from '#/ledger/model/transactions/offers';
import { Payment } from '#/ledger/model/transactions/payment';
import { TrustSet } from '#/ledger/model/transactions/trust-set';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { errorOf } from '#/ledger/network/reply';
import { BackendService } from '#/services/backend-service';
import { type AccountAdvisory, ResolverService } from '#/services/resolver-service';
import { Cancelled, type Check, checkType, type Warning } from '#/services/signing/signing-run';
import { AccountRepository } from '#/storage/repositories';

const logger = LoggerService.createLogger('Review');

/** Nobody can sign for an account that the ledger doesn't know. */
const checkActivation: Check = async ({ transaction, source, payload }) => {
  if (payload?.isPseudoTransaction() || payload?.isMultiSign() || transaction.Type === 'Import') return;
  const reply = await LedgerService.getAccountInfo(source.address).catch(() => undefined);
  const isActivated = reply ? errorOf(reply) !== 'actNotFound' : source.balance > 0;
  if (!isActivated) throw new Error(Localize.t('account.selectedAccountIsNotActivatedPleaseChooseAnotherOne'));
};

const checkSubmission: Check = async (accepted, ask) => {
  if (accepted.payload?.shouldSubmit()) await checkType(accepted, ask);
};

/** The safe answer is the one that stands out. */
function warning(text: string, details: Partial<Warning> = {}): Warning {
  const [back, proceed] = [Localize.t('global.cancel'), Localize.t('global.continue')];
  return { type: 'warning', text, back, proceed, ...details };
}

const onOwnRisk = (text: string) =>
  warning(text, { title: Localize.t('global.warning'), back: Localize.t('global.back') });

/** No answer speaks for no warning. */
const isVetted = (issuer: string, currency: string): Promise<boolean> =>
  BackendService.isVettedCurrency(issuer, currency).catch((failure) => {
    logger.warn('isVettedCurrency', failure);
    return true;
  });

const warnOfRisk: Check = async ({ transaction, source }, ask) => {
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
  if (transaction instanceof Payment) {
    const { Destination = '' } = transaction;
    const advisory = await ResolverService.getAccountAdvisoryInfo(Destination).catch(() => {
      Toast(Localize.t('send.unableGetRecipientAccountInfoPleaseTryAgain'));
      throw new Cancelled();
    });
    for (const concern of concernsOf(transaction, advisory)) await ask(concern);
  }
};

function deletion(): Warning {
  const { OwnerReserve: ownerReserve } = NetworkService.getNetworkReserve();
  const nativeAsset = NetworkService.getNativeAsset();
  const text = Localize.t('account.deleteAccountWarning', { ownerReserve, nativeAsset });
  return warning(text, { type: 'error', title: Localize.t('global.danger'), back: Localize.t('global.back') });
}

/** What the ledger and others say about the recipient, the gravest first. */
function concernsOf({ Amount, DeliverMin, DestinationTag }: Payment, advisory: AccountAdvisory): Warning[] {
  const nativeAsset = NetworkService.getNativeAsset();
  const isNative = [Amount, DeliverMin].some((amount) => amount?.currency === nativeAsset && !amount.issuer);
  const { danger, blackHole, disallowIncomingXRP, requireDestinationTag } = advisory;
  const concerns: Warning[] = [];
  if (danger === 'CONFIRMED') {
    const title = Localize.t('global.danger');
    concerns.push(warning(Localize.t('send.destinationIsConfirmedAsScam'), { type: 'error', title }));
  } else if (danger === 'PROBABLE' || danger === 'HIGH_PROBABILITY') {
    concerns.push(warning(Localize.t('send.destinationIsProbableIsScam')));
  }
  if (blackHole) {
    const text = Localize.t('payload.paymentToBlackHoledAccountWarning');
    concerns.push(warning(text, { proceed: Localize.t('global.doIt') }));
  } else if (isNative && disallowIncomingXRP) {
    concerns.push(warning(Localize.t('payload.paymentToDisallowedNativeAssetWarning', { nativeAsset })));
  }
  if (requireDestinationTag && !DestinationTag) {
    concerns.push(warning(Localize.t('send.thisAddressRequiredDestinationTag')));
  }
  return concerns;
}

/** `onInvalid` hears that the backend no longer stands by the request. */
export function reviewChecks(onInvalid: () => void): Check[] {
  const checkRequest: Check = async ({ payload }) => {
    if (!payload || payload.isGenerated()) return;
    await payload.validate().catch((failure) => {
      onInvalid();
      throw failure;
    });
  };
  return [checkRequest, checkActivation, checkSubmission, warnOfRisk];
}
