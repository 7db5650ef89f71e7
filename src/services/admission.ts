/**
 * The way of an account into the app: the backend learns whose it is, the account is stored, and it becomes the one that
 * the user sees. The backend may be out of reach; the account comes in all the same.
 */
import type { Card } from '#/base/card';
import { SHA256 } from '#/base/crypto';
import { EncryptionLevels } from '#/base/enums';
import { LoggerService } from '#/base/logger';
import { AccountLib, type XRPL_Account } from '#/ledger/account';
import { NetworkService } from '#/ledger/network/network-service';
import type { Account } from '#/storage/models/account';
import type { Fields } from '#/storage/models/fields';
import { AccountRepository, CoreRepository, NetworkRepository, ProfileRepository } from '#/storage/repositories';
import { BackendService } from './backend-service';
import { TangemHelpers } from './cards/tangem-helpers';
import { Arrivals } from './links/arrivals';

/** Milliseconds until the backend knows a new account well enough to take its label. */
const LABEL_DELAY = 2000;
/** Milliseconds that a card account waits for the backend to name its network. */
const LONGEST_WAIT = 5000;

const logger = LoggerService.createLogger('Admission');

/** Signed by an account's key, it tells the backend that the user of this device holds the key. No ledger takes it. */
export async function ownershipRecord(address: string): Promise<{ Account: string; InvoiceID: string }> {
  const { uuid, deviceUUID } = ProfileRepository.getProfile() ?? {};
  if (!uuid || !deviceUUID) throw new Error('The user is not registered.');
  return { Account: address, InvoiceID: await SHA256(`${uuid}.${deviceUUID}.${address}`) };
}

export const Admission = {
  /** An account whose key the phone keeps. `passphrase` is that of an account with extra security. */
  async admit(record: Fields<Account>, key: XRPL_Account, passphrase?: string): Promise<Account> {
    const { address = '', label } = record;
    const { signedTransaction } = AccountLib.sign(await ownershipRecord(address), key);
    register(address, label, signedTransaction);
    return select(await AccountRepository.add(record, key.keypair.privateKey, vaultKey(record, passphrase)));
  },

  /** `proof` is the ownership record with the card's signature. */
  async admitCard(record: Fields<Account>, card: Card, proof: string): Promise<Account> {
    const { address = '', label } = record;
    const waited = new Promise<undefined>((resolve) => setTimeout(resolve, LONGEST_WAIT));
    const registered = register(address, label, proof, TangemHelpers.GetCardId(card));
    const network = await Promise.race([registered, waited]);
    if (network) await switchTo(network);
    const account = select(await AccountRepository.add(record));
    if (!network) void switchLater(registered);
    return account;
  },

  /** An account to look at. */
  admitReadonly: async (record: Fields<Account>): Promise<Account> => select(await AccountRepository.add(record)),
};

/** Never fails. Gives the network that the account is made for, if there is one. */
async function register(address: string, label: string | undefined, proof: string, cardId?: string) {
  try {
    const { switch_to_network } = await BackendService.addAccount(address, proof, cardId);
    setTimeout(() => tellLabel(address, label), LABEL_DELAY);
    return switch_to_network;
  } catch (failure) {
    logger.warn('The backend did not take the account', failure);
  }
}

function tellLabel(address: string, label?: string): void {
  BackendService.privateAccountInfo(address, label, true).catch((failure) =>
    logger.warn('The backend did not take the label', failure),
  );
}

/** Read at the last moment: the user may have changed the passcode since the wizard was opened. */
function vaultKey({ encryptionLevel }: Fields<Account>, passphrase?: string): string {
  const isOwn = encryptionLevel === EncryptionLevels.Passphrase;
  const key = isOwn ? passphrase : CoreRepository.getSettings().passcode;
  if (!key) throw new Error('There is no key for the vault of the account.');
  return key;
}

async function switchTo(key: string): Promise<void> {
  const [network, another] = NetworkRepository.findBy('key', key);
  if (!network || another || key === NetworkService.getNetwork().key) return;
  await NetworkService.switchNetwork(network).catch((failure) => logger.warn('The network did not change', failure));
}

const inUse = () => `${NetworkService.getNetwork().key} ${CoreRepository.getDefaultAccount()?.address}`;

/** Unless the user has chosen another network or account by then. Nothing that he has begun meanwhile is lost. */
async function switchLater(registered: Promise<string | undefined>): Promise<void> {
  const before = inUse();
  const network = await registered;
  if (!network) return;
  await Arrivals.untilIdle();
  if (inUse() === before) await switchTo(network);
}

function select(account: Account): Account {
  CoreRepository.saveSettings({ account });
  return account;
}
