/**
 * The settings, and the passcode of the app.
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

/** The content of the passcode's vault has no meaning. */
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

  /** Changes the given fields only. If an optional field is `undefined`, it is deleted. */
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

  /** The hash depends on this device. Returns an empty text if there is no hash. */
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
   * Sets the first passcode. If there are vaults already, use `AccountRepository.changePasscode`, which also changes
   * their keys.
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

  /** Returns the hash if the passcode is right, and an empty text otherwise. */
  async checkPasscode(passcode: string): Promise<string> {
    const hash = await this.hashPasscode(passcode);
    return hash && (await Vault.open(PASSCODE_VAULT, hash)) ? hash : '';
  }

  /** Early releases stored the hash in the record. This replaces it with a vault that only the passcode opens. */
  async sealStoredPasscode(): Promise<void> {
    const settings = this.getSettings();
    const hash = settings.getStoredPasscode();
    if (!hash) return;
    await Vault.create(PASSCODE_VAULT, PASSCODE_CONTENT, hash, () =>
      this.database.write(() => settings.dropStoredPasscode()),
    );
  }

  /** Deletes all records of all types. */
  purge(): void {
    this.database.write(() => this.database.deleteAll());
  }
}

export const CoreRepository = new CoreRecords(Core);
