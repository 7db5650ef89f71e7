/**
 * Adds an account to the app: the backend learns who owns it, the app stores it, and it becomes the account that the
 * user sees. This also works while the backend can't be reached.
 */
import type { TangemCard } from '#/base/card';
import { SHA256 } from '#/base/crypto';
import { EncryptionLevels } from '#/base/enums';
import { LoggerService } from '#/base/logger';
import { helpful } from '#/base/within';
import { AccountLib, type XRPL_Account } from '#/ledger/account';
import { NetworkService } from '#/ledger/network/network-service';
import type { Account } from '#/storage/models/account';
import type { Fields } from '#/storage/models/fields';
import { AccountRepository, CoreRepository, NetworkRepository, ProfileRepository } from '#/storage/repositories';
import { BackendService } from './backend-service';
import { TangemHelpers } from './cards/tangem-helpers';
import { Interruptions } from './interruptions';

/** The milliseconds after which the backend knows a new account and accepts its label. */
const LABEL_DELAY = 2000;

const logger = LoggerService.createLogger('Admission');

/**
 * Returns a record for the account's key to sign. It proves to the backend that the user of this device has the key. No
 * ledger accepts it as a transaction.
 */
export async function ownershipRecord(address: string): Promise<{ Account: string; InvoiceID: string }> {
  const { uuid, deviceUUID } = ProfileRepository.getProfile() ?? {};
  if (!uuid || !deviceUUID) throw new Error('The user is not registered.');
  return { Account: address, InvoiceID: await SHA256(`${uuid}.${deviceUUID}.${address}`) };
}

export const Admission = {
  /**
   * Adds an account whose key is stored on the phone. `passphrase` is only needed for an account with its own
   * passphrase.
   */
  async admit(record: Fields<Account>, key: XRPL_Account, passphrase?: string): Promise<Account> {
    const { address = '', label } = record;
    const { signedTransaction } = AccountLib.sign(await ownershipRecord(address), key);
    register(address, label, signedTransaction);
    return select(await AccountRepository.add(record, key.keypair.privateKey, vaultKey(record, passphrase)));
  },

  /** Adds an account whose key is on a card. `proof` is the ownership record with the card's signature. */
  async admitCard(record: Fields<Account>, card: TangemCard, proof: string): Promise<Account> {
    const { address = '', label } = record;
    const registered = register(address, label, proof, TangemHelpers.GetCardId(card));
    const network = await helpful(registered).catch(() => undefined);
    if (network) await switchTo(network);
    const account = select(await AccountRepository.add(record));
    if (!network) void switchLater(registered);
    return account;
  },

  /** Adds an account whose key the app doesn't have. */
  admitReadonly: async (record: Fields<Account>): Promise<Account> => select(await AccountRepository.add(record)),
};

/**
 * Tells the backend about the account. Never fails. Resolves to the key of the network for which the account was made,
 * if there is one.
 */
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

/**
 * Returns the passcode or passphrase that protects the account's key. Reads it at the last moment, because people may
 * have changed the passcode since they began.
 */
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

/**
 * Switches the network when the backend answers late. Waits until people aren't busy, so that they lose nothing, and
 * does nothing if they have chosen another network or account meanwhile.
 */
async function switchLater(registered: Promise<string | undefined>): Promise<void> {
  const before = inUse();
  const network = await registered;
  if (!network) return;
  await Interruptions.untilIdle();
  if (inUse() === before) await switchTo(network);
}

function select(account: Account): Account {
  CoreRepository.saveSettings({ account });
  return account;
}
