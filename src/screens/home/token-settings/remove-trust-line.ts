/**
 * Removes a token from an account. The ledger keeps a trust line that isn't empty, so a small rest of the token must go
 * back to the issuer first. People review the two transactions separately.
 */
import { confirm, tell } from '#/app/dialogs/questions';
import { AppScreens } from '#/base/constants';
import { Localize, type TranslationKey } from '#/base/localize';
import { needed } from '#/base/within';
import type { SignableTransaction } from '#/ledger/model/factory';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { LedgerService } from '#/ledger/network/ledger-service';
import { closeLine, isRest, returnToIssuer } from '#/ledger/network/trust-line-changes';
import { BigNumber } from '#/platform/decimal';
import { Navigation } from '#/platform/navigation';
import { AccountService } from '#/services/account-service';
import { awaitReview } from '#/services/payload/open-review';
import { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';
import type { TokenId } from '#/storage/models/currency';
import { isPoolToken } from '#/storage/models/trust-line';

type Holder = Pick<Account, 'address' | 'flags'>;

/** Milliseconds. After this time, the stored balance tells whether people may try to remove the token. */
const ADVICE_PATIENCE = 5000;

/**
 * Returns `undefined` when the balance is too much to be given up. Tokens of a pool can't be sent back, because it
 * refuses payments.
 */
function restOf(balance: BigNumber.Value, { currency }: TokenId): BigNumber | undefined {
  const rest = new BigNumber(balance);
  const isReturnable = rest.isZero() || !isPoolToken(currency);
  return isRest(rest) && isReturnable ? rest : undefined;
}

/**
 * Returns how much of the token is left on the ledger, or `undefined` when that is too much. Returns "gone" when the
 * trust line doesn't exist any more: the ledger may have closed it with the last payment, or people have used another
 * device. Rejects if the ledger doesn't answer.
 */
async function findRest({ address }: Holder, token: TokenId): Promise<BigNumber | 'gone' | undefined> {
  const line = await LedgerService.getFilteredAccountLine(address, token);
  return line ? restOf(line.balance, token) : 'gone';
}

/**
 * Tells whether people may try to remove the token. While the ledger doesn't answer, the stored balance counts. When
 * people try, the ledger is asked again, and decides.
 */
export async function followRemovable(
  account: Holder,
  token: TokenId,
  storedBalance: string,
  tell: (isRemovable: boolean) => void,
): Promise<void> {
  const guess = () => tell(restOf(storedBalance, token) !== undefined);
  const late = setTimeout(guess, ADVICE_PATIENCE);
  await findRest(account, token).then((rest) => tell(rest !== undefined), guess);
  clearTimeout(late);
}

/** The next transaction on the way to the removal. */
interface Step {
  request: Record<string, unknown>;
  /** The amount that the transaction sends back. If it is 0, the transaction closes the trust line. */
  rest: BigNumber;
}

/** Asks the ledger which step comes next. Returns `undefined` when the token can't be removed, or not now. */
export async function findStep(account: Holder, token: TokenId): Promise<Step | 'gone' | undefined> {
  return needed(askForStep(account, token)).catch(() => undefined);
}

async function askForStep(account: Holder, token: TokenId): Promise<Step | 'gone' | undefined> {
  const rest = await findRest(account, token);
  if (!rest || rest === 'gone') return rest;
  const request = rest.isZero()
    ? closeLine(account.address, token, account.flags?.defaultRipple === true)
    : await returnToIssuer(account.address, token, rest.toFixed());
  return { request, rest };
}

/**
 * Returns `true` when the token is removed, and `undefined` when people have left for another screen on the way.
 * `leave` closes the card of the token. It must finish before anything else opens in the card's place.
 */
export async function removeTrustLine(
  account: Holder,
  token: TokenId,
  step: Step | 'gone' | undefined,
  leave: () => Promise<unknown>,
): Promise<boolean | undefined> {
  if (!step) return fail('asset.failedRemove');
  if (step === 'gone') {
    await leave();
    // The list of tokens may still contain the token.
    void AccountService.updateAccountsDetails([account.address]);
    return succeed();
  }
  const { request, rest } = step;
  const hasRest = !rest.isZero();
  const values = { balance: Localize.formatNumber(rest, 0, false), currency: NormalizeCurrencyCode(token.currency) };
  if (hasRest && !(await ask('global.warning', 'asset.trustLineDustRemoveWarning', values))) return false;
  await leave();
  const transaction = await review(request);
  if (!transaction) return false;
  if (transaction.OwnerCountChange(account.address)?.action === 'DEC') return succeed();
  if (hasRest) {
    if (!(await ask('global.success', 'asset.dustAmountRemovedYouCanRemoveTrustLineNow'))) return false;
    const stay = Navigation.untilLeft(AppScreens.TabBar.Home);
    const next = await findStep(account, token);
    return stay.aborted ? undefined : removeTrustLine(account, token, next, leave);
  }
  // The account may have received more of the token meanwhile, so that the trust line still exists.
  return fail('asset.unableToRemoveAssetNotInDefaultState');
}

/**
 * Returns the transaction when it has succeeded. If its result isn't known yet, the review has already told people so.
 */
async function review(request: Record<string, unknown>): Promise<SignableTransaction | undefined> {
  const transaction = await awaitReview(Payload.build(request));
  const outcome = transaction?.FinalResult.outcome;
  if (outcome === 'failed') await fail('asset.failedRemove');
  return outcome === 'succeeded' ? transaction : undefined;
}

const ask = (title: TranslationKey, message: TranslationKey, values?: Record<string, string>) =>
  confirm({
    title: Localize.t(title),
    message: Localize.t(message, values),
    proceed: Localize.t('global.continue'),
    style: 'destructive',
  });

async function succeed(): Promise<true> {
  await tell(Localize.t('global.success'), Localize.t('asset.successRemoved'));
  return true;
}

async function fail(message: TranslationKey): Promise<false> {
  await tell(Localize.t('global.error'), Localize.t(message));
  return false;
}
