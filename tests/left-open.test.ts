/**
 * Questions for the passcode, a password, a card or a fingerprint that somebody has left open. People who come back
 * later haven't agreed to anything, and a link must not wait behind such a question.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { AccountLib } from '#/ledger/account';
import { accounts, type KnownAccount } from '../sandbox/fixtures/accounts';
import { addAccount, addCard, holdCard } from './support/accounts';
import { openBrowser } from './support/browser';
import { lockApp, openLink } from './support/from-outside';
import { serveInside } from './support/inside';
import { passcode } from './support/new-user';
import { pressUntil } from './support/press-until';
import { setForTest } from './support/set-for-test';
import { acceptReview, awaitSuccess, slideToAccept } from './support/sign-review';
import { wallets } from './support/wallet';

const app = serveInside();
const open = wallets(app, openBrowser());
const { bob, shop } = accounts;
const password = 'a long password';
/**
 * The question names both the amount and the recipient, so it also tells apart two payments to
 * Bob, such as 40 XRP and 25 XRP.
 */
const fortyToBob = /Payment: .*40 XRP.* · .*Bob/;

/**
 * Playwright refuses to act on a locator that matches several elements. Leaving out hidden ones
 * keeps a covered screen with the same test id from getting in the way.
 */
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * The tests use this in two ways: to wait until a question is open, and to show that none is left.
 */
const questions = (page: Page) =>
  page.locator('[data-testid="purpose"], [role="dialog"], [aria-label="Card reader"]').filter({ visible: true });

/**
 * Each call makes a new key pair and funds its address, so tests that share the ledger don't share
 * a payer. The fallbacks to an empty string only satisfy the types.
 */
function newcomer(name: string): KnownAccount & { seed: string } {
  const { address = '', secret } = AccountLib.generate.familySeed();
  app.ledger.node.fund(address);
  return { address, seed: secret.familySeed ?? '', name };
}

/**
 * Amounts are in drops, a million to one XRP: '40000000' is the 40 XRP that `fortyToBob` looks
 * for.
 */
const ask = (signer: string, Amount = '40000000') =>
  app.backend.createRequest({
    request_json: { TransactionType: 'Payment', Destination: bob.address, Amount },
    submit: true,
    signers: [signer],
  });

/**
 * This stops with the question open and unanswered. The third argument is the test id of the
 * question that the signer's account leads to.
 */
async function review(page: Page, signer: string, question: string): Promise<void> {
  await openLink(page, ask(signer).link);
  await acceptReview(page, question);
}

async function openSettings(page: Page, address: string): Promise<void> {
  // The account is looked up inside the page, since only its address can be passed in. If it isn't
  // found, nothing opens and the wait below fails.
  await page.evaluate(async (address) => {
    const { AccountRepository, Navigator } = window.inside;
    const account = AccountRepository.findOne({ address });
    if (account) await Navigator.push('app.Account.Settings', { account });
  }, address);
  await shown(page, 'account-settings-view').waitFor();
}

/**
 * What follows the choice depends on the account: Savings is asked to confirm, while Fresh is
 * warned that it is unprotected. So this returns without waiting for either.
 */
async function chooseReadOnly(page: Page, address: string): Promise<void> {
  await openSettings(page, address);
  await shown(page, 'account-settings-view').getByText('Access level').click();
  await shown(page, 'picker-Readonly').click();
}

async function lockAndUnlock(page: Page): Promise<void> {
  await lockApp(page);
  // The passcode may only be typed once the lock is there. Any earlier, the keys would go to the
  // question underneath and could answer it.
  await shown(page, 'lock-overlay').waitFor();
  await page.keyboard.type(passcode);
  await shown(page, 'lock-overlay').waitFor({ state: 'detached' });
}

/** Returns everything that the actions below could have changed. */
const state = (page: Page) =>
  page.evaluate(() => {
    const { AccountRepository, CoreRepository } = window.inside;
    const { developerMode, biometricMethod } = CoreRepository.getSettings();
    // Plain objects are built here because the result has to leave the page. A removed account, an
    // account added, a lower access level or a finished backup would each make this list differ.
    const known = AccountRepository.getAccounts().map(({ address, accessLevel, additionalInfoString }) => {
      return { address, accessLevel, additionalInfoString };
    });
    return { developerMode, biometricMethod, known };
  });

test('the lock closes every question that only the owner may answer, and nothing is changed', {
  timeout: 300_000,
}, async () => {
  const page = await open({ permissions: ['notifications'] });
  const [everyday, savings, fresh] = [newcomer('Everyday'), newcomer('Savings'), newcomer('Fresh')];
  await addAccount(page, everyday);
  // Savings is encrypted with its own password instead of the passcode, which gives the payment by
  // password a different question.
  await addAccount(page, savings, { encryptionLevel: 'Passphrase' }, password);
  await addAccount(page, fresh, { additionalInfoString: JSON.stringify({ degenMode: '1.2.3.4.5.6.7.8' }) });
  const { address: card } = await addCard(page, app.ledger);
  await page.evaluate(() => {
    const { BiometricModule } = window.inside;
    // The page gets a sensor that reports itself as available, so that the switch for biometric
    // authentication can lead to its question.
    BiometricModule.isSensorAvailable = async () => 'TouchID';
    BiometricModule.refreshAuthenticationKey = async () => {};
  });

  // Each entry holds the text by which its question is recognised and the steps that open it. The
  // steps are functions, so nothing opens before the loop reaches the entry, and each set starts
  // from the root screen.
  const places: Record<string, [purpose: string | RegExp, lead: () => Promise<unknown>]> = {
    'a removal that is asked about': [
      'deleted permanently',
      async () => {
        await openSettings(page, everyday.address);
        await shown(page, 'remove-button').click();
      },
    ],
    'a removal': [
      'Remove from Kelvo: Everyday',
      async () => {
        await openSettings(page, everyday.address);
        await shown(page, 'remove-button').click();
        await press(page, "Yes, I'm sure");
      },
    ],
    'the end of full access': [
      'Access level: Read only · Savings',
      async () => {
        await chooseReadOnly(page, savings.address);
        await press(page, "Yes, I'm sure");
      },
    ],
    'the loss of the only copy': ['You are unprotected', () => chooseReadOnly(page, fresh.address)],
    'a backup': [
      'Back up: Fresh',
      async () => {
        await chooseReadOnly(page, fresh.address);
        await press(page, 'Back up');
      },
    ],
    'a newer cipher': [
      'Update encryption: Everyday',
      async () => {
        await page.evaluate(async (address) => {
          const { AccountRepository, Navigator } = window.inside;
          // Version 0 gives the migration screen an account to update. `state` doesn't read this
          // field, so the preparation isn't mistaken for a change.
          await AccountRepository.update({ address, encryptionVersion: 0 });
          await Navigator.push('app.Account.Migration.CipherMigration');
        }, everyday.address);
        await shown(page, 'cipher-migration-view').getByRole('button', { name: 'Update encryption' }).click();
      },
    ],
    'a change of the card': [
      'Hold the older card',
      async () => {
        await openSettings(page, card);
        await page.getByRole('button', { name: 'Card enforced security' }).filter({ visible: true }).click();
        await page.getByRole('radio', { name: 'Passcode' }).click();
        const sure = page.getByRole('button', { name: "Yes, I'm sure" });
        // `sure` is only a description of a button, looked up anew at each use, so it can be named
        // before the button exists.
        await pressUntil(shown(page, 'save-button'), sure);
        await sure.click();
      },
    ],
    'developer mode': [
      /^Developer mode$/,
      async () => {
        await page.evaluate(() => window.inside.Navigator.push('app.Settings.Advanced'));
        await page.getByRole('switch', { name: 'Developer mode' }).click();
        await press(page, 'Continue');
      },
    ],
    'a sensor': [
      'Biometric authentication',
      async () => {
        await page.evaluate(() => window.inside.Navigator.push('app.Settings.Security'));
        await page.getByRole('switch', { name: 'Biometric authentication' }).click();
      },
    ],
    'a new account': [
      'Add an account',
      async () => {
        await page.evaluate(() => {
          window.inside.CoreRepository.getSettings().holdPasscode(undefined);
          return window.inside.Navigator.push('app.Account.Import');
        });
        const next = () => shown(page, 'next-button').click();
        for (const choice of ['Full access', 'Family Seed / Private Key']) {
          await page.getByText(choice, { exact: true }).click();
          await next();
        }
        // The app doesn't have this account yet. If the import went through in spite of the lock,
        // the list in `state` would have one entry more.
        await shown(page, 'seed-input').fill(shop.seed);
        await pressUntil(shown(page, 'next-button'), shown(page, 'address-text'));
        await pressUntil(shown(page, 'next-button'), shown(page, 'passcode-radio-button'));
        await next();
      },
    ],
    'a payment by passcode': [fortyToBob, () => review(page, everyday.address, 'passcode-method')],
    'a payment by password': [fortyToBob, () => review(page, savings.address, 'passphrase-method')],
    'a payment by card': [fortyToBob, () => review(page, card, 'tangem-method')],
  };
  // The count is taken after the accounts and the card have been set up, so that only payments
  // made by the loop could raise it.
  const paid = app.ledger.node.ledger().transactions.size;
  const before = await state(page);
  for (const [place, [purpose, lead]] of Object.entries(places)) {
    await lead();
    // Without this wait the lock could come before the question is open, and the checks below
    // would pass without having tested anything.
    await questions(page).filter({ hasText: purpose }).first().waitFor();
    await lockAndUnlock(page);
    // People may take the old question for the lock, and type the passcode once more. Nothing must happen then.
    await page.keyboard.type(passcode);
    // The texts are compared instead of a count, so a failure shows which question was left open,
    // and `place` names the entry.
    expect(await questions(page).allInnerTexts(), place).toEqual([]);
    expect(await state(page), place).toEqual(before);
    await page.evaluate(async () => {
      await window.inside.Navigator.uncover();
      await window.inside.Navigator.popToRoot();
    });
  }
  // A payment that was sent but is still waiting for a ledger gets its chance to appear before the
  // count is compared.
  app.ledger.node.closeLedger();
  expect(app.ledger.node.ledger().transactions.size).toBe(paid);
});

const leaving = (page: Page) => page.getByRole('dialog').getByText('needs this screen');

test('a link that arrives while the app waits for the passcode asks before it closes the question', async () => {
  const payer = newcomer('Everyday');
  const page = await open({ permissions: ['notifications'] });
  await addAccount(page, payer);
  // The ledger also holds transactions of other tests and accounts, so only payments from this
  // payer to Bob are listed.
  const paid = () =>
    [...app.ledger.node.ledger().transactions.values()]
      .filter(({ tx }) => tx.Account === payer.address && tx.Destination === bob.address)
      .map(({ tx }) => tx.Amount);

  const old = ask(payer.address, '40000000');
  const current = ask(payer.address, '25000000');
  await openLink(page, old.link);
  await acceptReview(page);
  await openLink(page, old.link);
  await openLink(page, current.link);
  await leaving(page).waitFor();
  // The button is looked up inside the notice, because the question for the passcode is still open
  // as well. Cancelling must leave that question as it was, still for 40 XRP.
  await page.getByRole('dialog', { name: 'Notice' }).getByRole('button', { name: 'Cancel' }).click();
  await shown(page, 'passcode-method').getByText(fortyToBob).waitFor();

  await openLink(page, current.link);
  await leaving(page).waitFor();
  await press(page, 'Continue');
  await shown(page, 'review-transaction-modal').getByText('25 XRP').first().waitFor();
  // No question is open at this point, only the review. A passcode typed now must neither pay the
  // old request nor accept the new one, which the list of payments confirms further down.
  await page.keyboard.type(passcode);
  await acceptReview(page);
  await shown(page, 'passcode-method')
    .getByText(/Payment: .*25 XRP.* · .*Bob/)
    .waitFor();
  await page.keyboard.type(passcode);
  await awaitSuccess(page, app.ledger);
  // Exactly one payment is expected: 25 XRP from the current link, and nothing from the 40 XRP
  // that was given up.
  expect(paid()).toEqual(['25000000']);

  // The same must hold for a question that isn't about a payment. Here the link replaces the
  // removal of the account, and the account has to be still there at the end.
  await openSettings(page, payer.address);
  await shown(page, 'remove-button').click();
  await press(page, "Yes, I'm sure");
  await shown(page, 'auth-overlay').waitFor();
  await openLink(page, old.link);
  await leaving(page).waitFor();
  await press(page, 'Continue');
  await shown(page, 'review-transaction-modal').getByText('40 XRP').first().waitFor();
  expect((await state(page)).known).toHaveLength(1);
});

test('a link can replace a payment whose scam warning is open, and later requests still work', async () => {
  const payer = newcomer('Everyday');
  const page = await open({ permissions: ['notifications'] });
  await addAccount(page, payer);
  setForTest<KnownAccount>(shop, { danger: 'CONFIRMED' });
  // `ask` pays Bob, so this request is put together by hand to reach the flagged recipient.
  const request_json = { TransactionType: 'Payment', Destination: shop.address, Amount: '40000000' };
  await openLink(page, app.backend.createRequest({ request_json, submit: true, signers: [payer.address] }).link);
  await shown(page, 'fee-picker').waitFor();
  await slideToAccept(page);
  await shown(page, 'flagged-destination-overlay').waitFor();
  await openLink(page, ask(payer.address, '25000000').link);
  await leaving(page).waitFor();
  await page.getByRole('dialog', { name: 'Notice' }).getByRole('button', { name: 'Continue' }).click();
  await shown(page, 'review-transaction-modal').getByText('25 XRP').first().waitFor();

  await acceptReview(page);
  await page.keyboard.type(passcode);
  await awaitSuccess(page, app.ledger);
  // A third request shows that neither the replaced warning nor the finished payment keeps the
  // next review from opening.
  await openLink(page, ask(payer.address).link);
  await shown(page, 'fee-picker').waitFor();
});

test('the lock cancels a payment at every step, and the payment can start again', async () => {
  const payer = newcomer('Everyday');
  const page = await open({ permissions: ['notifications'] });
  await addAccount(page, payer);
  const result = () =>
    [...app.ledger.node.ledger().transactions.values()].filter(({ tx }) => tx.Account === payer.address).length;
  // The executor of a promise runs at once, so `answer` already resolves `late` when the route
  // below is set up.
  let answer = () => {};
  const late = new Promise<void>((resolve) => {
    answer = resolve;
  });
  // Advisory requests are held until `answer` is called. After that `late` stays resolved, and
  // later ones pass without delay.
  await page.route('**/account-advisory/*', async (route) => {
    await late;
    await route.continue();
  });
  await openLink(page, ask(payer.address).link);
  await shown(page, 'fee-picker').waitFor();

  // The lock comes while the app asks the backend about the recipient.
  const asked = page.waitForRequest('**/account-advisory/*');
  // The wait for the request was set up before this slide, since a request that had already gone
  // out would be missed.
  await slideToAccept(page);
  await asked;
  await lockAndUnlock(page);
  // The reply arrives after the lock has cancelled the payment. It must not carry the payment on,
  // so the review has to offer its button again.
  answer();
  await shown(page, 'accept-button').waitFor();

  // Now a finger is recognised too late: the app has locked again.
  await page.evaluate(() => {
    const { BiometricModule, CoreRepository } = window.inside;
    BiometricModule.isSensorAvailable = async () => 'TouchID';
    // Each call overwrites both properties on the window, so `reason` tells who asked last and
    // `recognise` answers only that call.
    BiometricModule.authenticate = (reason) =>
      new Promise((resolve) => {
        Object.assign(window, { reason, recognise: () => resolve('TouchID') });
      });
    CoreRepository.saveSettings({ biometricMethod: 'TouchID' });
  });
  const prompt = () => page.evaluate(() => (window as unknown as { reason?: string }).reason);
  await slideToAccept(page);
  await expect.poll(prompt).toBe('Signing the transaction');
  // The handle keeps the function that answers the payment's prompt. The lock asks the sensor too,
  // and its call would replace `recognise` on the window.
  const finger = await page.evaluateHandle(() => (window as unknown as { recognise: () => void }).recognise);
  await lockApp(page);
  await shown(page, 'lock-overlay').waitFor();
  await finger.evaluate((recognise) => recognise());
  await expect.poll(prompt).toBe('Unlock');
  // The finger was meant for the payment, so it must not open the lock. The lock's own prompt is
  // never answered, and the passcode opens it instead.
  expect(await shown(page, 'lock-overlay').isVisible()).toBe(true);
  await page.keyboard.type(passcode);
  await shown(page, 'lock-overlay').waitFor({ state: 'detached' });
  await shown(page, 'accept-button').waitFor();
  expect(await questions(page).count()).toBe(0);
  expect(result()).toBe(0);

  // With the sensor switched off, accepting leads to the question for the passcode again.
  await page.evaluate(() => window.inside.CoreRepository.saveSettings({ biometricMethod: 'None' }));
  await acceptReview(page);
  await page.keyboard.type(passcode);
  await awaitSuccess(page, app.ledger);
  // One transaction in all: the two cancelled attempts left nothing behind, and the third was sent
  // once.
  expect(result()).toBe(1);
});

test('a card that signs while the app locks completes the payment, and a link can replace the question for a card', async () => {
  const page = await open({ permissions: ['notifications'] });
  const { address: card } = await addCard(page, app.ledger);
  await review(page, card, 'tangem-method');
  await openLink(page, ask(card, '25000000').link);
  await leaving(page).waitFor();
  await press(page, 'Continue');
  await shown(page, 'review-transaction-modal').getByText('25 XRP').first().waitFor();
  // The reader that waited for the card must be gone too, or a card held now could sign the
  // payment that was replaced.
  expect(await questions(page).count()).toBe(0);

  await acceptReview(page, 'tangem-method');
  // Holding the card is the owner's consent, so unlike a question still unanswered, this payment
  // goes through although the app locks right afterwards.
  await holdCard(page, 'Older card');
  await lockAndUnlock(page);
  await awaitSuccess(page, app.ledger);
});
