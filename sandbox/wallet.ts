/**
 * Sets up a wallet with the app's services, a backend and a ledger, for tests in Node.
 */
import { afterAll, beforeAll, beforeEach, expect, vi } from 'vitest';
import { WebSocket } from 'ws';
import { NavigationService, RootType } from '#/app/navigation/navigation-service';
import { Localize } from '#/base/localize';
import { settings } from '#/base/settings';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { paces } from '#/platform/ledger-client/pace';
import type { Account } from '#/storage/models/account';
import type { Fields } from '#/storage/models/fields';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { serveBackend } from './backend/testing';
import type { KnownAccount } from './fixtures/accounts';
import { type LedgerServer, startLedger } from './ledger';
import { keyOf } from './ledger/signer';

const PASSCODE = '123456';

/**
 * Call this once at the top of a test file. Each test then starts with a new installation that has a passcode and no
 * accounts.
 */
export function serveWallet() {
  const services = serveBackend();
  let ledger: LedgerServer;

  /** The app uses the ledger's usual addresses, but this ledger has another port. */
  class RedirectedSocket extends WebSocket {
    constructor(address: string) {
      super(address.replace(new URL(settings.customNodeProxy).origin.replace('http', 'ws'), ledger.url));
    }
  }

  beforeAll(async () => {
    ledger = await startLedger({ closeSeconds: 0.2 });
    vi.stubGlobal('WebSocket', RedirectedSocket);
    // The app makes phones vibrate through `navigator`, which older versions of Node don't have.
    vi.stubGlobal('navigator', {});
    await Localize.setLocale('en');
  });
  beforeEach(async () => {
    // These ledgers close twenty times as fast as real ones, so the app sends more requests than its limit allows.
    paces.clear();
    await CoreRepository.setPasscode(PASSCODE);
    NetworkService.destroyConnection();
    NavigationService.emit('setRoot', RootType.DefaultRoot);
    await expect.poll(() => LedgerService.getLedgerStatus().LastLedger).toBeGreaterThan(0);
  });
  afterAll(async () => {
    NetworkService.reinstate();
    await ledger.close();
  });

  return {
    get backend() {
      return services.backend;
    },
    get ledger() {
      return ledger;
    },
    /** Adds an account with full access that is protected by the passcode. `changes` replaces these values. */
    addAccount({ address, seed = '', name }: KnownAccount, changes: Fields<Account> = {}): Promise<Account> {
      const { publicKey, privateKey } = keyOf(seed).keypair;
      const access = { accessLevel: 'Full', encryptionLevel: 'Passcode', type: 'Regular' } as const;
      const record = { address, publicKey, label: name, ...access, ...changes };
      return AccountRepository.add(record, privateKey, CoreRepository.getSettings().passcode);
    },
  };
}
