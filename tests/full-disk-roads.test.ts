/**
 * The disk gets full at some moment on each main road. What people were told is true, and still holds at the next
 * start.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { ScreenId } from '#/app/navigation/screens';
import { accounts } from '../sandbox/fixtures/accounts';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { openLink } from './support/from-outside';
import { fillDisk, makeRoom } from './support/full-disk';
import { serveInside } from './support/inside';
import { passcode, passcodeSteps } from './support/new-user';
import { acceptReview, slide } from './support/sign-review';
import { emptyPage } from './support/storage';
import { wallets } from './support/wallet';

const app = serveInside();
const open = wallets(app, openBrowser());
const { alice, bob, bank } = accounts;
/**
 * `contentsOf` tries these next to `passcode`, so its result names the secret that opens
 * something, whether old or new.
 */
const [newPasscode, oldPassword, newPassword] = ['918273', 'Correct horse 9 battery!', 'Another 7 long sentence?'];

const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const notice = (page: Page) => page.getByText('Kelvo could not save your last changes');
const next = (page: Page) => shown(page, 'next-button').tap();

interface Road {
  /** Goes to the last step. */
  begin(page: Page): Promise<unknown>;
  /**
   * Takes the last step, and returns what tells people that it is done. The app may stop at any moment: `see` then
   * finds the notice in place of what isn't there any more.
   */
  finish(page: Page, see: (sign: Locator) => Locator): Promise<Locator>;
}

/** What the page reports when it can't save. */
const expected = /could not save|disk is full/;

/** For how many transactions of the database there is room before the last step. */
const rooms = [0, 1, 3, 5];
/**
 * Pairs each road with each room, so three roads and four rooms make 12 tests. The tuple begins
 * with the name and the room because the titles of the tests take them in that order.
 */
const rowsOf = <Kind extends Road>(roads: Record<string, Kind>) =>
  Object.entries(roads).flatMap(([name, road]) => rooms.map((room) => [name, room, road] as const));

/** Takes the last step while the disk gets full. Resolves to `true` if people were told that it is done. */
async function finishOnFullDisk(page: Page, { finish }: Road, room: number): Promise<boolean> {
  // The room is counted from here. What `begin` has saved doesn't use it up.
  await fillDisk(page, room);
  // The sign and the notice may both be visible. `first` picks one, because Playwright refuses to
  // wait for a locator that matches several elements.
  const see = (sign: Locator) => sign.or(notice(page)).first();
  const success = await finish(page, see);
  await see(success).waitFor();
  // `isVisible` doesn't wait, so the line above has to. If only the notice came, this is `false`;
  // if both are there, people were told.
  return success.isVisible();
}

/** Starts the app again, with room on the disk. */
async function startAgain(page: Page): Promise<void> {
  // The room has to be there before the start, because an app that starts on a full disk can't
  // open its storage.
  await makeRoom(page);
  if (await notice(page).isVisible()) await button(page, 'Start again').tap();
  else await page.reload();
  // The app may start with its tabs, with the lock, or with the first run if nothing was saved.
  // The lock can lie over the tabs, so there may be two matches.
  const first = page.getByTestId(/^(tab-Home|lock-overlay|start-button)$/).filter({ visible: true });
  await first.first().waitFor();
}

/**
 * `evaluate` hands over a single argument, so the id and the props travel as one array.
 */
const push = (page: Page, id: ScreenId, props = {}) =>
  page.evaluate(([id, props]) => window.inside.Navigator.push(id, props), [id, props] as const);

/** Signs with the passcode. */
const finish: Road['finish'] = async (page, see) => {
  const outcome = shown(page, 'outcome-succeeded');
  await page.keyboard.type(passcode);
  await see(page.getByText('Verifying').or(outcome)).waitFor();
  // The ledger closes only when told to. If the app stopped before it sent anything, this closes a
  // ledger without the transaction.
  app.ledger.node.closeLedger();
  return outcome;
};

/**
 * The request is created in `begin` and not here, so that each test of a road gets a new one.
 */
const request = (request_json: Record<string, unknown>): Road => ({
  async begin(page) {
    await openLink(page, app.backend.createRequest({ request_json }).link);
    await acceptReview(page);
  },
  finish,
});

const send: Road = {
  async begin(page) {
    await push(page, 'app.Transaction.Payment');
    await shown(page, 'amount-input').fill('5');
    await next(page);
    await shown(page, 'destination-input').fill(bob.address);
    // The next tap has to wait until this recipient is selected, and not merely typed.
    await page.locator('[data-testid^="recipient-"][aria-current="true"]').filter({ hasText: bob.address }).waitFor();
    await next(page);
    await shown(page, 'fee-picker').waitFor();
    await slide(page, shown(page, 'slide-to-send'));
    // `finish` types at once, so the question for the passcode has to be there already.
    await shown(page, 'passcode-method').waitFor();
  },
  finish,
};

const euros = { currency: 'EUR', issuer: bank.address, value: '77' };

test.each(
  rowsOf({
    'a payment': send,
    'a request': request({ TransactionType: 'Payment', Destination: bob.address, Amount: '1250000' }),
    'a trust line': request({ TransactionType: 'TrustSet', LimitAmount: euros }),
  }),
)('%s with room for %i changes reaches the ledger only if people read its result', async (_, room, road) => {
  const page = await open({ permissions: ['notifications'], expected });
  await addAccount(page, alice);
  const { node } = app.ledger;
  // Counts by account and not by type, so a trust line counts like a payment.
  const sent = () => [...node.ledger().transactions.values()].filter(({ tx }) => tx.Account === alice.address).length;
  const before = sent();
  await road.begin(page);
  const isTold = await finishOnFullDisk(page, road, room);
  if (isTold) await shown(page, 'outcome-button').tap();
  await startAgain(page);
  // A transaction that was sent but is not yet in a ledger gets into this one. Otherwise, a
  // payment that people were not told about could go unnoticed.
  node.closeLedger();
  expect(sent() - before).toBe(isTold ? 1 : 0);
});

interface Change extends Road {
  /** What `contentsOf` returns before and after the change. */
  contents: [before: string[], after: string[]];
}

/** Returns what is in the wallet, with the secrets that open it. */
const contentsOf = (page: Page) =>
  page.evaluate(
    async (secrets) => {
      const { AccountRepository, ContactRepository, CoreRepository, Vault } = window.inside;
      // Without a finished first run there is nothing to open. The empty list is the `before` of
      // `firstRun`.
      if (!CoreRepository.getSettings().initialized) return [];
      // The order matters, because the lists are compared as they are: contacts first, then for
      // each secret the app and the accounts that it opens.
      const contents = ContactRepository.getContacts().map(({ name }) => name);
      for (const secret of secrets) {
        const hash = await CoreRepository.checkPasscode(secret);
        if (hash) contents.push(`app: ${secret}`);
        for (const { label, publicKey = '' } of AccountRepository.findAll()) {
          // An account under the passcode opens with the hash. A password gives no hash, so it is
          // tried as it is: `oldPassword` adds `Alice: …` but no `app: …`.
          if (await Vault.open(publicKey, hash || secret)) contents.push(`${label}: ${secret}`);
        }
      }
      return contents;
    },
    [passcode, newPasscode, oldPassword, newPassword],
  );

const empty = [`app: ${passcode}`];

const firstRun: Change = {
  contents: [[], empty],
  async begin(page) {
    // A database can't be deleted while a page holds it open. This page has the same origin but
    // doesn't run the app.
    await page.goto(emptyPage(app.url));
    await page.evaluate(
      () =>
        new Promise((resolve) => {
          indexedDB.deleteDatabase('kelvo').onsuccess = resolve;
        }),
    );
    await page.goto(app.url);
    await shown(page, 'start-button').tap();
    await shown(page, 'go-button').tap();
    for (const [question, confirm] of passcodeSteps) {
      await page.getByText(question).waitFor();
      await page.keyboard.type(passcode);
      // The last button isn't 'Next'. It is left for `finish`, which taps 'Save' when the disk is
      // already filling.
      if (confirm === 'Next') await button(page, confirm).tap();
    }
  },
  async finish(page, see) {
    // If the notice has replaced the button, the tap lands on the notice. Without `see`, it would
    // wait for a button that never comes.
    await see(button(page, 'Save')).tap();
    await see(button(page, 'Confirm')).tap();
    return shown(page, 'tab-Home');
  },
};

const create: Change = {
  contents: [empty, [...empty, `My account: ${passcode}`]],
  async begin(page) {
    await shown(page, 'add-account-button').tap();
    await shown(page, 'degen-radio-button').tap();
    await next(page);
  },
  async finish(page, see) {
    await see(button(page, 'I accept the risk')).tap();
    return shown(page, 'activate-account-button');
  },
};

const importSeed: Change = {
  contents: [empty, [...empty, `Mine: ${passcode}`]],
  async begin(page) {
    await shown(page, 'add-account-button-import').tap();
    for (const name of ['Full access', 'Family Seed / Private Key']) {
      await page.getByRole('radio', { name }).tap();
      await next(page);
    }
    await shown(page, 'seed-input').fill(bob.seed);
    await next(page);
    // Several steps have a `next-button`. Waiting for something on the new step keeps the next tap
    // from hitting the old one.
    await shown(page, 'address-text').waitFor();
    await next(page);
    await shown(page, 'passcode-radio-button').waitFor();
    await next(page);
    await shown(page, 'label-input').fill('Mine');
    await next(page);
  },
  async finish(page, see) {
    await see(shown(page, 'finish-button')).tap();
    return shown(page, 'account-address-text');
  },
};

/**
 * The app and the account have to change together. A mix such as `app: 918273` with Alice still
 * under the old passcode matches neither list, and the test fails.
 */
const changePasscode: Change = {
  contents: [
    [`app: ${passcode}`, `Alice: ${passcode}`],
    [`app: ${newPasscode}`, `Alice: ${newPasscode}`],
  ],
  async begin(page) {
    await addAccount(page, alice);
    await push(page, 'app.Settings.Security.ChangePasscode');
    await page.getByText('Enter your old passcode').waitFor();
    await page.keyboard.type(passcode);
    await page.getByText('Enter your new passcode').waitFor();
    await page.keyboard.type(newPasscode);
    await page.getByText('Enter your new passcode again').waitFor();
  },
  // This needs no `see`, because keys go to the page and don't wait for an element that may be
  // gone.
  async finish(page) {
    await page.keyboard.type(newPasscode);
    return page.getByText('Your passcode change was successfull!');
  },
};

/**
 * The passcode of the app stays the same in both lists, because this account has a password of its
 * own.
 */
const changePassword: Change = {
  contents: [
    [...empty, `Alice: ${oldPassword}`],
    [...empty, `Alice: ${newPassword}`],
  ],
  async begin(page) {
    await addAccount(page, alice, { encryptionLevel: 'Passphrase' }, oldPassword);
    // The screen needs the account as the app has stored it, so it is looked up inside the page.
    await page.evaluate(async (address) => {
      const account = window.inside.AccountRepository.findOne({ address });
      if (account) await window.inside.Navigator.push('app.Account.ChangePassphrase', { account });
    }, alice.address);
    await shown(page, 'current-passphrase-input').fill(oldPassword);
    for (const id of ['passphrase-input', 'passphrase-confirm-input']) await shown(page, id).fill(newPassword);
  },
  async finish(page, see) {
    await see(shown(page, 'save-button')).tap();
    return page.getByText('Your account password changed successfully!');
  },
};

const addContact: Change = {
  contents: [empty, ['Baker', ...empty]],
  async begin(page) {
    await push(page, 'app.Settings.AddressBook.Add');
    await shown(page, 'name-input').fill('Baker');
    await shown(page, 'address-input').fill(bob.address);
  },
  async finish(page, see) {
    await see(shown(page, 'save-button')).tap();
    return page.getByText('Contact successfully added');
  },
};

test.each(
  rowsOf({
    'the first run': firstRun,
    'a new account': create,
    'an imported account': importSeed,
    'a new passcode': changePasscode,
    'a new password': changePassword,
    'a new contact': addContact,
  }),
)('%s with room for %i changes is there if people were told so, and nothing is lost', async (_, room, change) => {
  const page = await open({ permissions: ['notifications'], expected });
  await change.begin(page);
  const isTold = await finishOnFullDisk(page, change, room);
  await startAgain(page);
  const [before, after] = change.contents;
  // If people were told, only the new contents will do. If not, the change may still have been
  // saved before the notice, so both lists are fine, but nothing in between.
  expect(isTold ? [after] : [before, after]).toContainEqual(await contentsOf(page));
});
