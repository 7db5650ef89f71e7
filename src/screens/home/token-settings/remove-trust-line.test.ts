/*
 * Checks the removal of a token from the ledger lookup to the last message, with spies in place of
 * the ledger, the dialogs and the review. `holds` sets the balance that `findStep` reads,
 * `reviewEndsWith` sets how a review ends, and `told` gathers the messages in order. The step goes
 * on to `removeTrustLine`, whose result, messages and calls to `leave` are compared. One test
 * follows the advice for the remove button instead, on a faked clock. A stub must be in place
 * before the call that uses it, and a later stub of the same method replaces its answer.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import type { SignableTransaction } from '#/ledger/model/factory';
import { LedgerService } from '#/ledger/network/ledger-service';
import type { LineRecord } from '#/ledger/network/trust-line-record';
import { dialogs } from '#/platform/dialogs';
import { Navigation } from '#/platform/navigation';
import { AccountService } from '#/services/account-service';
import { findStep, followRemovable, removeTrustLine } from './remove-trust-line';

const account = { address: 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh', flags: undefined };
const token = { issuer: 'rvYAfWj5gh67oV6fW32ZzP3Aw4Eubs59B', currency: 'USD' };

const removed = 'Token has been removed successfully from your account';
let told: string[];

beforeEach(async () => {
  // The expected messages are English texts, so the language must be set before they are compared.
  await Localize.setLocale('en');
  told = [];
  // The user agrees to everything.
  vi.spyOn(dialogs, 'alert').mockImplementation(({ message = '', buttons = [] }) => {
    // Questions are recorded as well as results, so a removal that asks about a small rest has
    // that question at index 0.
    told.push(message);
    buttons.at(-1)?.onPress?.();
  });
});
afterEach(() => vi.restoreAllMocks());

const holds = (balance: string) =>
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockResolvedValue({ balance } as LineRecord);

/**
 * Lets the review end with a transaction that has this `meta`. Without `meta`, the user closes the review. With `null`,
 * it can't be shown at all.
 */
const reviewEndsWith = (meta?: object | null) =>
  vi.spyOn(Navigator, 'showModal').mockImplementation(async (_, ...[props]) => {
    const { payload, onResolve, onClose } = props as {
      payload: { getTransaction(): SignableTransaction };
      onResolve(transaction: SignableTransaction): void;
      onClose(): void;
    };
    if (meta === null) return false;
    if (!meta) onClose();
    else onResolve(Object.assign(payload.getTransaction(), { _meta: meta }));
    return true;
  });

/**
 * The count goes from 3 to the given number. `owning(2)` is a decrease, which `removeTrustLine`
 * takes as a closed line. `owning(3)` is a success that leaves the line in place.
 */
const owning = (OwnerCount: number) => ({
  TransactionResult: 'tesSUCCESS',
  AffectedNodes: [
    {
      ModifiedNode: {
        LedgerEntryType: 'AccountRoot',
        FinalFields: { Account: account.address, OwnerCount },
        PreviousFields: { OwnerCount: 3 },
      },
    },
  ],
});

test.each([
  ['has succeeded', owning(2), true, [removed]],
  [
    'has not closed the line, because more of the token has arrived',
    { TransactionResult: 'tesSUCCESS', AffectedNodes: [] },
    false,
    ['Unable to remove this token, because its TrustLine is not in the default state.'],
  ],
  ['has failed', { TransactionResult: 'tecNO_PERMISSION' }, false, ['Error: the token could not be removed!']],
  ['has no result yet', {}, false, []],
  ['was not signed', undefined, false, []],
  ['could not be reviewed', null, false, []],
])('tells the user the right result of a removal that %s', async (_, meta, isRemoved, messages) => {
  // A balance of 0 leads straight to closing the line, without a question about a rest, so `told`
  // holds nothing but the outcome.
  holds('0');
  reviewEndsWith(meta);
  const leave = vi.fn();
  expect(await removeTrustLine(account, token, await findStep(account, token), leave)).toBe(isRemoved);
  expect(told).toEqual(messages);
  expect(leave).toHaveBeenCalledOnce();
});

test('a token counts as removed when the last payment or another device has closed its trust line', async () => {
  const refresh = vi.spyOn(AccountService, 'updateAccountsDetails').mockResolvedValue();
  // This rest is small enough to go back to the issuer. The owner count then falls from 3 to 2, so
  // the payment itself has closed the line and no second transaction follows.
  holds('0.00005');
  vi.spyOn(LedgerService, 'getAccountInfo').mockResolvedValue({ id: 1, __networkId: 0 });
  reviewEndsWith(owning(2));
  const leave = vi.fn();
  expect(await removeTrustLine(account, token, await findStep(account, token), leave)).toBe(true);
  expect(told.slice(1)).toEqual([removed]);
  expect(refresh).not.toHaveBeenCalled();

  told = [];
  // Without a line, `findStep` returns "gone", which skips the review but refreshes the account's
  // tokens.
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockResolvedValue(undefined);
  expect(await removeTrustLine(account, token, await findStep(account, token), leave)).toBe(true);
  expect(told).toEqual([removed]);
  expect(refresh).toHaveBeenCalledWith([account.address]);
  expect(leave).toHaveBeenCalledTimes(2);

  told = [];
  // `findStep` turns the rejection into `undefined`, so `removeTrustLine` reports a failure
  // instead of throwing.
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockRejectedValue(new Error('No answer'));
  expect(await removeTrustLine(account, token, await findStep(account, token), leave)).toBe(false);
  expect(told).toEqual(['Error: the token could not be removed!']);
});

/**
 * Eight seconds is longer than the five that `followRemovable` waits, so the stored balance is
 * used first and this answer corrects it.
 */
const late = (answer: object) => new Promise((resolve) => setTimeout(() => resolve(answer), 8000));

// Where the node answers, the stored balance points the other way, so the result shows which of
// the two has counted.
test.each<[string, () => Promise<unknown>, stored: string, isRemovable: boolean]>([
  ['holds none', async () => ({ balance: '0' }), '12', true],
  ['holds a lot', async () => ({ balance: '12' }), '0', false],
  ['is gone', async () => undefined, '12', true],
  ['was empty, and the node refuses to answer', async () => Promise.reject(new Error('busy')), '0', true],
  ['was empty, and the node is silent', () => new Promise(() => {}), '0', true],
  ['was full, and the node is silent', () => new Promise(() => {}), '12', false],
  ['was full, and the node answers late', () => late({ balance: '0' }), '12', true],
])('the button for removing a token whose trust line %s', async (_, answer, stored, expected) => {
  // The clock must be faked before `followRemovable` starts its timeout, or advancing the time
  // would not reach it.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockImplementation(answer as () => Promise<undefined>);
  const show = vi.fn();
  // This isn't awaited, because the promise never settles in the rows with a silent node.
  void followRemovable(account, token, stored, show);
  await vi.advanceTimersByTimeAsync(8000);
  expect(show).toHaveBeenLastCalledWith(expected);
});

test.each([
  ['opens', false],
  ['does not open if people have gone to another screen', true],
])('after the rest is sent back, the removal %s', async (_, hasLeft) => {
  const home = AppScreens.TabBar.Home;
  const component = (id: string) => ({ component: { name: 'Page', id } });
  Navigation.registerComponent('Page', () => () => null);
  await Navigation.setRoot({ root: { stack: { id: 'root', children: [component(home)] } } });
  vi.spyOn(LedgerService, 'getAccountInfo').mockResolvedValue({ id: 1, __networkId: 0 });
  holds('0.00005');
  // The first step must be found while the balance is still 0.00005, because the stub below
  // answers the second lookup with 0.
  const step = await findStep(account, token);
  const review = reviewEndsWith(owning(3));
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockImplementation(async () => {
    // Spying again gives the same spy a new ending, so `review` counts both reviews.
    reviewEndsWith(owning(2));
    if (hasLeft) await Navigation.push(home, component('payment'));
    return { balance: '0' } as LineRecord;
  });
  expect(await removeTrustLine(account, token, step, async () => {})).toBe(hasLeft ? undefined : true);
  expect(review).toHaveBeenCalledTimes(hasLeft ? 1 : 2);
  expect(told.includes(removed)).toBe(!hasLeft);
});

test.each([
  ['0.0001', token.currency],
  ['-0.00005', token.currency],
  // The shares of a pool can't be sent back, because a pool refuses payments.
  ['0.00005', '03930D02208264E2E40EC1B0C09E4DB96EE197B1'],
])('does not offer to send back a balance of %s %s', async (balance, currency) => {
  const token = { issuer: account.address, currency };
  holds(balance);
  const review = reviewEndsWith();
  const leave = vi.fn();
  // The balance is refused before `leave` is called, so the card stays open and no review starts.
  expect(await removeTrustLine(account, token, await findStep(account, token), leave)).toBe(false);
  expect(told).toEqual(['Error: the token could not be removed!']);
  expect(leave).not.toHaveBeenCalled();
  expect(review).not.toHaveBeenCalled();
});
