/**
 * All ways to add an account: new with or without a backup, from secret numbers, a seed or words, read-only, and on a
 * card.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { ScreenId } from '#/app/navigation/screens';
import { Truncate } from '#/base/strings';
import { derive } from '#/ledger/account/derive';
import { SecretNumbersAccount } from '#/ledger/account/secret-numbers';
import { accounts } from '../sandbox/fixtures/accounts';
import { addAccount, failNextUpdate } from './support/accounts';
import { openBrowser } from './support/browser';
import { holdAnswer } from './support/hold-answer';
import { serveInside } from './support/inside';
import { type Secret, watchForLeaks } from './support/leak-sweep';
import { passcode } from './support/new-user';
import { pressUntil } from './support/press-until';
import { wallets } from './support/wallet';

/**
 * Drives the app in a browser page as a person would, by taps and keys, and then reads the result
 * from the app's own storage, the sandbox ledger or the backend log. The helpers above the tests
 * cover the common path: choose a kind of account, enter the secret, confirm the address, pick the
 * protection, name the account. They hand over in a fixed order, because each one expects to start
 * on the screen where the one before stopped. `app` is shared by the whole file, so its ledger and
 * log outlive a single test, while each test opens its own page.
 */
const app = serveInside();
const open = wallets(app, openBrowser());

/**
 * The position in this list is the position of the row: index 0 is row A and index 7 is row H.
 * `copyRows` and `typeRows` both rely on that.
 */
const letters = [...'ABCDEFGH'];
const permissions = ['notifications', 'clipboard-read', 'clipboard-write'];
/**
 * Twelve words with a valid checksum, which is carried by the last word. Swapping `about` for
 * another word of the list therefore breaks the phrase without any misspelling.
 */
const about = [...Array(11).fill('abandon'), 'about'];

/**
 * Playwright refuses to act on a locator that fits several elements. The filter picks the visible
 * one when an id occurs on more than one screen in the page.
 */
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const next = (page: Page) => shown(page, 'next-button').tap();
/**
 * Without `exact`, a part of the name is enough and case is ignored, so 'Back' would also fit 'Go
 * back' and 'Back up'.
 */
const answer = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).tap();

/**
 * The radio is found by a part of its name, so a label may go on with further text. The tap on the
 * next button happens once, so the screen must be ready for it.
 */
async function choose(page: Page, name: string): Promise<void> {
  await page.getByRole('radio', { name }).tap();
  await next(page);
}

/**
 * Opens a page together with a search for secrets in what that page has given away. `findLeaks`
 * takes single strings as well as lists such as the rows, and returns the places where it found
 * something, so an empty list is the good result.
 */
async function openPhone() {
  // The value is set inside `prepare`, which TypeScript can't follow, hence the `!`. It must be
  // there before the first call of `findLeaks`, which reads it only then.
  let leaks!: ReturnType<typeof watchForLeaks>;
  const page = await open({
    permissions,
    prepare: async (fresh) => {
      leaks = watchForLeaks(fresh);
    },
  });
  const findLeaks = (...secrets: Secret[]) => leaks.find(secrets);
  return { page, findLeaks };
}

/**
 * Skips the buttons that normally lead to a screen. The props travel into the page as serialized
 * data, so objects that live in the page, such as stored accounts, have to be looked up there
 * instead.
 */
const openScreen = (page: Page, id: ScreenId, props = {}) =>
  page.evaluate(([id, props]) => window.inside.Navigator.push(id, props), [id, props] as const);

/**
 * For steps where one tap may not be enough. The sign must belong to the next screen, otherwise
 * the tapping stops too early.
 */
const nextUntil = (page: Page, sign: Locator) => pressUntil(shown(page, 'next-button'), sign);

/**
 * Walks through the eight rows that the app shows and returns their digits in order. It ends on
 * the screen that asks for row A again, which is where `typeRows` takes over.
 */
async function copyRows(page: Page): Promise<string[]> {
  const rows: string[] = [];
  // A handle stays bound to this one element, while a locator would search again and quietly
  // accept a replacement. Only the handle can show at the end that the element survived all rows.
  const box = await page.getByTestId('row-A').elementHandle();
  for (const letter of letters) {
    await nextUntil(page, page.getByRole('heading', { name: `Secret numbers of row ${letter}` }));
    // The heading has changed by now, so the text belongs to this letter. Everything except digits
    // is dropped, so '399 150' would become '399150', the form in which rows are typed and
    // compared.
    rows.push((await shown(page, 'account-generate-view-private-view').innerText()).replace(/\D/g, ''));
  }
  // The box stays the same element, so that screen readers keep their place in it.
  expect(await box?.evaluate((element) => element.isConnected)).toBe(true);
  await nextUntil(page, page.getByText('Confirm the numbers of row A'));
  return rows;
}

/**
 * Puts the letter of the row in place of the first X in `title`, so 'Confirm the numbers of row X'
 * becomes '... row A', and a bare 'X' becomes 'A'. It waits for that text before it types, so that
 * digits don't end up in the row before. No button is pressed between the rows, because the app
 * moves on by itself.
 */
async function typeRows(page: Page, rows: string[], title: string): Promise<void> {
  for (const [index, row] of rows.entries()) {
    await page.getByText(title.replace('X', `${letters[index]}`), { exact: true }).waitFor();
    await page.keyboard.type(row);
  }
}

/** Continues from the screen with the address until the account is stored. Returns the address. */
async function finishImport(page: Page, knownName = ''): Promise<string> {
  // Must be read before the tap, because the next screen no longer shows the address.
  const address = await shown(page, 'address-text').innerText();
  await next(page);
  // An explanation comes first for some accounts only. `isVisible` answers at once without
  // waiting, so this line waits until one of the two screens is there, and the next line can then
  // decide.
  await page.getByText('How do you want to protect').or(page.getByText('Next, I understand')).waitFor();
  if (await page.getByText('Next, I understand').isVisible()) await next(page);
  await shown(page, 'passcode-radio-button').waitFor();
  // The passcode is already chosen, so it is enough to go on. The first test expects
  // `encryptionLevel: 'Passcode'` after the same step.
  await next(page);
  // The field suggests the public name of the account. `store` replaces it.
  await expect.poll(() => shown(page, 'label-input').inputValue()).toBe(knownName);
  await store(page, 'Mine');
  return address;
}

/**
 * Gives the field the focus and types, instead of filling it, so the app itself must make the keys
 * replace a suggested name. If it didn't, 'Mine' would be added to 'Demo Shop' in a later test.
 */
async function store(page: Page, label: string): Promise<void> {
  await shown(page, 'label-input').focus();
  await page.keyboard.type(label);
  await next(page);
  await shown(page, 'finish-button').tap();
  // Callers read the storage right after this, so the last screen has to be gone. The plain id is
  // used on purpose: with the filter for visible elements, a button that is merely hidden would
  // already count as detached.
  await page.getByTestId('finish-button').waitFor({ state: 'detached' });
}

/**
 * Copies a few plain fields, because only serializable data can leave the page. `isDefault` is
 * worked out by comparing addresses with the default account, which lets the tests check the
 * selection together with the list.
 */
const storedAccounts = (page: Page) =>
  page.evaluate(() =>
    [...window.inside.AccountRepository.findAll()].map(({ address, label, accessLevel, encryptionLevel, type }) => ({
      ...{ address, label, accessLevel, encryptionLevel, type },
      isDefault: window.inside.CoreRepository.getDefaultAccount()?.address === address,
    })),
  );

/** Pays 1 XRP with the key that the phone has stored, and returns the result. */
async function pay(page: Page, Account: string): Promise<string> {
  const ledger = app.ledger.node.ledger('MAINNET');
  // Amounts of XRP are written in drops, a millionth of an XRP each, so '1000000' is 1 XRP and the
  // fee is 12 drops. The sequence comes from the ledger, which accepts a payment only with the
  // next number of the account.
  const payment = {
    TransactionType: 'Payment',
    ...{ Account, Destination: accounts.bob.address, Amount: '1000000', Fee: '12' },
    Sequence: ledger.nextSequence(Account),
  };
  // Signs inside the page, with the key from the vault and not with one that the test derived. A
  // success therefore shows that the import stored a key that works.
  const blob = await page.evaluate(async (payment) => {
    const { AccountLib, AccountRepository, CoreRepository, Vault } = window.inside;
    const { publicKey = '' } = AccountRepository.findOne({ address: payment.Account }) ?? {};
    // The vault finds the key by the public key of the account, and is opened with the passcode
    // value from the settings rather than with the digits that a person types.
    const key = await Vault.open(publicKey, CoreRepository.getSettings().passcode ?? '');
    return AccountLib.sign(payment, AccountLib.derive.privatekey(key ?? '')).signedTransaction;
  }, payment);
  // This is the result code of the ledger, for example 'tesSUCCESS'.
  return ledger.submit(blob).result;
}

test('the secret numbers of a new account open it on another phone, and it can pay there', async () => {
  const { page, findLeaks } = await openPhone();
  await shown(page, 'add-account-button').tap();
  await shown(page, 'safe-radio-button').waitFor();
  // Goes on without touching the radio button, so the option with a backup has to be the one that
  // is chosen at the start.
  await next(page);
  await page.getByText('Next, I understand').tap();
  const rows = await copyRows(page);
  // The app finds a mistake on the paper now, while it can still show the numbers.
  await page.keyboard.type(`${rows[1]}`);
  const refusal = page.getByText('The numbers entered do not match');
  await refusal.waitFor();
  await answer(page, 'OK');
  // Keys that are typed while the message is still open would not reach the rows.
  await refusal.waitFor({ state: 'detached' });
  await typeRows(page, rows, 'Confirm the numbers of row X');
  const address = await shown(page, 'address-text').innerText();
  await next(page);
  await page.getByText('Next, I understand').tap();
  await next(page);
  await store(page, 'Savings');
  expect(await storedAccounts(page)).toEqual([
    { address, label: 'Savings', accessLevel: 'Full', encryptionLevel: 'Passcode', type: 'Regular', isDefault: true },
  ]);
  // The seed and the private key are derived here from the copied rows. The search can then look
  // for the secret in each of these forms, and not only for the digits that were on the screen.
  const { familySeed = '' } = derive.secretNumbers(rows).secret;
  const { privateKey = '' } = derive.secretNumbers(rows).keypair;
  const secrets = [rows, familySeed, privateKey];
  expect(await findLeaks(...secrets)).toEqual([]);
  // Checks the search itself: it must find the address, which isn't secret.
  expect(await findLeaks(address)).toEqual(expect.arrayContaining(['requests']));

  const other = await openPhone();
  await shown(other.page, 'add-account-button-import').tap();
  await choose(other.page, 'Full access');
  await choose(other.page, 'Secret numbers');
  await other.page.getByText('A', { exact: true }).waitFor();
  // People who read from paper don't look up after each row, so there is no pause between the rows.
  await other.page.keyboard.type(rows.join(''));
  // The second phone knows nothing but the rows, so the same address shows that they are complete
  // and in the right order.
  expect(await finishImport(other.page)).toBe(address);
  expect(await other.findLeaks(...secrets)).toEqual([]);
  // A new address doesn't exist on the ledger until it receives money, so it couldn't pay before
  // this. The sum leaves plenty for the payment of 1 XRP and the fee.
  app.ledger.node.fund(address, 100, 'MAINNET');
  expect(await pay(other.page, address)).toBe('tesSUCCESS');
});

test('people can name an imported account at once if its public name is late, and still get a suggestion', async () => {
  const { page } = await openPhone();
  await shown(page, 'add-account-button-import').tap();
  await choose(page, 'Read only');
  await shown(page, 'address-input').fill(accounts.bob.address);
  // Installed before the next screen opens, so that the timers which that screen starts run on
  // this clock and can be skipped below.
  await page.clock.install();
  // The hold has to be in place before the tap that causes the request, otherwise the answer could
  // already be through.
  const name = holdAnswer(page, app, 'GET /account-info/{address}');
  await next(page);
  // From here on the request is known to be under way and unanswered, so the check of the hidden
  // field can't pass merely because nothing has started yet.
  await name.asked;
  const field = shown(page, 'label-input');
  // The opacity has to be read from the style, because Playwright counts a fully transparent
  // element as visible. `shown` would therefore find the field in both states.
  const opacity = () => field.evaluate((element) => getComputedStyle(element).opacity);
  expect(await opacity()).toBe('0');
  // Jumps ahead without waiting. The name is still held back, so only the passing of time can make
  // the field appear.
  await page.clock.fastForward(5000);
  await expect.poll(opacity).toBe('1');
  // The field is visible and untouched by now. The late answer must still fill it.
  await name.letGo();
  await expect.poll(() => field.inputValue()).toBe('Bob');
});

test('the first account can be backed up later, and the backup asks for every row', async () => {
  const { page, findLeaks } = await openPhone();
  await shown(page, 'add-account-button').tap();
  await shown(page, 'degen-radio-button').tap();
  await next(page);
  await answer(page, 'I accept the risk');
  await page.getByText('You are unprotected').waitFor();
  // After a reload the warning can only come from what was stored, not from what the running app
  // remembers.
  await page.reload();
  await answer(page, 'Back up');
  await page.getByText('Please enter your passcode').waitFor();
  await page.keyboard.type(passcode);
  const rows = await copyRows(page);
  // The back button returns to the row before.
  await page.keyboard.type(`${rows[0]}`);
  await page.getByText('Confirm the numbers of row B').waitFor();
  // Row A was accepted and row B is open. Going back leads to row A, which is where `typeRows`
  // starts.
  await shown(page, 'back-button').tap();
  // The function is handed over to run inside the page, where it makes one update of the storage
  // fail. The app has to survive this at the end of the rows: it offers the next step, and
  // pressing on completes the backup.
  await page.evaluate(failNextUpdate);
  await typeRows(page, rows, 'Confirm the numbers of row X');
  await page.getByText('You can go to the next step now').waitFor();
  await nextUntil(page, page.getByText("Wonderful! You're all set!"));
  await answer(page, 'Ok');
  // Derived from the copied digits, independently of what the app shows, so this also proves that
  // the rows belong to the stored account.
  const { address = '' } = derive.secretNumbers(rows);
  await page.getByText(address).waitFor();
  await page.reload();
  await page.getByText(address).waitFor();
  // `isVisible` doesn't wait, so it would also be false on an empty page. The wait for the address
  // before it makes sure that the screen has been drawn.
  expect(await page.getByText('Back up', { exact: true }).isVisible()).toBe(false);
  expect(await storedAccounts(page)).toMatchObject([{ address, label: 'My account', accessLevel: 'Full' }]);
  expect(await findLeaks(rows)).toEqual([]);
});

test('an account that an early release made read-only still shows its numbers, and its secret can be imported', async () => {
  const { page, findLeaks } = await openPhone();
  const rows = ['399150', '474506', '009147', '088773', '432160', '282843', '253738', '605430'];
  const { address = '', keypair } = derive.secretNumbers(rows);
  // Builds the old state directly in the storage. The access level is read-only, yet the
  // additional info still holds the numbers as one string with dots, like '399150.474506.009147'
  // and so on. The public key is set too, so that it fits the address of these rows and not the
  // fixture.
  await addAccount(
    page,
    { ...accounts.alice, address, name: 'Old savings' },
    {
      ...{ publicKey: keypair.publicKey, accessLevel: 'Readonly', encryptionLevel: 'None' },
      additionalInfoString: JSON.stringify({ degenMode: rows.join('.') }),
    },
  );
  const warning = page.getByText('You are unprotected').filter({ visible: true });
  const question = page.getByText('Please enter your passcode');
  const openBackup = () => pressUntil(page.getByRole('button', { name: 'Back up' }), question);

  await openBackup();
  // A refused question must not block the next one, so the backup is opened again right after
  // this.
  await answer(page, 'Cancel');
  await openBackup();
  await page.keyboard.type(passcode);
  await page.getByText('Secret numbers of row A').waitFor();
  // Looking at the first row is not a backup. The warning must still be there after the reload.
  await shown(page, 'back-button').tap();
  await page.reload();
  await warning.waitFor();

  // The only copy doesn't go without the passcode either.
  await page.evaluate(async (address) => {
    // The settings screen needs the stored account itself, so it is looked up inside the page, and
    // only the address is passed in.
    const account = window.inside.AccountRepository.findOne({ address });
    if (account) await window.inside.Navigator.push('app.Account.Settings', { account });
  }, address);
  await shown(page, 'remove-button').tap();
  await answer(page, 'I accept the risk');
  await answer(page, "Yes, I'm sure");
  await question.waitFor();
  // Cancelling keeps the account and leaves its settings open, where the test continues with the
  // access level.
  await answer(page, 'Cancel');

  await pressUntil(page.getByRole('button', { name: 'Access level' }), shown(page, 'picker-Full'));
  await shown(page, 'picker-Full').tap();
  await answer(page, "Yes, I'm sure");
  await choose(page, 'Secret numbers');
  await page.getByText('A', { exact: true }).waitFor();
  await page.keyboard.type(rows.join(''));
  // An upgrade goes from the rows straight to the protection, with no screen for the address or
  // the name. That is why `finishImport` doesn't fit here, and why the label 'Old savings' is
  // expected to remain.
  await shown(page, 'passcode-radio-button').waitFor();
  await next(page);
  await question.waitFor();
  await page.keyboard.type(passcode);
  await shown(page, 'finish-button').tap();
  await shown(page, 'account-address-text').waitFor();

  await openBackup();
  await page.keyboard.type(passcode);
  // The numbers must still be readable after the upgrade, digit for digit, including the zeros at
  // the start of '009147'.
  expect(await copyRows(page)).toEqual(rows);
  await typeRows(page, rows, 'Confirm the numbers of row X');
  await answer(page, 'Ok');
  await warning.waitFor({ state: 'detached' });
  expect(await storedAccounts(page)).toMatchObject([{ address, label: 'Old savings', accessLevel: 'Full' }]);
  expect(await findLeaks(rows)).toEqual([]);
});

async function typeSeed(page: Page, seed: string): Promise<void> {
  await shown(page, 'seed-input').fill(seed);
  // The second tap of a double tap must not confirm the address, because nobody has read it yet.
  await shown(page, 'next-button').dblclick();
  // If the second tap went through to the address screen, that screen would be confirmed and left,
  // and this wait would fail.
  await shown(page, 'address-text').waitFor();
}

test('stores the account that was confirmed last, even if the ledger answers late', async () => {
  const { alice, shop } = accounts;
  const { page, findLeaks } = await openPhone();
  await shown(page, 'add-account-button-import').tap();
  await choose(page, 'Full access');
  await choose(page, 'Family Seed / Private Key');
  await shown(page, 'seed-input').fill(alice.seed);
  await page.getByText('Show secret').tap();
  expect(await findLeaks(alice.seed)).toEqual([]);
  await typeSeed(page, alice.seed);

  // Holds back the question to the ledger about the first account, so that the test can change the
  // secret while the app is still waiting.
  const check = holdAnswer(page, app, 'account_info');
  await next(page);
  await check.asked;
  // The phone's back key asks the same question as the back button.
  await page.keyboard.press('Escape');
  await answer(page, 'Go back');
  // The refused secret is gone from the field, so the second seed can't be mixed with the first.
  expect(await shown(page, 'seed-input').inputValue()).toBe('');
  await typeSeed(page, shop.seed);
  // The late answer belongs to the first seed, while the address of the second one is on the
  // screen. It must not carry the first account on.
  await check.letGo();
  expect(await finishImport(page, 'Demo Shop')).toBe(shop.address);
  // `toMatchObject` also compares the length of the list, so the test would fail if the first
  // account had been stored as well.
  expect(await storedAccounts(page)).toMatchObject([{ address: shop.address, label: 'Mine' }]);
  expect(await findLeaks(alice.seed, shop.seed)).toEqual([]);
  // Nothing on the screen tells when the backend has been informed, so the log is read again and
  // again. Only the call with the final address and name counts.
  const told = () =>
    app.backend.log.filter(({ call }) => call === 'POST /private-account-info').map(({ body }) => body);
  await expect.poll(told).toContainEqual({ account: shop.address, name: 'Mine', push: true });
});

test('a read-only account gets full access later, with a valid mnemonic', async () => {
  const { page, findLeaks } = await openPhone();
  const { address = '', keypair } = derive.mnemonic(about.join(' '));
  const password = 'Correct horse 9 battery!';
  await shown(page, 'add-account-button-import').tap();
  await choose(page, 'Read only');
  // Stands in for the camera: the text goes to the clipboard, and the scanner takes it from there.
  // The clipboard permissions of `openPhone` are needed for this.
  const scan = async (text: string) => {
    await page.evaluate((text) => navigator.clipboard.writeText(text), text);
    await pressUntil(page.getByRole('button', { name: 'Scan QR code' }), shown(page, 'clipboard-button'));
    await shown(page, 'clipboard-button').tap();
  };
  await scan('ann$pay.example');
  await page.getByText('Invalid account address').waitFor();
  await answer(page, 'OK');
  // An address that contains a tag belongs to a customer of an exchange.
  await scan('X7AcgcsBL6XDcUb289X4mJ8djcdyKaB5hJDWMArnXr61cqZ');
  await nextUntil(page, page.getByText('Invalid account address'));
  await answer(page, 'OK');
  // An account with this much money is taken for an exchange.
  app.ledger.node.fund(accounts.maker.address, 1_000_001, 'MAINNET');
  await shown(page, 'address-input').fill(accounts.maker.address);
  await nextUntil(page, page.getByText('This address appears to be an exchange address'));
  // Closes the question without an answer, as a link does that arrives at this moment. The address isn't accepted then.
  await page.evaluate(() => window.inside.Navigator.dismissTopOverlay());
  // The space and the line break around the address are deliberate, as they easily come along when
  // an address is copied. The app has to remove them, or the name screen wouldn't open.
  await shown(page, 'address-input').fill(` ${address}\n`);
  await nextUntil(page, shown(page, 'label-input'));
  await store(page, 'Cold');

  // Imports the secret of an address that is already stored as read-only. At the end there must
  // still be one account with the label 'Cold', now with full access.
  await openScreen(page, 'app.Account.Import');
  await choose(page, 'Full access');
  await choose(page, 'Mnemonic');
  await page.getByText('Next, I understand').tap();
  await answer(page, '24');
  // The `$` keeps '#1' from also fitting '#10' to '#19'.
  const word = (number: number) => page.getByLabel(new RegExp(`#${number}$`));
  // Ten words are pasted, and two are typed with a space between them.
  await word(1).tap();
  // `insertText` puts the whole text in at once, without key presses, as a paste does. The capital
  // letter and the line break at the end must do no harm. `with` returns a copy, so `about` itself
  // stays unchanged.
  await page.keyboard.insertText(`${about.slice(0, 10).with(0, 'Abandon').join(' ')}\n`);
  await word(11).tap();
  // The space moves on to the next field, so 'abandon' lands in field 11 and 'above' in field 12.
  // Both are real words of the list, so only the checksum can tell that the phrase is wrong.
  await page.keyboard.type('abandon above');
  // The word is visible, but screen readers don't read it.
  await page.locator('[aria-hidden="true"]', { hasText: 'above' }).waitFor();
  expect(await word(12).getAttribute('type')).toBe('password');
  await next(page);
  await page.getByText('These words do not fit together.').waitFor();
  await answer(page, 'Cancel');
  // A hidden word is selected when its field gets the focus, so that typing replaces it.
  await word(11).tap();
  await page.keyboard.press('Tab');
  // Returns the text from the start of the selection. With the caret behind the word, the start is
  // 5 and the result is empty. A selection of the whole word starts at 0 and gives 'above'.
  const chosen = () => word(12).evaluate((field: HTMLInputElement) => field.value.slice(Number(field.selectionStart)));
  await expect.poll(chosen).toBe('above');
  // A pasted mnemonic replaces all words, and sets the number of fields.
  await word(1).tap();
  await page.keyboard.press('Control+A');
  const inCapitals = about.join(' ').toUpperCase();
  await page.keyboard.insertText(inCapitals);
  // The form had 24 fields, and the pasted phrase has 12 words. Field 13 has to disappear for the
  // number of fields to fit.
  await word(13).waitFor({ state: 'detached' });
  const choice = (account = '') => Truncate(account, 24);
  // The account is derived from the letters themselves, so the phrase in capitals can lead to a
  // different address than the one in small letters. The app lets people choose between the two,
  // and the buttons show the shortened addresses.
  await nextUntil(page, page.getByRole('button', { name: choice(derive.mnemonic(inCapitals).address) }));
  await answer(page, choice(address));
  await shown(page, 'address-text').getByText(address).waitFor();
  expect(await findLeaks(about)).toEqual([]);
  await next(page);
  await page.getByText('Next, I understand').tap();
  await shown(page, 'passphrase-radio-button').tap();
  await next(page);
  await shown(page, 'passphrase-input').fill(password);
  await shown(page, 'passphrase-confirm-input').fill(password);
  await next(page);
  await shown(page, 'finish-button').tap();
  await page.getByTestId('finish-button').waitFor({ state: 'detached' });
  // `toEqual` on the whole list shows that the read-only entry was upgraded and that no second one
  // was added. The name was not asked for again.
  expect(await storedAccounts(page)).toEqual([
    { address, label: 'Cold', accessLevel: 'Full', encryptionLevel: 'Passphrase', type: 'Regular', isDefault: true },
  ]);
  expect(await findLeaks(about, password, `${keypair.privateKey}`)).toEqual([]);
});

test('a slip in a secret is told before the account is stored, and people can type the secret again', async () => {
  const { page, findLeaks } = await openPhone();
  // The last digit of a row is a check digit: the first five digits as a number, times 2 · index +
  // 1, modulo 9. Row E has index 4, so the factor is 9 and the remainder is 0. The slip 432150
  // below therefore passes the check as 432160 does, and opens another account.
  const rows = ['399150', '474506', '009147', '088773', '432160', '282843', '253738', '605430'];
  const ofRows = derive.secretNumbers(rows).address ?? '';
  const ofWords = derive.mnemonic(about.join(' '), { passphrase: 'more words' }).address ?? '';
  // Only the two correct accounts are in use. The message about an unused account can therefore
  // tell the slip from the right secret.
  for (const address of [ofRows, ofWords]) app.ledger.node.fund(address, 100, 'MAINNET');
  const told = page.getByText('Nobody has used this account on XRP Ledger yet.');
  // Leaves the message, then the address, and finally confirms that the input will be lost. It
  // ends at the empty form for the secret.
  const goBackToSecret = async () => {
    await answer(page, 'Back');
    await shown(page, 'address-text').waitFor();
    await answer(page, 'Back');
    await page.getByText('you have to re-fill all the inputs').waitFor();
    await answer(page, 'Go back');
  };

  await openScreen(page, 'app.Account.Import');
  await choose(page, 'Full access');
  await choose(page, 'Secret numbers');
  const firstRow = page.getByText('A', { exact: true });
  await firstRow.waitFor();
  // The check digit of this row is always 0.
  await page.keyboard.type(rows.with(4, '432150').join(''));
  await nextUntil(page, told);
  await goBackToSecret();
  await firstRow.waitFor();
  await page.keyboard.type(rows.join(''));
  await shown(page, 'address-text').getByText(ofRows).waitFor();
  // This account is in use, so there is nothing to tell.
  await nextUntil(page, shown(page, 'passcode-radio-button'));

  // Drops the unfinished import, so that the second half starts from a clean stack of screens.
  await page.evaluate(() => window.inside.Navigator.popToRoot());
  await openScreen(page, 'app.Account.Import');
  await choose(page, 'Full access');
  await choose(page, 'Mnemonic');
  await page.getByText('Next, I understand').tap();
  await page.getByLabel(/#1$/).tap();
  await page.keyboard.insertText(about.join(' '));
  await page.getByRole('switch', { name: 'Use mnemonic passphrase' }).tap();
  const extra = page.getByLabel('Mnemonic passphrase', { exact: true });
  // Each passphrase is valid and leads to an account of its own, so no checksum can catch these
  // swapped letters. Only the message about the unused account gives them away.
  await extra.fill('more wrods');
  await next(page);
  await shown(page, 'address-text').waitFor();
  await nextUntil(page, told);
  await goBackToSecret();
  const firstWord = page.getByLabel(/#1$/);
  expect(await firstWord.inputValue()).toBe('');
  // The passphrase field exists only while its switch is on. A count of 0 shows that going back
  // has reset the switch along with the words.
  expect(await extra.count()).toBe(0);
  await firstWord.tap();
  await page.keyboard.insertText(about.join(' '));
  await page.getByRole('switch', { name: 'Use mnemonic passphrase' }).tap();
  await extra.fill('more words');
  await nextUntil(page, shown(page, 'address-text').getByText(ofWords));
  expect(await findLeaks(rows, about, 'more words')).toEqual([]);
});

test('a misspelt word among sixteen, or a path that is not possible, opens no other account', async () => {
  const { page } = await openPhone();
  await openScreen(page, 'app.Account.Import');
  await choose(page, 'Full access');
  await choose(page, 'Mnemonic');
  await page.getByText('Next, I understand').tap();
  await page.getByLabel(/#1$/).tap();
  // Index 4 is the fifth word, which is why the message must name #5.
  await page.keyboard.insertText(Array(16).fill('useful').with(4, 'usefull').join(' '));
  await nextUntil(page, page.getByText(/^#5\s+These words do not fit together/));
  // The message can be overruled. The address is then shown for people to check, and the test goes
  // back from there without confirming it.
  await answer(page, 'Continue');
  await shown(page, 'address-text').waitFor();
  await answer(page, 'Back');
  await answer(page, 'Go back');

  await page.getByLabel(/#1$/).tap();
  await page.keyboard.insertText(about.join(' '));
  // People copy the second column of 24 words by itself. Then they paste another mnemonic over both.
  await answer(page, '24');
  await page.getByLabel(/#13$/).tap();
  // A paste that starts in field 13 fills the second half and leaves the first twelve words alone.
  // Below, the same text in field 1 replaces everything, so the count goes from 24 to 12.
  await page.keyboard.insertText(about.join(' '));
  const filled = () =>
    page
      .getByLabel(/#\d+$/)
      .evaluateAll((fields) => fields.filter((field) => (field as HTMLInputElement).value).length);
  await expect.poll(filled).toBe(24);
  await page.getByLabel(/#1$/).tap();
  await page.keyboard.press('Control+A');
  await page.keyboard.insertText(about.join(' '));
  await expect.poll(filled).toBe(12);
  await page.getByRole('switch', { name: 'Alternative derivation path' }).tap();
  await page.getByLabel('Account', { exact: true }).tap();
  // A path with several parts doesn't belong in the field for one part, so the app has to refuse
  // it.
  await page.keyboard.insertText("m/0'/0/5");
  const refusal = page.getByText('The path must look like this').first();
  // Asks the browser what is drawn at two points, one pixel inside the upper and the lower edge of
  // the text. If something covers the message or cuts it off there, another element is returned
  // and the check fails.
  const isWhole = () =>
    refusal.evaluate((text) => {
      const { left, right, top, bottom } = text.getBoundingClientRect();
      return [top + 1, bottom - 1].every((y) => document.elementFromPoint((left + right) / 2, y) === text);
    });
  await expect.poll(isWhole).toBe(true);
  await next(page);
  await answer(page, 'OK');
  await page.getByLabel('Index').fill('5');
  await refusal.waitFor({ state: 'detached' });
  // Only the index differs from the usual path, so this address shows that the value 5 reached the
  // derivation and that nothing of the refused path did.
  const { address } = derive.mnemonic(about.join(' '), { addressIndex: 5 });
  await nextUntil(page, shown(page, 'address-text').getByText(`${address}`));
});

test('when secret numbers are refused, the next account starts with empty rows', async () => {
  const { page } = await openPhone();
  // Three different accounts: the first is stored with its key, the second never, and the third as
  // read-only.
  const [known, other, watched] = [new SecretNumbersAccount(), new SecretNumbersAccount(), new SecretNumbersAccount()];
  const accountOf = (sheet: SecretNumbersAccount, name: string) => ({
    address: sheet.getAddress(),
    seed: sheet.getFamilySeed(),
    name,
  });
  await addAccount(page, accountOf(known, 'Known'));
  await addAccount(page, accountOf(watched, 'Watched'), { accessLevel: 'Readonly', encryptionLevel: 'None' });
  const typeSheet = (sheet: SecretNumbersAccount) => typeRows(page, sheet.getSecret(), 'X');

  await openScreen(page, 'app.Account.Import');
  await choose(page, 'Full access');
  await choose(page, 'Secret numbers');
  await typeSheet(known);
  await page.getByText('has already been imported').waitFor();
  await answer(page, 'OK');
  // `typeRows` waits for row A first, so the refusal must lead back to the start. If digits of the
  // refused sheet had stayed, the address below would be a different one.
  await typeSheet(other);
  await expect.poll(() => shown(page, 'address-text').innerText()).toBe(other.getAddress());

  await page.evaluate(async (address) => {
    const { AccountRepository, Navigator } = window.inside;
    await Navigator.pop();
    // With `upgradeAccount` the import is tied to one address. The access level isn't asked for
    // then, and a valid secret of another account has to be refused.
    await Navigator.push('app.Account.Import', { upgradeAccount: AccountRepository.findOne({ address }) });
  }, watched.getAddress());
  await choose(page, 'Secret numbers');
  await typeSheet(other);
  await page.getByText('The entered secret belongs to another r-address.').waitFor();
  await answer(page, 'OK');
  await typeSheet(watched);
  await shown(page, 'passcode-radio-button').waitFor();
});

test('a card creates an account, proves that it has the key, and is added', async () => {
  const { page } = await openPhone();
  const card = (name: string) => page.getByRole('button', { name });
  // Comes back to the choice of a card after each attempt and taps the given button, so the same
  // step can be tried with no card, a wrong card and the right one.
  const verifyWith = async (button: Locator) => {
    await nextUntil(page, button);
    await button.tap();
  };
  await shown(page, 'add-account-button-tangem').tap();
  await card('New card').tap();
  await answer(page, 'Generate account');
  await card('New card').tap();
  await page.getByText('Signature verification').waitFor();
  await verifyWith(card('Cancel'));
  await verifyWith(card('Small card'));
  await page.getByText('This is the wrong card.').waitFor();
  await answer(page, 'OK');
  await verifyWith(card('New card'));
  await shown(page, 'address-text').waitFor();
  // The card session before closes a little later. It must not close the new one.
  await shown(page, 'back-button').tap();
  // The address must be gone before the next attempt, otherwise the old text could be read as the
  // new result.
  await shown(page, 'address-text').waitFor({ state: 'detached' });
  await verifyWith(card('New card'));
  const address = await shown(page, 'address-text').innerText();
  await next(page);
  await page.getByText('Next, I understand').tap();
  // No protection is asked for, because the key stays on the card. Only 'Card' is typed, and the
  // sign in front of the stored label comes from the app.
  await store(page, 'Card');
  expect(await storedAccounts(page)).toEqual([
    { address, label: '💳 Card', accessLevel: 'Full', encryptionLevel: 'Physical', type: 'Tangem', isDefault: true },
  ]);
  // Several accounts may have been reported to the shared backend, so the entry is found by its
  // address. It has to carry a signed transaction and the id of the card.
  const told = app.backend.log.find(({ call, body }) => call === 'POST /add-account' && body.account === address);
  expect(told?.body).toMatchObject({ txblob: expect.any(String), cid: expect.any(String) });
});

test('a long list of accounts draws only the visible rows, and the last account can be selected', async () => {
  const page = await open();
  await addReadOnly(page, 80);
  // `void` keeps the page from returning the promise of the overlay, so the test goes on without
  // waiting for it.
  await page.evaluate(() => void window.inside.Navigator.showOverlay('overlay.SwitchAccount'));
  const list = page.getByTestId('switch-account-overlay');
  const rows = list.getByRole('radio');
  // The wheel scrolls whatever is under the mouse, so the mouse has to be over the list first.
  await rows.first().hover();
  expect(await rows.count()).toBeLessThan(50);
  const last = list.getByText('Account 79', { exact: true });
  await expect
    .poll(async () => {
      // The last row isn't in the page until the list comes near it, so there is nothing to scroll
      // to directly. Each round of the poll turns the wheel by another 1500 pixels.
      await page.mouse.wheel(0, 1500);
      return last.isVisible();
    })
    .toBe(true);
  await last.tap();
  await list.waitFor({ state: 'detached' });
  expect(await page.evaluate(() => window.inside.CoreRepository.getDefaultAccount()?.address)).toBe('r79');
});

test('a list fills the window from the first moment, even if the window was lower at the start', async () => {
  const page = await open({ viewport: { width: 390, height: 420 } });
  await addReadOnly(page, 20);
  await page.setViewportSize({ width: 390, height: 844 });
  await page.evaluate(async () => {
    // The app learns of the new size before the next frame.
    await new Promise(requestAnimationFrame);
    // The list never learns its height, as in its first moment.
    ResizeObserver.prototype.observe = () => {};
    void window.inside.Navigator.push('app.Account.List');
  });
  const rows = page.getByTestId('account-list').getByRole('button');
  await rows.first().waitFor();
  // The lowest row has to reach beyond the window, which is 844 pixels high. A list that still
  // counted on the first height of 420 would stop short of that.
  expect(
    await rows.evaluateAll((all) => Math.max(...all.map((row) => row.getBoundingClientRect().bottom))),
  ).toBeGreaterThan(844);
});

/**
 * Stores accounts without any key, from 'r0' with 'Account 0' upwards. These addresses aren't
 * real, which is enough for lists. The constant stands below the tests that use it, which works
 * because their bodies run after the whole module has been loaded.
 */
const addReadOnly = (page: Page, count: number) =>
  page.evaluate(async (count) => {
    for (let order = 0; order < count; order += 1) {
      const access = { accessLevel: 'Readonly', encryptionLevel: 'None' } as const;
      await window.inside.AccountRepository.add({ address: `r${order}`, label: `Account ${order}`, order, ...access });
    }
  }, count);
