/*
 * Tests how accounts are admitted to the app, with a key or with a card. The key tests check the
 * stored account, the vault that holds its private key and the signed proof sent to the backend.
 * The card tests replace the backend's answer and the network switch with mocks, and check when a
 * switch follows.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { AccountLib } from '#/ledger/account';
import { NetworkService } from '#/ledger/network/network-service';
import { Admission } from '#/services/admission';
import { BackendService } from '#/services/backend-service';
import { Interruptions } from '#/services/interruptions';
import { AccountRepository, CoreRepository, ProfileRepository } from '#/storage/repositories';
import { Vault } from '#/storage/vault';
import { serveBackend } from './backend/testing';

const sandbox = serveBackend();
// The empty `then` drops the result, because Vitest would call a function returned from this hook
// as a cleanup.
beforeEach(() => ProfileRepository.saveProfile({ uuid: 'user', deviceUUID: 'device' }).then(() => {}));

const key = AccountLib.derive.passphrase('mine');
const { address = '', keypair } = key;
const { publicKey = '', privateKey = '' } = keypair;
const record = { address, publicKey, accessLevel: 'Full' } as const;
const card = { cardId: 'C1', wallets: [{ publicKey }] };
const cardRecord = { ...record, type: 'Tangem', encryptionLevel: 'Physical' } as const;

test('adds an account and proves to the backend that the user has its key', async () => {
  // The vault is opened below with the value returned here, not with the digits themselves.
  const passcode = await CoreRepository.setPasscode('739184');
  const account = await Admission.admit({ ...record, encryptionLevel: 'Passcode' }, key);
  expect(CoreRepository.getDefaultAccount()?.address).toBe(address);
  expect(await Vault.open(publicKey, passcode)).toBe(privateKey);
  expect(account.accessLevel).toBe('Full');

  // Gives undefined until the request has been logged, so it can be polled.
  const told = () => sandbox.backend.log.find(({ call }) => call === 'POST /add-account')?.body.txblob;
  await expect.poll(told).toBeTruthy();
  // The signature can't cover itself, so it is taken off before the rest is encoded for signing
  // and verified. The comparison also ensures that the proof has no fields beyond these three.
  const { TxnSignature, ...proof } = AccountLib.binary.decode(String(told()));
  expect(proof).toEqual({ Account: address, SigningPubKey: publicKey, InvoiceID: expect.any(String) });
  const message = AccountLib.binary.encodeForSigning(proof);
  expect(AccountLib.utils.verifySignature(message, String(TxnSignature), publicKey)).toBe(true);
});

test('adds an account without the backend, but not without a passphrase for its vault', async () => {
  vi.spyOn(BackendService, 'addAccount').mockRejectedValue(new Error('offline'));
  const secured = { ...record, encryptionLevel: 'Passphrase' } as const;
  // A refused admission must leave no account behind, as the count of 0 confirms.
  await expect(Admission.admit(secured, key)).rejects.toThrow('There is no key for the vault');
  expect(AccountRepository.count()).toBe(0);
  await Admission.admit(secured, key, 'secret');
  expect(await Vault.open(publicKey, 'secret')).toBe(privateKey);
});

test.each<[string, () => unknown, string[]]>([
  ['switches to it', () => {}, ['TESTNET']],
  ['stays where the user has gone meanwhile', () => CoreRepository.saveSettings({ account: undefined }), []],
])('if the network of a card account is known late, the app %s', async (_, goOn, switched) => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  // This function and `rest` are replaced as soon as their promises are created, since a promise
  // runs its executor at once. The test can then decide when the backend answers and when the app
  // becomes idle.
  let tell = (_: { switch_to_network: string }) => {};
  vi.spyOn(BackendService, 'addAccount').mockReturnValue(new Promise((resolve) => (tell = resolve)));
  let rest = () => {};
  vi.spyOn(Interruptions, 'untilIdle').mockReturnValue(new Promise((resolve) => (rest = resolve)));
  const change = vi.spyOn(NetworkService, 'switchNetwork').mockResolvedValue();
  const admitted = Admission.admitCard(cardRecord, card, 'proof');
  // The backend hasn't answered yet, but the admission must still finish once these 5 seconds have
  // passed.
  await vi.advanceTimersByTimeAsync(5000);
  vi.useRealTimers();
  await admitted;
  tell({ switch_to_network: 'TESTNET' });
  // The answer alone must not cause a switch. The app first waits until it is idle, and `goOn`
  // uses that pause to change the default account in the second case.
  await expect.poll(() => Interruptions.untilIdle).toHaveBeenCalled();
  expect(change).not.toHaveBeenCalled();
  goOn();
  rest();
  // Lets pending promise callbacks run before the check. Otherwise the case that expects no switch
  // could pass too early. It needs the real timers restored above, as a faked timeout wouldn't
  // fire by itself.
  await new Promise((resolve) => setTimeout(resolve));
  expect(change.mock.calls.map(([{ key }]) => key)).toEqual(switched);
});

test.each([
  ['TESTNET', ['TESTNET']],
  ['MAINNET', []],
  ['NOWHERE', []],
  [undefined, []],
])('switches to the network of a card account if the app has it: %s', async (switch_to_network, switched) => {
  vi.spyOn(BackendService, 'addAccount').mockResolvedValue({ switch_to_network });
  // The switch fails here, yet the admission must succeed and leave the card account as the
  // default.
  const change = vi.spyOn(NetworkService, 'switchNetwork').mockRejectedValue(new Error('offline'));
  await Admission.admitCard(cardRecord, card, 'proof');
  expect(change.mock.calls.map(([{ key }]) => key)).toEqual(switched);
  expect(CoreRepository.getDefaultAccount()?.type).toBe('Tangem');
});
