/*
 * Drives `ImportWizard` without any screen, by calling the functions in `steps` as the step
 * components do. Storage is a test database, while the ledger and the dialogs are spies, so a test
 * decides what the ledger replies and presses dialog buttons by calling their `onPress`. Each read
 * of `wizard.steps` builds a new object: tests read it again to see current values, and keep an
 * old one to imitate input from a step that has been left. Moves that wait for the ledger or
 * storage are polled, the others are checked at once.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { AccountLib } from '#/ledger/account';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { networkOf } from '#/ledger/network/testing';
import { dialogs } from '#/platform/dialogs';
import type { Account } from '#/storage/models/account';
import type { Fields } from '#/storage/models/fields';
import { AccountRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { type ImportOptions, ImportWizard } from './import-wizard';

const one = AccountLib.derive.passphrase('one');
const two = AccountLib.derive.passphrase('two');
/**
 * Shows nothing, but records each call, which is where the tests find the message and the buttons
 * of the latest dialog.
 */
const alert = vi.spyOn(dialogs, 'alert').mockImplementation(() => {});
const ledger = vi.spyOn(LedgerService, 'getAccountInfo');
/**
 * Has no `error`, so the wizard takes the account as activated. Tests merge in `actNotFound` to
 * get an unused account.
 */
const reply = { id: 1, __networkId: 0 };

beforeEach(async () => {
  await openTestStorage();
  alert.mockClear();
  // `mockReset` also drops replies set by an earlier test, such as the promise that never settles.
  // `mockClear` is enough for `alert`, whose empty implementation must stay.
  ledger.mockReset().mockResolvedValue(reply);
  NetworkService.status = 'Connected';
});

const full = { accessLevel: 'Full', encryptionLevel: 'Passphrase' } as const;
const readOnly = { accessLevel: 'Readonly', encryptionLevel: 'None' } as const;

/**
 * Stores account `one`. `fields` is spread last, so it sets the access level and could replace the
 * address.
 */
function add(fields: Fields<Account>): Promise<Account> {
  const { address, keypair } = one;
  return AccountRepository.add({ address, publicKey: keypair.publicKey, ...fields }, keypair.privateKey, 'key');
}

/** Enters the secret of an account that signs for another one in the app. */
const withRegularKey = (wizard: ImportWizard) => {
  // Answers one call only. That suffices, because `mayBeMistyped` first asks for regular keys when
  // the wizard leaves `ConfirmPublicKey`.
  vi.spyOn(AccountRepository, 'getRegularKeys').mockReturnValueOnce([{} as Account]);
  withSecret(wizard);
};

/** The data of a card that has the key of `one`. */
const tangemCard = { cardId: 'C1', wallets: [{ publicKey: one.keypair.publicKey ?? '' }] };
const withSecret = (wizard: ImportWizard) => wizard.steps.setImportedAccount(one);
const withAddress = (wizard: ImportWizard) => {
  // The level survives the next call, because `takeAccount` replaces only the address, public key
  // and label.
  wizard.steps.setAccessLevel('Readonly');
  wizard.steps.setImportedAccount(new AccountLib.XRPL_Account({ address: one.address }));
};

/** Answers the question whether people want to go back to their secret. */
const answer = (text: 'Go back' | 'Cancel') =>
  alert.mock.lastCall?.[0].buttons?.find((button) => button.text === text)?.onPress?.();

// The last column is either the step that is reached or a part of the refusal's message. The
// card's row enters nothing, since the constructor already takes the account from the card.
test.each<[string, Fields<Account> | undefined, ImportOptions, (wizard: ImportWizard) => void, string]>([
  ['accepts the secret of a new account', undefined, {}, withSecret, 'ConfirmPublicKey'],
  ['refuses a secret that the app already has', full, {}, withSecret, 'has already been imported'],
  ['accepts the secret of a read-only account', readOnly, {}, withSecret, 'ConfirmPublicKey'],
  ['refuses the address of a read-only account', readOnly, {}, withAddress, 'Account already exists!'],
  ['refuses the address of an account whose secret the app has', full, {}, withAddress, 'Account already exists!'],
  ['refuses the card of a read-only account', readOnly, { tangemCard }, () => {}, 'Account already exists!'],
])('%s', async (_, stored, options, enter, outcome) => {
  if (stored) await add(stored);
  const wizard = new ImportWizard(options);
  enter(wizard);
  // Runs to its end without waiting, because the ledger is asked only on leaving
  // `ConfirmPublicKey`. The outcome can therefore be checked directly.
  wizard.steps.goNext('ConfirmPublicKey');
  if (outcome === 'ConfirmPublicKey') expect(wizard.currentStep).toBe(outcome);
  else expect(alert.mock.lastCall?.[0].message).toContain(outcome);
});

test('upgrades a read-only account with its own secret only, and keeps its label', async () => {
  const wizard = new ImportWizard({ upgradeAccount: await add(readOnly) });
  wizard.steps.setImportedAccount(two);
  wizard.steps.goNext('ConfirmPublicKey');
  expect(alert.mock.lastCall?.[0].message).toContain('belongs to another r-address');
  expect(wizard.currentStep).toBe('SecretType');

  // The refusal made the wizard forget the account of `two`, so a secret has to be entered again.
  // This time the address matches, and `ConfirmPublicKey` is skipped for `SecurityStep`.
  withSecret(wizard);
  wizard.steps.goNext('ConfirmPublicKey');
  expect(wizard.currentStep).toBe('SecurityStep');
  wizard.steps.goNext('LabelStep');
  expect(wizard.currentStep).toBe('FinishStep');
});

test('imports a read-only account without asking for the passcode', async () => {
  const ask = vi.spyOn(Navigator, 'showOverlay').mockResolvedValue(false);
  const wizard = new ImportWizard({});
  withAddress(wizard);
  // Without a step, `goNext` stores the account instead of moving on.
  wizard.steps.goNext();
  await expect.poll(() => AccountRepository.findOne({ address: one.address })).toMatchObject(readOnly);
  // Comes after the poll, so that it covers the whole import and not just its start.
  expect(ask).not.toHaveBeenCalled();
});

test('stops waiting for the ledger when the connection is lost, and lets people compare the address', async () => {
  // This request never settles, so only the lost connection or the time limit can end the wait.
  ledger.mockReturnValue(new Promise(() => {}));
  const wizard = new ImportWizard({});
  withSecret(wizard);
  wizard.steps.goNext('ConfirmPublicKey');
  wizard.steps.goNext('SecurityStep');
  expect(wizard.steps.isLoading).toBe(true);
  NetworkService.emit('stateChange', 'Disconnected');
  await expect.poll(() => alert.mock.lastCall?.[0].message).toContain(one.address);
  // The first button declines, so the wizard stops loading and stays on the step. The second one,
  // pressed further down, goes on.
  alert.mock.lastCall?.[0].buttons?.[0]?.onPress?.();
  await expect.poll(() => wizard.steps.isLoading).toBe(false);
  expect(wizard.currentStep).toBe('ConfirmPublicKey');

  NetworkService.status = 'Disconnected';
  // Without this, the poll below would pass on the dialog from the first half.
  alert.mockClear();
  wizard.steps.goNext('SecurityStep');
  await expect.poll(() => alert).toHaveBeenCalled();
  alert.mock.lastCall?.[0].buttons?.[1]?.onPress?.();
  await expect.poll(() => wizard.currentStep).toBe('SecurityStep');
});

test('ignores answers and input that come after the user has gone back', async () => {
  let reveal = (_: typeof reply) => {};
  ledger.mockReturnValueOnce(
    new Promise((resolve) => {
      // The promise runs this function as soon as it is created, so `reveal` is already the real
      // resolver when the test calls it.
      reveal = resolve;
    }),
  );
  await add(readOnly);
  const wizard = new ImportWizard({});
  withSecret(wizard);
  wizard.steps.goNext('ConfirmPublicKey');
  // Kept on purpose: these functions belong to this visit of the step, and the calls after going
  // back must have no effect.
  const given = wizard.steps;
  given.goNext('SecurityStep');
  expect(wizard.steps.isLoading).toBe(true);
  given.goBack();
  answer('Go back');
  given.goNext('SecurityStep');
  given.setLabel('late');
  // If this late answer still counted, the wizard would open `ExplainActivation`.
  reveal(Object.assign({ error: 'actNotFound' }, reply));
  await ledger.mock.results[0]?.value;
  expect(wizard.currentStep).toBe('AccessLevel');
  expect(wizard.steps).toMatchObject({ isLoading: false, account: { address: one.address } });
  expect(wizard.steps.account.label).toBeUndefined();

  alert.mockClear();
  // The app doesn't have this account, so it needs a label, although the first account was found in the app.
  wizard.steps.setImportedAccount(two);
  wizard.steps.goNext('ConfirmPublicKey');
  wizard.steps.goNext('SecurityStep');
  await expect.poll(() => wizard.currentStep).toBe('SecurityStep');
  // Going back reset `upgradeTarget`, which had pointed to `one`. Had it stayed, the new secret
  // would be refused as belonging to another address.
  wizard.steps.goNext('LabelStep');
  expect(wizard.currentStep).toBe('LabelStep');
  expect(alert).not.toHaveBeenCalled();
});

test('opens no step while the user thinks about going back to his secret, and then lets him go on or back', async () => {
  const wizard = new ImportWizard({});
  withSecret(wizard);
  wizard.steps.goNext('ConfirmPublicKey');
  const { goNext, goBack } = wizard.steps;
  // Starts a ledger request that the next line overtakes: `goBack` enters the step anew, which
  // ends the visit that the request belongs to.
  goNext('SecurityStep');
  goBack();
  // A second press brings no second question.
  goBack();
  expect(alert).toHaveBeenCalledOnce();
  // Gives everything that waits for the answer the time to run.
  await new Promise((resolve) => setTimeout(resolve));
  expect([wizard.currentStep, wizard.steps.isLoading]).toEqual(['ConfirmPublicKey', false]);

  answer('Cancel');
  // Reads `steps` again, because the `goNext` taken above belongs to the visit that ended with the
  // question.
  wizard.steps.goNext('SecurityStep');
  await expect.poll(() => wizard.currentStep).toBe('SecurityStep');
  wizard.steps.goBack();
  expect(wizard.currentStep).toBe('ConfirmPublicKey');
  wizard.steps.goBack();
  answer('Go back');
  expect(wizard.currentStep).toBe('AccessLevel');
});

test('lets the user of a card go back at once', () => {
  const wizard = new ImportWizard({ tangemCard });
  wizard.steps.goNext('ConfirmPublicKey');
  wizard.steps.goBack();
  expect(wizard.currentStep).toBe('VerifySignature');
  expect(alert).not.toHaveBeenCalled();
});

// The last column is the expected `unusedOn`: the network's name if the secret may hold a slip,
// otherwise `undefined`. All rows reach `ExplainActivation`, because the ledger knows none of the
// accounts.
test.each<[string, Fields<Account> | undefined, ImportOptions, (wizard: ImportWizard) => void, string | undefined]>([
  ['a typed secret', undefined, {}, withSecret, 'XRP Ledger'],
  ['a secret whose address the app knows', readOnly, {}, withSecret, undefined],
  ['the secret of a regular key', undefined, {}, withRegularKey, undefined],
  ['a card', undefined, { tangemCard }, () => {}, undefined],
])(
  'doubts only what may be mistyped if nobody has used the account of %s',
  async (_, stored, options, enter, place) => {
    if (stored) await add(stored);
    NetworkService.network = networkOf('MAINNET');
    ledger.mockResolvedValue(Object.assign({ error: 'actNotFound' }, reply));
    const wizard = new ImportWizard(options);
    enter(wizard);
    wizard.steps.goNext('ConfirmPublicKey');
    wizard.steps.goNext('SecurityStep');
    await expect.poll(() => wizard.currentStep).toBe('ExplainActivation');
    expect(wizard.steps.unusedOn).toBe(place);
  },
);
