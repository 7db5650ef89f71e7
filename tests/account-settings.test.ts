/**
 * Changes of accounts: names, order, passwords, encryption, removal. No key may get lost.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Account } from '#/storage/models/account';
import type { Fields } from '#/storage/models/fields';
import { accounts, type KnownAccount } from '../sandbox/fixtures/accounts';
import { signFor } from '../sandbox/ledger/signer';
import { failNextUpdate } from './support/accounts';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { type Secret, watchForLeaks } from './support/leak-sweep';
import { passcode } from './support/new-user';
import { pressUntil } from './support/press-until';
import { awaitToast } from './support/toast';
import { wallets } from './support/wallet';

/**
 * One server stands behind every test of this document. Besides the app, it offers a backend whose
 * calls can be read or made to fail, and a ledger that takes transactions.
 */
const app = serveInside();
const open = wallets(app, openBrowser());

/**
 * Picks two fields, because these objects are spread into the records given to `openList`.
 * Whatever else a fixture holds would otherwise end up in the stored account.
 */
const known = ({ address, seed }: KnownAccount) => ({ address, seed });
const alice = known(accounts.alice);
const bob = known(accounts.bob);
const shop = known(accounts.shop);
const oldPassword = 'Correct horse 9 battery!';
const newPassword = 'Another 7 long sentence?';
const numbers = ['399150', '474506', '009147', '088773', '432160', '282843', '253738', '605430'];

/**
 * Hidden matches are dropped because Playwright refuses to tap a locator that matches several
 * elements, and a view below the current one may hold the same test id.
 */
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
/**
 * The name has to match exactly. Playwright otherwise accepts parts of a name, so "Back" would
 * also find "Back up".
 */
const answer = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).tap();
/**
 * Matches a part of the name on purpose. The button of a row also contains its current value, as
 * in "Access level" with "Read only", and has to be found whatever that value is.
 */
const row = (page: Page, label: string) => page.getByRole('button', { name: label }).filter({ visible: true });

/**
 * `seed` and `password` decide how the account is stored but are taken out of the record
 * beforehand. Without a `seed` the account becomes read-only, and a `password` then has no effect.
 */
interface Seeded extends Fields<Account> {
  seed?: string;
  /** Protects the account instead of the app's passcode. */
  password?: string;
}

/** Opens the wallet with these accounts, and shows their list. */
async function openList(...seeded: Seeded[]) {
  // Assigned within `prepare`, which has to run before `findLeaks` is used. The compiler can't see
  // that order, hence the `!`.
  let leaks!: ReturnType<typeof watchForLeaks>;
  const page = await open({
    permissions: ['notifications', 'clipboard-read', 'clipboard-write'],
    expected: /Failed to load resource/,
    // The watch starts on the fresh page, before the seeding below handles any secret. Started
    // later, it could miss a leak that happens meanwhile.
    prepare: async (fresh) => {
      leaks = watchForLeaks(fresh);
    },
  });
  // This function runs in the page and can't reach variables of the test, so the accounts are
  // handed over as an argument.
  await page.evaluate(async (seeded) => {
    const { AccountLib, AccountRepository, CoreRepository, Navigator } = window.inside;
    // The position in the call becomes the `order`. For example, Alice with a seed, followed by
    // Bob with an address alone, gives order 0 with Full and Passcode, then order 1 with Readonly
    // and None.
    for (const [order, { seed, password, ...record }] of seeded.entries()) {
      const key = seed ? AccountLib.derive.familySeed(seed).keypair : undefined;
      const encryptionLevel = password ? 'Passphrase' : 'Passcode';
      const access = key
        ? ({ accessLevel: 'Full', encryptionLevel } as const)
        : ({ accessLevel: 'Readonly', encryptionLevel: 'None' } as const);
      // `record` is spread last, so a field given by a test wins over the derived ones. The
      // private key is passed separately, together with the key that encrypts it: the account's
      // own password, or else the passcode from the settings.
      await AccountRepository.add(
        { order, ...access, publicKey: key?.publicKey, ...record },
        key?.privateKey,
        password ?? CoreRepository.getSettings().passcode,
      );
    }
    // The first account becomes the default. This runs before the list is pushed, so the list
    // opens with accounts and default already in place.
    CoreRepository.saveSettings({ account: AccountRepository.getAccounts()[0] });
    await Navigator.push('app.Account.List');
  }, seeded);
  const findLeaks = (...secrets: Secret[]) => leaks.find(secrets);
  return { page, findLeaks };
}

/**
 * Needs the account list on screen, and not while it is being sorted, because "Edit" has to be
 * there to tap.
 */
async function openSettings(page: Page, { address }: { address: string }): Promise<void> {
  await shown(page, `account-${address}`).getByText('Edit').tap();
  await shown(page, 'account-settings-view').waitFor();
}

/**
 * Copies the fields into plain objects inside the page, since only serializable values come back
 * from `evaluate`. The result follows `order`, so a test can check the sorting by comparing
 * arrays.
 */
const stored = (page: Page) =>
  page.evaluate(() => {
    const { AccountRepository, CoreRepository } = window.inside;
    return [...AccountRepository.getAccounts().sorted('order')].map(({ address, label, accessLevel, hidden }) => ({
      ...{ address, label, accessLevel, hidden },
      isDefault: CoreRepository.getDefaultAccount()?.address === address,
    }));
  });

/** Returns `true` if `key` opens the secret of the account. Without `key`, the app's passcode is used. */
const opens = (page: Page, { address, seed }: { address: string; seed?: string }, key?: string) =>
  page.evaluate(
    async ([address, seed = '', key]) => {
      // Opening alone isn't enough: the secret must equal the private key derived from `seed`, so
      // a vault that holds a wrong key counts as a failure too. If nothing opens, `secret` is
      // undefined and the seed isn't derived at all.
      const { AccountLib, AccountRepository, CoreRepository, Vault } = window.inside;
      const { publicKey = '' } = AccountRepository.findOne({ address }) ?? {};
      const secret = await Vault.open(publicKey, key ?? CoreRepository.getSettings().passcode ?? '');
      return secret !== undefined && secret === AccountLib.derive.familySeed(seed).keypair.privateKey;
    },
    [address, seed, key] as const,
  );

async function typePasscode(page: Page): Promise<void> {
  // The keys go to whatever has the focus. Typed before the prompt is there, they would be lost or
  // land in another view.
  await page.getByText('Please enter your passcode').waitFor();
  await page.keyboard.type(passcode);
}

/**
 * Reads the log anew on each call, so that it can be polled until a request has arrived.
 */
const toldOf = (address: string) =>
  app.backend.log
    .filter(({ call, body }) => call === 'POST /private-account-info' && body.account === address)
    .map(({ body }) => body);

test('accounts can be named, sorted, hidden and removed, and one of them always stays visible', async () => {
  const { page } = await openList(
    { ...alice, label: 'Everyday' },
    { address: bob.address, label: 'Bob' },
    { address: shop.address, label: 'Shop' },
  );
  await shown(page, 'reorder-button').tap();
  // While accounts are being sorted, a press doesn't open them.
  await shown(page, `account-${shop.address}`).tap();
  // The tap has picked Shop, and each press moves it up by one: Everyday, Bob, Shop becomes
  // Everyday, Shop, Bob and then Shop, Everyday, Bob.
  await page.keyboard.press('ArrowUp');
  await page.keyboard.press('ArrowUp');
  await expect.poll(async () => (await stored(page)).map(({ label }) => label)).toEqual(['Shop', 'Everyday', 'Bob']);
  await pressUntil(shown(page, 'reorder-button'), shown(page, `account-${alice.address}`).getByText('Edit'));

  await openSettings(page, alice);
  // Each label comes with the text that must appear after saving. 65 characters are one too many
  // and lead to a message, blanks leave "Everyday" in place, and the last label is accepted.
  for (const [text, outcome] of [
    ['x'.repeat(65), 'Account label cannot be more than 64 characters!'],
    ['  ', 'Everyday'],
    ['Mine, all mine', 'Mine, all mine'],
  ] as const) {
    await pressUntil(row(page, 'Account label'), page.getByRole('textbox'));
    await page.getByRole('textbox').fill(text);
    await answer(page, 'Save');
    await page.getByText(outcome, { exact: true }).filter({ visible: true }).waitFor();
    if (text.length > 64) await answer(page, 'OK');
  }
  // The backend may hear the same name several times, so duplicates are removed. The exact
  // comparison also shows that neither the long label nor the blank one was sent.
  await expect
    .poll(() => [...new Set(toldOf(alice.address).map(({ name }) => name))].toSorted())
    .toEqual(['Everyday', 'Mine, all mine']);

  const hidden = page.getByRole('switch', { name: 'Hidden' });
  const push = page.getByRole('switch', { name: 'Transaction Push Notifications' });
  await expect.poll(() => push.isEnabled()).toBe(true);
  // Set up after the labels have arrived at the backend, so that the failure hits the request of
  // the switch. The switch must then return to off and be usable again, and the second tap gets
  // through.
  app.backend.failNext({ call: 'POST /private-account-info', status: 500 });
  await push.tap();
  await awaitToast(page, 'Unexpected error occurred.');
  await expect.poll(() => push.isEnabled()).toBe(true);
  await expect.poll(() => push.isChecked()).toBe(false);
  await push.tap();
  await expect.poll(() => toldOf(alice.address)).toContainEqual(expect.objectContaining({ push: true }));

  await hidden.tap();
  await expect.poll(() => hidden.isChecked()).toBe(true);
  await answer(page, 'Back');
  await shown(page, `account-${alice.address}`).getByText('Hidden').waitFor();
  await openSettings(page, bob);
  await hidden.tap();
  await expect.poll(() => hidden.isChecked()).toBe(true);
  await answer(page, 'Back');
  // Alice and Bob are hidden by now, which leaves Shop as the last visible account. Hiding it has
  // to be refused.
  await openSettings(page, shop);
  await hidden.tap();
  await page.getByText('At least one account should be visible.').waitFor();
  await answer(page, 'OK');

  // A read-only account is removed without the passcode. It was the only visible one, so another one becomes visible.
  await shown(page, 'remove-button').tap();
  await answer(page, "Yes, I'm sure");
  await shown(page, 'account-list-view').waitFor();
  await expect
    .poll(() => stored(page))
    .toEqual([
      { address: alice.address, label: 'Mine, all mine', accessLevel: 'Full', hidden: false, isDefault: true },
      { address: bob.address, label: 'Bob', accessLevel: 'Readonly', hidden: true, isDefault: false },
    ]);
  // The backend has to hear of the removal too: the name is replaced and push is turned off.
  await expect
    .poll(() => toldOf(shop.address))
    .toContainEqual({ account: shop.address, name: '[REMOVED]', push: false });

  // Alice has full access, so her removal asks for the passcode. Bob was hidden and is now the
  // last account, so he must become visible and the default.
  await openSettings(page, alice);
  await shown(page, 'remove-button').tap();
  await answer(page, "Yes, I'm sure");
  await typePasscode(page);
  await expect.poll(() => stored(page)).toMatchObject([{ address: bob.address, hidden: false, isDefault: true }]);
});

test('warns before a key is removed that is the regular key of another account', async () => {
  // Makes Alice's key the regular key of Shop. The ledger is closed before the wallet opens, so
  // that the app finds the setting when it loads the accounts.
  const ledger = app.ledger.node.ledger();
  ledger.submit(signFor(ledger, accounts.shop.seed, { TransactionType: 'SetRegularKey', RegularKey: alice.address }));
  app.ledger.node.closeLedger();
  const { page } = await openList({ ...alice, label: 'Everyday' }, { address: shop.address, label: 'Shop' });
  await shown(page, `account-${alice.address}`).getByText('Regular key for Shop').waitFor();
  await openSettings(page, alice);
  await shown(page, 'remove-button').tap();
  await page.getByRole('dialog').getByText('Regular key for Shop').waitFor();
  await answer(page, 'Cancel');
  // A change to read-only drops the key just as a removal does, so the same warning has to appear
  // on this way.
  await pressUntil(row(page, 'Access level'), shown(page, 'picker-Readonly'));
  await shown(page, 'picker-Readonly').tap();
  await page.getByRole('dialog').getByText('Regular key for Shop').waitFor();
});

test('warns before an account is removed whose secret has no backup', async () => {
  // Stores the secret numbers with the account as one string, eight groups joined by dots:
  // "399150.474506" and so on. The backup further down shows them by row.
  const additionalInfoString = JSON.stringify({ degenMode: numbers.join('.') });
  const { page, findLeaks } = await openList({ ...alice, additionalInfoString });
  await openSettings(page, alice);
  // A locator is looked up at each use, so this one can be defined before the dialog exists and
  // serves for every later warning.
  const warning = page.getByRole('dialog').getByText('You are unprotected');

  const chooseReadOnly = async () => {
    await pressUntil(row(page, 'Access level'), shown(page, 'picker-Readonly'));
    await shown(page, 'picker-Readonly').tap();
  };

  await shown(page, 'remove-button').tap();
  await warning.waitFor();
  await answer(page, 'Back up');
  await typePasscode(page);
  await page.getByText('Secret numbers of row A').waitFor();
  // Leaves the backup at its first step. It doesn't count as done, so the warning is expected
  // again below.
  await shown(page, 'back-button').tap();

  await shown(page, 'account-settings-view').waitFor();
  // Closes the warning without an answer, as a link does that arrives at this moment. The account must stay as it is.
  await chooseReadOnly();
  await warning.waitFor();
  await page.evaluate(() => window.inside.Navigator.dismissTopOverlay());
  await warning.waitFor({ state: 'detached' });

  await chooseReadOnly();
  await warning.waitFor();
  // Accepting the risk isn't the last word: a second question follows. Cancelling there must leave
  // the key in the vault.
  await answer(page, 'I accept the risk');
  await answer(page, 'Cancel');
  expect(await opens(page, alice)).toBe(true);

  await chooseReadOnly();
  await answer(page, 'I accept the risk');
  await answer(page, "Yes, I'm sure");
  // Here both questions are confirmed and the passcode prompt is cancelled. The key must still be
  // there, so nothing may be deleted before the passcode is entered.
  await page.getByText('Please enter your passcode').waitFor();
  await answer(page, 'Cancel');
  expect(await opens(page, alice)).toBe(true);

  await chooseReadOnly();
  await answer(page, 'I accept the risk');
  await answer(page, "Yes, I'm sure");
  await typePasscode(page);
  // Waits until the row shows the new level. Checked right after typing, the vault could still
  // hold the key.
  await row(page, 'Access level').getByText('Read only').waitFor();
  expect(await opens(page, alice)).toBe(false);
  expect(await findLeaks(numbers, `${alice.seed}`)).toEqual([]);
});

interface Passwords {
  current: string;
  next: string;
  again?: string;
}

/**
 * `again` falls back to `next`, so a caller names it just to provoke a mismatch.
 */
async function typePasswords(page: Page, { current, next, again = next }: Passwords): Promise<void> {
  await shown(page, 'current-passphrase-input').fill(current);
  await shown(page, 'passphrase-input').fill(next);
  const repeated = shown(page, 'passphrase-confirm-input');
  // The second field may be locked, and `fill` would wait for it until the timeout. It is
  // therefore skipped unless it can be edited.
  if (await repeated.isEditable()) await repeated.fill(again);
}

test('after a change of the password, encryption or passcode, accounts open with the new key only', async () => {
  const { page, findLeaks } = await openList(alice, { ...bob, password: oldPassword });
  await openSettings(page, bob);
  await row(page, 'Change Password').tap();
  const save = shown(page, 'save-button');
  // Each case shows which check comes first. An empty current password is reported although "weak"
  // is invalid as well, and the wrong current password is reported once the new one is valid and
  // repeated correctly.
  for (const [typed, refusal] of [
    [{ current: '', next: 'weak' }, 'Current Password should not be empty!'],
    [{ current: oldPassword, next: 'weak' }, 'Please enter a valid password'],
    [{ current: oldPassword, next: newPassword, again: oldPassword }, 'Your entered passwords do not match'],
    [{ current: newPassword, next: newPassword }, 'The current entered password is invalid!'],
  ] as const) {
    await typePasswords(page, typed);
    await pressUntil(save, page.getByText(refusal));
    await answer(page, 'OK');
  }
  await typePasswords(page, { current: oldPassword, next: newPassword });
  // Lets the next change of the key fail once. The original function is put back before the error
  // is thrown, so the second attempt runs the real code.
  await page.evaluate(() => {
    const { Vault } = window.inside;
    const { reKey } = Vault;
    Vault.reKey = async () => {
      Vault.reKey = reKey;
      throw new Error('No room on the disk');
    };
  });
  await pressUntil(save, page.getByText('Encrypting...'));
  await page.getByText('Unexpected error occurred.').waitFor();
  await answer(page, 'OK');
  expect(await opens(page, bob, oldPassword)).toBe(true);
  // The fields are still filled after the failure, so pressing save again is enough.
  await pressUntil(save, page.getByText('Encrypting...'));
  await page.getByText('Your account password changed successfully!').waitFor();
  await answer(page, 'OK');
  await answer(page, 'Back');

  // Marks both accounts as encrypted with an old method.
  await page.evaluate(
    (addresses) =>
      Promise.all(
        addresses.map((address) => window.inside.AccountRepository.update({ address, encryptionVersion: 0 })),
      ),
    [alice.address, bob.address],
  );
  await shown(page, 'update-encryption-button').tap();
  // Searches within the migration view, because the account list uses the same test ids.
  const update = ({ address }: { address: string }) =>
    shown(page, 'cipher-migration-view').getByTestId(`account-${address}`).getByText('Update encryption').tap();
  const done = shown(page, 'cipher-migration-view').getByText('Done');
  await update(alice);
  await typePasscode(page);
  await expect.poll(() => done.count()).toBe(1);
  // Bob has his own password, so he is asked for that instead of the passcode. The old password
  // must be refused, which shows that the earlier change holds.
  await update(bob);
  const password = shown(page, 'passphrase-overlay').getByTestId('passphrase-input');
  await password.fill(oldPassword);
  await shown(page, 'authenticate-button').tap();
  await answer(page, 'Try again');
  await password.fill(newPassword);
  await pressUntil(shown(page, 'authenticate-button'), page.getByText('Encrypting...'));
  await expect.poll(() => done.count()).toBe(2);

  // Has to be read before the passcode changes, because the settings hold the new value
  // afterwards. Alice must then open with the new value alone, while Bob's password is unaffected.
  const oldHash = await page.evaluate(() => window.inside.CoreRepository.getSettings().passcode);
  await page.evaluate(() => window.inside.AccountRepository.changePasscode('918273'));
  expect([await opens(page, alice), await opens(page, alice, oldHash)]).toEqual([true, false]);
  expect([await opens(page, bob, newPassword), await opens(page, bob, oldPassword)]).toEqual([true, false]);
  expect(await findLeaks(oldPassword, newPassword, `${alice.seed}`, `${bob.seed}`)).toEqual([]);
});

test.each(['begins', 'is being stored'])(
  'when the page reloads while a change of password %s, one of the two passwords opens the account',
  async (when) => {
    const { page } = await openList({ ...bob, password: oldPassword });
    await page.evaluate((when) => {
      const { Vault } = window.inside;
      const { reKey } = Vault;
      // A reload doesn't stop the running script at once. In the first case the real change
      // therefore starts while the page is already going away; in the second, the reload is
      // requested from the callback that `reKey` runs, after the callback of the app.
      Vault.reKey = async (name, oldKey, newKey, also) => {
        if (when === 'begins') location.reload();
        await reKey(name, oldKey, newKey, () => {
          also?.();
          location.reload();
        });
        // Never resolves, because the next steps of the app could delay the reload.
        return new Promise(() => {});
      };
    }, when);
    await openSettings(page, bob);
    await row(page, 'Change Password').tap();
    // Starts listening before the save, since the reload could otherwise be over before anyone
    // waits for it.
    const reloaded = page.waitForEvent('load');
    await typePasswords(page, { current: oldPassword, next: newPassword });
    await shown(page, 'save-button').tap();
    await reloaded;
    await shown(page, 'tab-Home').waitFor();
    const opening = [await opens(page, bob, oldPassword), await opens(page, bob, newPassword)];
    // Which password wins depends on the moment of the reload, and both outcomes are fine. None
    // would mean a lost key, and two would mean that the old password still works.
    expect(opening.filter(Boolean)).toHaveLength(1);
  },
);

test('a lock during a change of password hides the app, and the change is completed', async () => {
  const { page } = await openList({ ...bob, password: oldPassword });
  await openSettings(page, bob);
  await row(page, 'Change Password').tap();
  await typePasswords(page, { current: oldPassword, next: newPassword });
  await shown(page, 'save-button').tap();
  await page.getByText('Encrypting...').waitFor();
  // Moves the clock of the page ahead by 7,200,000 ms, which is two hours, so that the app locks
  // when it becomes visible again.
  await page.clock.setSystemTime(Date.now() + 7_200_000);
  await page.evaluate(() => {
    for (const value of ['hidden', 'visible']) {
      // `visibilityState` can't be assigned, so it is redefined on the document. Without
      // `configurable`, the second round of the loop would throw.
      Object.defineProperty(document, 'visibilityState', { value, configurable: true });
      document.dispatchEvent(new Event('visibilitychange', { bubbles: true }));
    }
  });
  await shown(page, 'lock-overlay').waitFor();
  // Neither Escape nor going back may close the lock. The passcode typed next is what has to open
  // it.
  for (const key of ['Escape', 'Escape', 'Alt+ArrowLeft']) await page.keyboard.press(key);
  await page.keyboard.type(passcode);
  await page.getByText('Your account password changed successfully!').waitFor();
  await answer(page, 'OK');
  await shown(page, 'account-settings-view').waitFor();
  expect(await opens(page, bob, newPassword)).toBe(true);
});

test.each([
  ['New card', 'Access code'],
  ['Older card', 'Passcode'],
])('%s: the protection can be changed to "%s", and back to a long tap', async (card, protection) => {
  const { page } = await openList();
  await page.getByText('add your first account').filter({ visible: true }).waitFor();
  const hold = () => page.getByRole('dialog').getByRole('button', { name: card }).tap();
  // Builds the label from the question and the kind of protection, for example "Choose a new
  // access code".
  const type = async (question: string) => {
    await page.getByLabel(`${question} ${protection.toLowerCase()}`).fill('2468');
    await answer(page, 'Continue');
  };
  // Not awaited here, because the scan waits for a card and `hold` presents it afterwards.
  // Awaiting it at once would block the test.
  const added = page.evaluate(async (address) => {
    const { AccountRepository, TangemSdk } = window.inside;
    await TangemSdk.startSession();
    const additionalInfoString = JSON.stringify(await TangemSdk.scanCard());
    const kind = { type: 'Tangem', accessLevel: 'Full', encryptionLevel: 'Physical' } as const;
    // No private key is passed, as the key of such an account stays on the card.
    await AccountRepository.add({ address, ...kind, additionalInfoString });
  }, shop.address);
  await hold();
  await added;

  await openSettings(page, shop);
  const security = row(page, 'Card enforced security');
  await security.tap();
  await page.getByRole('radio', { name: protection }).tap();
  const sure = page.getByRole('button', { name: "Yes, I'm sure" });
  await pressUntil(shown(page, 'save-button'), sure);
  await sure.tap();
  // The change is tried three times: the reader is cancelled, then a wrong card is held, then the
  // right one. After the first two it must be possible to save again.
  await page.getByRole('dialog', { name: 'Card reader' }).getByRole('button', { name: 'Cancel' }).tap();
  await pressUntil(shown(page, 'save-button'), sure);
  await sure.tap();
  await page.getByRole('dialog').getByRole('button', { name: 'Small card' }).tap();
  await page.getByText('This is the wrong card.').waitFor();
  await answer(page, 'OK');
  await pressUntil(shown(page, 'save-button'), sure);
  await sure.tap();
  await hold();
  await type('Choose a new');
  // Placed between the two entries of the code, so that the failure hits the update that follows
  // the change of the card.
  await page.evaluate(failNextUpdate);
  await type('Type the new');
  // The card has changed, but the app couldn't store that. Saving again doesn't need the card.
  await page.getByText(/Card security successfully changed.*\s+Unexpected error/).waitFor();
  await answer(page, 'OK');
  await pressUntil(shown(page, 'save-button'), page.getByText('Success', { exact: true }));
  await answer(page, 'OK');
  await security.getByText(protection).waitFor();

  await pressUntil(security, page.getByRole('radio', { name: 'Long Tap' }));
  await page.getByRole('radio', { name: 'Long Tap' }).tap();
  await shown(page, 'save-button').tap();
  // The way back to a long tap asks for the current code once, instead of a new code twice.
  await hold();
  await type('Enter the');
  await answer(page, 'OK');
  await security.getByText('Long Tap').waitFor();
});
