/**
 * Warns people of those who get money or a right by their signature.
 */
import { ask } from '#/app/dialogs/questions';
import { AppScreens } from '#/base/constants';
import { Localize, type TranslationKey } from '#/base/localize';
import type { AmountValue } from '#/ledger/model/fields';
import { getNativeAsset } from '#/ledger/model/monetary';
import { findReceivers } from '#/ledger/model/receivers';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { nativeOutlay } from '#/ledger/model/transactions/highest-outlay';
import type { Receiver } from '#/ledger/model/transactions/outlay';
import { Payment } from '#/ledger/model/transactions/payment';
import { PaymentChannelClaim } from '#/ledger/model/transactions/payment-channels';
import { Remit } from '#/ledger/model/transactions/remit';
import { NetworkService } from '#/ledger/network/network-service';
import { isRest } from '#/ledger/network/trust-line-changes';
import { BigNumber } from '#/platform/decimal';
import {
  type ConcernName,
  findFacts,
  findFactsOfHolder,
  type IntendedPayment,
  nextConcern,
} from '#/services/payments/concerns';
import { runChecks } from '#/services/signing/run-checks';
import { type Ask, Cancelled, type Warning } from '#/services/signing/signing-run';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { warning } from './warning';

/** Something that an address gets. */
interface Gift extends IntendedPayment {
  gets: Receiver['gets'];
  /** Risks that don't count here. */
  accepted: ConcernName[];
  /** `true` if it is sent to the ledger at once. People can't accept what the ledger would refuse. */
  isSubmitted?: boolean;
}

/**
 * Asks about each address once, even if several transactions give it something. `submitted` is the one that is sent to
 * the ledger at once. Those inside it come later, when an earlier one may have created the account, for example.
 */
export async function warnOfReceivers(
  transactions: BaseTransaction[],
  source: Account,
  ask: Ask,
  submitted?: BaseTransaction,
): Promise<void> {
  const found = transactions.map(async (each) =>
    (await giftsOf(each, source)).map((gift) => ({ ...gift, isSubmitted: each === submitted })),
  );
  const gifts = (await Promise.all(found)).flat();
  const addresses = [...new Set(gifts.map(({ address }) => address))];
  const ofAddress = (wanted: string) => gifts.filter(({ address }) => address === wanted);
  await runChecks(
    addresses.map((address) => (askInOrder: Ask) => warnOfReceiver(ofAddress(address), askInOrder)),
    ask,
  );
}

async function giftsOf(transaction: BaseTransaction, source: Account): Promise<Gift[]> {
  if (isSafe(transaction)) return [];
  const amount = arriving(transaction);
  const receivers = await findReceivers(transaction).catch(giveUp);
  return receivers.flatMap(({ address, tag, gets }) => {
    const isOwn = address === source.address || AccountRepository.isSignable({ address });
    const mayHaveTag = 'DestinationTag' in transaction;
    // Nothing is left to ask, so people who claim their own money don't depend on another answer.
    if (isOwn && (gets !== 'money' || !mayHaveTag)) return [];
    const accepted: ConcernName[] = isOwn ? ['PROBABLE_SCAM', 'CONFIRMED_SCAM'] : [];
    if (!mayHaveTag) accepted.push('TAG_REQUIRED');
    // An account without a key is only a risk for those who pay it, or need its signature.
    if (gets === 'thing' || gets === 'right') accepted.push('BLACK_HOLE');
    // A remittance may bring nothing but tokens.
    if (transaction instanceof Remit) accepted.push('DISALLOWED_XRP_FLAG');
    return { address, tag, amount, gets, accepted };
  });
}

/** A remittance also pays the reserves of an account that it creates. */
function arriving(transaction: BaseTransaction): AmountValue | undefined {
  if (transaction instanceof Payment) return transaction.LeastDelivered;
  if (!(transaction instanceof Remit)) return undefined;
  return { currency: getNativeAsset(), value: nativeOutlay(transaction).toFixed() };
}

/**
 * `true` if it doesn't matter who the other side is: the user sends a small rest of a token back to its issuer, or closes
 * a payment channel, which pays nobody but him.
 */
function isSafe(transaction: BaseTransaction): boolean {
  if (transaction instanceof PaymentChannelClaim) return transaction.Balance === undefined;
  if (!(transaction instanceof Payment)) return false;
  const { Destination, Amount, SendMax } = transaction;
  return Amount?.issuer === Destination && isRest(new BigNumber(Amount?.value ?? 0)) && !SendMax;
}

function giveUp(cause: unknown): never {
  throw new Cancelled(Localize.t('send.unableGetRecipientAccountInfoPleaseTryAgain'), { cause });
}

/**
 * Texts for risks that people may accept here, because the requester can have a good reason. Other screens call them
 * impossible.
 */
const wordsFor = (gets: Receiver['gets']): { [Name in ConcernName]?: TranslationKey } => ({
  // A request can have several receivers, so this text names the address.
  PROBABLE_SCAM: 'payload.riskyAccountWarning',
  BLACK_HOLE: gets === 'money' ? 'payload.paymentToBlackHoledAccountWarning' : 'payload.keylessAccountWarning',
  DISALLOWED_XRP_FLAG: 'payload.paymentToDisallowedNativeAssetWarning',
});

const withFacts = async (gift: Gift) => ({
  ...gift,
  facts: await (gift.gets === 'money' ? findFacts(gift).catch(giveUp) : findFactsOfHolder(gift.address)),
});

/** Asks about each risk that the ledger or the backend knows of one address, one after another. */
async function warnOfReceiver(gifts: Gift[], ask: Ask): Promise<void> {
  const settled: ConcernName[] = [];
  for (const { facts, accepted, ...gift } of await Promise.all(gifts.map(withFacts))) {
    for (;;) {
      const concern = nextConcern(gift, facts, [...accepted, ...settled]);
      if (!concern) break;
      const { name, type, text, isFinal } = concern;
      const key = wordsFor(gift.gets)[name];
      if (isFinal && !key && gift.isSubmitted) throw new Error(text);
      const details: Partial<Warning> = { type };
      if (name === 'BLACK_HOLE') details.proceed = Localize.t('global.doIt');
      if (name === 'CONFIRMED_SCAM') details.ask = () => askForReason(gift.address);
      const values = { nativeAsset: NetworkService.getNativeAsset(), address: gift.address };
      await ask(warning(key ? Localize.t(key, values) : text, details));
      settled.push(name);
      // Nobody can use an account without a key, so it doesn't matter which payments it refuses.
      if (name === 'BLACK_HOLE') settled.push('DISALLOWED_XRP_FLAG');
    }
  }
}

/** Asks why the user wants to deal with a known scam. Resolves to `true` if the user goes on. */
async function askForReason(destination: string): Promise<boolean> {
  const isMeant = await ask(AppScreens.Overlay.FlaggedDestination, (answer: (isMeant: boolean) => void) => ({
    destination,
    onContinue: () => answer(true),
    onDismissed: () => answer(false),
  }));
  return isMeant === true;
}
