/**
 * What the summary shows may be of yesterday. It is asked for again when the app comes back, and all of it once more at the
 * slide, before anything is signed.
 */
import { Prompt, Toast } from '#/app/dialogs';
import { tell } from '#/app/dialogs/questions';
import { Localize, type TranslationKey } from '#/base/localize';
import { within } from '#/base/within';
import type { BigNumber } from '#/platform/decimal';
import { nativeAmount } from '#/screens/components/native-amount';
import type { Rate } from '#/screens/components/use-currency-rate';
import { askAbout } from '#/screens/payments/destination/check-recipient';
import { type Concern, findFacts, nextConcern } from '#/services/payments/concerns';
import { hasMoved, worthOf } from '#/services/payments/worth';
import type { SendSession } from './send-session';

/** What the screen knows, and how it learns of something newer. */
export interface Shown {
  /** Of the native asset. */
  rate?: Rate;
  /** In drops, with the service fee. */
  renewCost: () => Promise<BigNumber>;
}

/** Seconds. */
const patience = 20;

const percentage = (fee = 0) => `${Localize.formatNumber(fee)} %`;

/** Answers with what the user has to know first, or with nothing when all is as it was. */
export async function lookAgain(session: SendSession, { rate, renewCost }: Shown): Promise<(() => void) | undefined> {
  const { issuerFee, cost, amount } = session;
  try {
    const [concern, newIssuerFee, newCost, newRate] = await Promise.all([
      learn(findConcern(session), 'send.unableGetRecipientAccountInfoPleaseTryAgain'),
      learn(session.findIssuerFee(), 'send.unableToSetFeesPleaseTryAgain'),
      learn(renewCost(), 'send.unableToSetFeesPleaseTryAgain'),
      // Nobody has read a worth that nobody knew.
      rate?.rate ? rate.renew() : undefined,
    ]);
    const isOtherPrice = rate && newRate && hasMoved(rate.rate, newRate.rate);
    const worthAt = (price: Rate) => `~${price.code} ${Localize.formatNumber(worthOf(amount, price.rate), 2)}`;
    const changes: [caption: TranslationKey, before: string, now: string][] = [];
    if (isOtherPrice && newRate.rate) changes.push(['global.amount', worthAt(rate), worthAt(newRate)]);
    if (newIssuerFee !== issuerFee) changes.push(['global.issuerFee', percentage(issuerFee), percentage(newIssuerFee)]);
    if (!newCost.eq(cost)) changes.push(['events.txServiceFees', nativeAmount(cost), nativeAmount(newCost)]);
    if (!isOtherPrice && !concern && changes.length === 0) return undefined;
    return async () => {
      session.setIssuerFee(newIssuerFee);
      const lines = changes.map(([caption, before, now]) => `${Localize.t(caption)}: ${before} → ${now}`);
      if (lines.length > 0) await tell(Localize.t('global.pleaseNote'), lines.join('\n'));
      await heed(session, concern);
    };
  } catch (failure) {
    return () => Toast((failure as Error).message);
  }
}

/** Rejects with words for the user. */
function learn<T>(answer: Promise<T>, complaint: TranslationKey): Promise<T> {
  const words = Localize.t(complaint);
  return within(patience, answer, words).catch((cause) => {
    throw new Error(words, { cause });
  });
}

/** For the moment in which the app comes back. Fees and prices renew themselves. */
export async function refresh(session: SendSession): Promise<void> {
  const { destination } = session;
  const isOpen = () =>
    session.currentStep === 'Summary' && session.destination === destination && !session.standstill.isOn;
  if (!isOpen()) return;
  // The slide asks again, and says what nobody could tell.
  const found = await Promise.all([findConcern(session), session.findIssuerFee()]).catch(() => undefined);
  if (!found || !isOpen()) return;
  const [concern, issuerFee] = found;
  session.setIssuerFee(issuerFee);
  await heed(session, concern);
}

/** What speaks against the payment, and wasn't known when its recipient was chosen. */
async function findConcern({ destination, amountValue: amount, accepted }: SendSession): Promise<Concern | undefined> {
  if (!destination) return undefined;
  const payment = { ...destination, amount };
  return nextConcern(payment, await findFacts(payment), accepted);
}

async function heed(session: SendSession, concern?: Concern): Promise<void> {
  const { destination, search, standstill } = session;
  if (!concern || !destination || session.isOver) return;
  if (concern.name === 'TAG_REQUIRED') {
    Prompt(Localize.t('global.warning'), Localize.t('send.destinationTagIsRequired'));
    return;
  }
  // Nothing when it is being asked already.
  const isAccepted = await standstill.during(() => askAbout(search, concern, destination));
  if (isAccepted) session.accepted.push(concern.name);
  if (isAccepted === false) session.backToRecipient();
}
