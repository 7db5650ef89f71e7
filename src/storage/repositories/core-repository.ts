/**
 * The settings record and the app's passcode.
 */
import { Platform } from 'react-native';
import { AppConfig } from '#/base/constants';
import { HMAC256, SHA512 } from '#/base/crypto';
import { GetDeviceUniqueId } from '#/base/device';
import { EncryptionLevels } from '#/base/enums';
import { UUIDEncoding } from '#/base/strings';
import type { Account } from '#/storage/models/account';
import { Core } from '#/storage/models/core';
import type { Fields } from '#/storage/models/fields';
import type { Network } from '#/storage/models/network';
import { PASSCODE_VAULT, Vault } from '#/storage/vault';
import { BaseRepository } from './base-repository';

/** What the passcode's vault says does not matter. */
const PASSCODE_CONTENT = 'open';

interface Events {
  updateSettings: [settings: Core, changes: Fields<Core>];
}

class CoreRecords extends BaseRepository<Core, Events> {
  getSettings(): Core {
    const [settings] = this.findAll();
    if (!settings) throw new Error('Core settings object not found!');
    return settings;
  }

  /** Fields that aren't given keep their values; an optional one given as undefined becomes empty. */
  saveSettings(changes: Fields<Core>): void {
    if ('passcode' in changes) throw new Error('The passcode changes together with the vaults only.');
    const settings = this.getSettings();
    this.safeWrite(
      () => Object.assign(settings, changes),
      () => this.emit('updateSettings', settings, changes),
    );
  }

  getAppCurrency(): string {
    return this.getSettings().currency || AppConfig.defaultCurrency;
  }

  getSelectedNetwork(): Network | undefined {
    return this.getSettings().network;
  }

  getDefaultAccount(): Account | undefined {
    return this.getSettings().account;
  }

  setDefaultAccount(account: Account): void {
    this.saveSettings({ account });
  }

  setDefaultNetwork(network: Network): void {
    this.saveSettings({ network });
  }

  isDeveloperModeEnabled(): boolean {
    return this.getSettings().developerMode;
  }

  /** Bound to this device; "" when there is no hash. */
  async hashPasscode(passcode: string): Promise<string> {
    try {
      const id = GetDeviceUniqueId();
      if (!id) return '';
      const key = Platform.OS === 'ios' ? UUIDEncoding.toHex(id) : id.padStart(16, '0');
      return await HMAC256(await SHA512(passcode), key);
    } catch {
      return '';
    }
  }

  /**
   * For the first passcode. Once there are vaults that open with it, it is replaced by `changePasscode` of the accounts
   * only, which takes them along.
   */
  async setPasscode(passcode: string): Promise<string> {
    try {
      const hash = await this.hashPasscode(passcode);
      const vaults = this.database.matching('Account', { encryptionLevel: EncryptionLevels.Passcode });
      if (!hash || !vaults.isEmpty()) return '';
      await Vault.create(PASSCODE_VAULT, PASSCODE_CONTENT, hash);
      this.getSettings().holdPasscode(hash);
      return hash;
    } catch {
      return '';
    }
  }

  /** Gives the hash of the right passcode, "" for any other. */
  async checkPasscode(passcode: string): Promise<string> {
    const hash = await this.hashPasscode(passcode);
    return hash && (await Vault.open(PASSCODE_VAULT, hash)) ? hash : '';
  }

  /** Early releases left the hash in the record. At their first start with this one, what it opens takes its place. */
  async sealStoredPasscode(): Promise<void> {
    const settings = this.getSettings();
    const hash = settings.getStoredPasscode();
    if (!hash) return;
    await Vault.create(PASSCODE_VAULT, PASSCODE_CONTENT, hash, () =>
      this.database.write(() => settings.dropStoredPasscode()),
    );
  }

  /** Deletes everything, of every kind. */
  purge(): void {
    this.database.write(() => this.database.deleteAll());
  }
}

export const CoreRepository = new CoreRecords(Core);
