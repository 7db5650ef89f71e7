/**
 * Checks the values in the summary again, because they may be a day old. This happens when the user comes back to the
 * app, and once more after the slide, before anything is signed.
 */
import { Prompt, Toast } from '#/app/dialogs';
import { Localize, type TranslationKey } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { helpful } from '#/base/within';
import type { BigNumber } from '#/platform/decimal';
import { nativeAmount } from '#/screens/components/native-amount';
import type { Rate } from '#/screens/components/use-currency-rate';
import { askAbout } from '#/screens/payments/destination/check-recipient';
import { findFacts, type IntendedPayment, nextConcern, type RecipientFacts } from '#/services/payments/concerns';
import { hasRisen, worthText } from '#/services/payments/worth';
import type { SendSession } from './send-session';

/** The values on the screen, and how to get new ones. */
export interface Shown {
  /** The price of the native asset. */
  rate?: Rate;
  /** Resolves with the cost in drops, including the service fee. */
  renewCost: () => Promise<BigNumber>;
}

const logger = LoggerService.createLogger('Send');

interface Prices {
  rate?: Rate;
  /** The fee of the token's issuer, in percent. */
  issuerFee: number;
  /** In drops, including the service fee. */
  cost: BigNumber;
}

/**
 * Returns `undefined` when the cost is still high enough, and nothing has become noticeably worse for the payer.
 * Otherwise returns a function that asks the user about it, and resolves with `true` when he wants to go on. Call it
 * when the form can change again.
 */
export async function findNews(
  session: SendSession,
  { rate, renewCost }: Shown,
): Promise<(() => Promise<boolean>) | undefined> {
  const { issuerFee = 0, cost, typedAt } = session;
  const knownRate = typedAt ?? rate;
  const [facts, newIssuerFee, newCost, newRate] = await Promise.all([
    findRecipientFacts(session).catch((failure) => logger.warn('The last look', failure)),
    orKnown(session.findIssuerFee(), issuerFee),
    orKnown(renewCost(), cost),
    // If the rate was unknown, people haven't seen a worth that could change.
    knownRate?.rate ? orKnown(renewRate(rate ?? knownRate), knownRate) : undefined,
  ]);
  if (!facts) {
    return async () => {
      Toast(Localize.t('send.unableGetRecipientAccountInfoPleaseTryAgain'));
      return false;
    };
  }
  const before = { rate: knownRate, issuerFee, cost };
  const now = { rate: newRate, issuerFee: newIssuerFee, cost: newCost };
  if (findLosses(session, before, now).length === 0 && !nextConcernOf(session, facts)) return undefined;
  return () => {
    if (newIssuerFee > issuerFee) session.setIssuerFee(newIssuerFee);
    return agree(session, facts, before, now);
  };
}

/**
 * Asks about the changes, and returns `true` when the user wants to go on. If prices change again while he reads, there
 * is another question.
 */
async function agree(session: SendSession, facts: RecipientFacts, before: Prices, now: Prices): Promise<boolean> {
  const losses = findLosses(session, before, now);
  const question = {
    title: Localize.t('global.pleaseNote'),
    message: losses.join('\n'),
    proceed: Localize.t('global.continue'),
  };
  if (losses.length > 0 && !(await session.confirm(question))) return false;
  // From now on, people mean this worth.
  if (session.typedAt) session.typedAt = now.rate;
  if (!(await heed(session, facts))) return false;
  const since = { ...now, issuerFee: session.issuerFee ?? 0, cost: session.cost };
  return findLosses(session, now, since).length === 0 || agree(session, facts, now, since);
}

/**
 * Lists what has become worse for the payer, one line for each change. If people have typed a worth, a lower one is also
 * worse, because the recipient would get less than they want to pay.
 */
function findLosses({ amount, typedAt }: SendSession, before: Prices, now: Prices): string[] {
  const percentage = (fee: number) => `${Localize.formatNumber(fee)} %`;
  const lines: string[] = [];
  const add = (caption: TranslationKey, from: string, to: string) =>
    lines.push(`${Localize.t(caption)}: ${from} → ${to}`);
  const [past, present] = [before.rate, now.rate];
  if (past && present && (hasRisen(past.rate, present.rate) || (typedAt && hasRisen(present.rate, past.rate)))) {
    const [from, to] = [worthText(amount, past), worthText(amount, present)];
    // A small amount may be worth the same cents as before. People would see no change.
    if (from !== to) add('global.amount', from, to);
  }
  if (now.issuerFee > before.issuerFee) {
    add('global.issuerFee', percentage(before.issuerFee), percentage(now.issuerFee));
  }
  if (now.cost.gt(before.cost)) {
    add('events.txServiceFees', nativeAmount(before.cost), nativeAmount(now.cost));
    lines.push('', Localize.t('payload.feeKeepsRising'));
  }
  return lines;
}

/** Resolves to `undefined` if the new rate is unknown. */
const renewRate = async ({ renew }: Rate) => {
  const newest = await renew();
  return newest.rate ? newest : undefined;
};

/** Returns `known` when no new value comes in time. */
const orKnown = <Value>(answer: Promise<Value | undefined>, known: Value): Promise<Value> =>
  helpful(answer).then(
    (newer) => newer ?? known,
    () => known,
  );

/** Renews the values when the user comes back to the app. The cost and the rate renew themselves. */
export async function refresh(session: SendSession): Promise<void> {
  const { destination } = session;
  const isOpen = () =>
    session.currentStep === 'Summary' && session.destination === destination && !session.standstill.isOn;
  if (!isOpen()) return;
  // Errors can be ignored here, because the check after the slide asks again and reports them.
  const found = await Promise.all([findRecipientFacts(session), session.findIssuerFee()]).catch(() => undefined);
  if (!found || !isOpen()) return;
  const [facts, issuerFee] = found;
  session.setIssuerFee(issuerFee);
  await heed(session, facts);
}

function paymentOf({ destination, amountValue: amount }: SendSession): IntendedPayment {
  if (!destination) throw new Error('Nobody is paid.');
  return { ...destination, amount };
}

const findRecipientFacts = async (session: SendSession) => findFacts(paymentOf(session));

/** Returns the next reason against the payment that the user hasn't accepted yet. */
const nextConcernOf = (session: SendSession, facts: RecipientFacts) =>
  nextConcern(paymentOf(session), facts, session.accepted);

/** Asks about all concerns that are left. Returns `true` when the user wants to pay in spite of them. */
async function heed(session: SendSession, facts: RecipientFacts): Promise<boolean> {
  const { destination, search, standstill } = session;
  for (;;) {
    const concern = nextConcernOf(session, facts);
    if (!concern) return true;
    if (!destination || session.isOver) return false;
    if (concern.name === 'TAG_REQUIRED') {
      Prompt(Localize.t('global.warning'), Localize.t('send.destinationTagIsRequired'));
      return false;
    }
    // `undefined` when the user is being asked already, or when the app has locked before he could answer.
    const isAccepted = await standstill.during(() => askAbout(search, concern, destination));
    if (isAccepted === false) session.backToRecipient();
    if (!isAccepted) return false;
    session.accepted.push(concern.name);
  }
}
