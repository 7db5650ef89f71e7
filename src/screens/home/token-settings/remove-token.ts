/**
 * Takes a token off an account. The ledger keeps a line that isn't empty, so a rest of it goes back to the issuer first.
 * Each of the two transactions is reviewed by itself.
 */
import { confirm, tell } from '#/app/dialogs/questions';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import type { SignableTransaction } from '#/ledger/model/factory';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { LedgerService } from '#/ledger/network/ledger-service';
import { closeLine, isRest, returnToIssuer, type TokenId } from '#/ledger/network/trust-line-changes';
import { BigNumber } from '#/platform/decimal';
import { Navigation } from '#/platform/navigation';
import { AccountService } from '#/services/account-service';
import { openReview } from '#/services/payload/open-review';
import { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';
import { isPoolToken } from '#/storage/models/trust-line';

type Holder = Pick<Account, 'address' | 'flags'>;

/**
 * What is left of the token on the ledger, if it can be given up. Pools take nothing back by a payment. "gone" when the
 * account has no line any more: the ledger may have closed it with the last payment, or another device.
 */
export async function findRest({ address }: Holder, token: TokenId): Promise<BigNumber | 'gone' | undefined> {
  try {
    const line = await LedgerService.getFilteredAccountLine(address, token);
    if (!line) return 'gone';
    const balance = new BigNumber(line.balance);
    const isReturnable = balance.isZero() || !isPoolToken(token.currency);
    return isRest(balance) && isReturnable ? balance : undefined;
  } catch {
    return undefined;
  }
}

/** The transaction that comes next on the way. */
interface Step {
  request: Record<string, unknown>;
  /** That it sends back. When there is none, it closes the line. */
  rest: BigNumber;
}

/** Asks the ledger. Gives nothing when the token can't be removed, or not now. */
export async function findStep(account: Holder, token: TokenId): Promise<Step | 'gone' | undefined> {
  const rest = await findRest(account, token);
  if (!rest || rest === 'gone') return rest;
  const request = rest.isZero()
    ? closeLine(account.address, token, account.flags?.defaultRipple === true)
    : await returnToIssuer(account.address, token, rest.toFixed()).catch(() => undefined);
  return request && { request, rest };
}

/**
 * Answers whether the token is gone, and nothing when people have turned to something else on the way. `leave` is awaited
 * before anything takes the place of the token's card.
 */
export async function removeToken(
  account: Holder,
  token: TokenId,
  step: Step | 'gone' | undefined,
  leave: () => Promise<unknown>,
): Promise<boolean | undefined> {
  if (!step) return fail('asset.failedRemove');
  if (step === 'gone') {
    await leave();
    // The list of tokens may not have heard of that yet.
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
    return stay.aborted ? undefined : removeToken(account, token, next, leave);
  }
  // More of the token may have arrived meanwhile.
  return fail('asset.unableToRemoveAssetNotInDefaultState');
}

/** Gives the transaction once it has succeeded. One that may still succeed was explained by the review. */
async function review(request: Record<string, unknown>): Promise<SignableTransaction | undefined> {
  const transaction = await new Promise<SignableTransaction | undefined>((resolve, reject) => {
    const callbacks = { onResolve: resolve, onClose: () => resolve(undefined) };
    openReview(Payload.build(request), callbacks).catch(reject);
  });
  const outcome = transaction?.FinalResult.outcome;
  if (outcome === 'failed') await fail('asset.failedRemove');
  return outcome === 'succeeded' ? transaction : undefined;
}

const ask = (title: string, message: string, values?: Record<string, string>) =>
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

async function fail(message: string): Promise<false> {
  await tell(Localize.t('global.error'), Localize.t(message));
  return false;
}
