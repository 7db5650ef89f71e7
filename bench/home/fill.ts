/**
 * Stores a wallet with many accounts and tokens in the browser, where the app finds it.
 */
import { disk } from '#/platform/disk';
import { Storage } from '#/storage/database/storage';
import { AccountRepository, CoreRepository, NetworkRepository } from '#/storage/repositories';
import { picture, tokens } from './tokens';

const accounts = 20;

/**
 * The storage has to be open before the repositories are used. The benchmark leaves the page as
 * soon as this function resolves, so it waits for the disk at the end.
 */
async function fill(passcode: string): Promise<void> {
  await disk.open();
  await new Storage().initialize();
  const network = NetworkRepository.findOne({ key: 'MAINNET' });
  // All tokens have the code USD. Their issuers differ, which keeps the currency ids apart.
  const lines = tokens.map(({ issuer, name, issuerName, balance }, order) => {
    const named = { name, issuerName, issuerAvatarUrl: picture, avatarUrl: picture, updatedAt: new Date() };
    const currency = { id: `${issuer}.USD`, issuer, currencyCode: 'USD', ...named };
    return { id: `${order}.${currency.id}}`, currency, balance, order, limit: '1000000', no_ripple: true };
  });
  for (let number = 0; number < accounts; number++) {
    const address = `rAccount${number}`.padEnd(34, 'x');
    await AccountRepository.add({ address, accessLevel: 'Readonly', encryptionLevel: 'None' });
    // Only account 0 holds the 500 tokens, and it becomes the default account below. The other 19
    // have a balance but no lines.
    const details = { id: `${address}.0`, network, balance: 1000, lines: number === 0 ? lines : [] };
    const account = await AccountRepository.updateDetails(address, details);
    if (number === 0) CoreRepository.setDefaultAccount(account);
  }
  await CoreRepository.setPasscode(passcode);
  CoreRepository.saveSettings({ initialized: true, minutesAutoLock: 0 });
  await disk.settled();
}

// Functions of a module aren't global, and `page.evaluate` calls this one by its name.
Object.assign(window, { fill });
