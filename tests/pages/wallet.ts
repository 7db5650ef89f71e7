/**
 * Makes a wallet for tests and demonstrations: accounts of every kind, tokens and contacts, some with very long names.
 */
import { disk } from '#/platform/disk';
import { Navigation } from '#/platform/navigation';
import { BackendService } from '#/services/backend-service';
import {
  AccountRepository,
  ContactRepository,
  CoreRepository,
  CurrencyRepository,
  NetworkRepository,
  ProfileRepository,
} from '#/storage/repositories';
import { passcode } from '../support/new-user';

export const passphrase = 'a long password';
/**
 * Both accounts with full access get this key. They differ in address, in public key and in what
 * encrypts them.
 */
const privateKey = '00D78B9735C3F26501C7337B8A5727FD53A6EFDBC6AA55984F098488561F985E23';

export const everyday = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
export const savings = 'rPEPPER7kfTD9w2To4CQk6UCfuHM9c6GDY';
export const lookedAt = 'rDTXLQ7ZKZVKz33zJbHjgVShjsBnqMBhmN';
export const issuer = 'rvYAfWj5gh67oV6fW32ZzP3Aw4Eubs59B';

/**
 * Draws a square with one letter as a data URL, so the picture needs no request to a server.
 */
const picture = (letter: string, color: string) =>
  `data:image/svg+xml;utf8,<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40"><path fill="${color}" d="M0 0h40v40H0z"/><text x="20" y="27" fill="#fff" font-family="sans-serif" font-size="19" font-weight="700" text-anchor="middle">${letter}</text></svg>`;

/**
 * The three cases are an ordinary token, one with neither issuer name, picture nor balance, and
 * one with long names and a balance of 16 digits.
 */
const tokens = [
  { currencyCode: 'USD', issuerName: 'Marrowby', balance: '2480.5', color: '#2b9c67' },
  { currencyCode: '534F4C4F00000000000000000000000000000000', issuerName: '', balance: '0', color: '' },
  {
    currencyCode: 'EUR',
    name: 'Certificates of the river company',
    issuerName: 'A long name of an issuer',
    balance: '9999999999999999',
    color: '#3666cc',
  },
];

/**
 * The passcode comes first, because the key that it returns encrypts the everyday account.
 * `settings` can replace what is saved at the end.
 */
export async function makeWallet(settings: object = {}): Promise<void> {
  const key = await CoreRepository.setPasscode(passcode);
  const passphraseAccount = { label: 'Savings for the long journey around the whole wide world', order: 1 };
  const own = { accessLevel: 'Full', encryptionLevel: 'Passcode' } as const;
  await AccountRepository.add(
    { address: everyday, label: 'Everyday', publicKey: 'A', order: 0, ...own },
    privateKey,
    key,
  );
  // `encryptionLevel` must come after `...own`, which would otherwise set it back to `Passcode`.
  // The last argument is the passphrase itself, not the key of the passcode.
  await AccountRepository.add(
    { address: savings, publicKey: 'B', ...passphraseAccount, ...own, encryptionLevel: 'Passphrase' },
    privateKey,
    passphrase,
  );
  // An account that is only looked at has no private key, so neither a key nor a secret is passed.
  await AccountRepository.add({
    address: lookedAt,
    label: 'Family trip',
    accessLevel: 'Readonly',
    encryptionLevel: 'None',
    order: 2,
  });

  const network = NetworkRepository.findOne({ key: 'MAINNET' });
  // `Promise.all` keeps the order of `tokens`, whichever record is stored first. `balance` and
  // `color` are taken out, because they don't belong to the record of the currency.
  const lines = await Promise.all(
    tokens.map(async ({ balance, color, ...token }, order) => {
      // For `USD` this draws a `U`. An empty color is passed on as it is, so that token has no
      // picture.
      const issuerAvatarUrl = color && picture(token.currencyCode.slice(0, 1), color);
      const record = {
        id: `${issuer}.${token.currencyCode}`,
        issuer,
        issuerAvatarUrl,
        updatedAt: new Date(),
        ...token,
      };
      const currency = await CurrencyRepository.upsert(record);
      return { id: `${everyday}.${currency.id}}`, currency, balance, order };
    }),
  );
  const id = (address: string) => `${address}.${network?.networkId}`;
  await AccountRepository.updateDetails(everyday, {
    id: id(everyday),
    network,
    balance: 12480.529317,
    ownerCount: 3,
    lines,
  });
  await AccountRepository.updateDetails(savings, { id: id(savings), network, balance: 12 });
  await ContactRepository.add({ id: 'maya', address: issuer, name: 'Maya', destinationTag: '12' });

  // The settings take the stored record of the account, not its address, so it is looked up after
  // its details are complete.
  const account = AccountRepository.findOne({ address: everyday });
  // In whole seconds, whereas `Date.now()` gives milliseconds. Together with the 1000 minutes
  // below, the wallet counts as unlocked for more than 16 hours.
  const lastUnlockedTimestamp = Math.floor(Date.now() / 1000);
  CoreRepository.saveSettings({
    initialized: true,
    lastUnlockedTimestamp,
    minutesAutoLock: 1000,
    account,
    ...settings,
  });
  // `saveSettings` isn't awaited. Without this line, a page that reloads right away could miss the
  // last writes.
  await disk.settled();
}

/** Registers the wallet with the backend, which only answers wallets that it knows. */
export async function register(): Promise<void> {
  // The services start after the first screen.
  await Navigation.loadMore();
  // Activation needs both records and yields the token. The profile is saved last, so nothing is
  // stored if one of the two calls fails.
  const { user, device } = await BackendService.initUser();
  const accessToken = await BackendService.activateDevice(user, device);
  await ProfileRepository.saveProfile({ uuid: user.uuid, deviceUUID: device.uuid, accessToken });
}
