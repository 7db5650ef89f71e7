/**
 * The app's encrypted database. This file updates an older file, opens it, or fills a new one.
 */
import { AppConfig } from '#/base/constants';
import { LoggerService } from '#/base/logger';
import { Preferences } from '#/base/preferences';
import {
  closeDatabase,
  type Database,
  databaseExists,
  deleteDatabase,
  openDatabase,
  schemaVersionOf,
} from '#/platform/objects';
import * as models from '#/storage/models';
import * as Repositories from '#/storage/repositories';
import { Vault } from '#/storage/vault';
import { SchemaVersions } from './schemas';
import { currentVersion } from './schemas/current';
import { populateDataStore } from './seeding';

const { path } = AppConfig.storage;

interface DatabaseConfig {
  path: string;
  key: Uint8Array;
}

export class Storage {
  dataStore?: Database;
  private readonly logger = LoggerService.createLogger('Storage');

  /** Resolves before all changes are saved, so that no screen has to wait for that. */
  async initialize(): Promise<void> {
    const config = await this.getConfig();
    this.runMigrations(config);
    this.dataStore = this.open(config);
    this.initRepositories(this.dataStore);
    this.populateDataStoreIfNeeded(this.dataStore);
    const { AccountRepository, CoreRepository } = Repositories;
    await CoreRepository.sealStoredPasscode();
    // If the app ended while it added or removed an account, none is selected. The home screen would look as if there
    // were no accounts.
    if (AccountRepository.count() > 0 && !CoreRepository.getDefaultAccount()) await AccountRepository.selectFirst();
  }

  /** Makes a new key for a new file only. An existing file can't be read without its own key. */
  async getConfig(): Promise<DatabaseConfig> {
    if (Storage.isDataStoreFileExist() && !(await Vault.isStorageEncryptionKeyExist())) {
      throw new Error('Could not decrypt data: the key of the database is missing.');
    }
    return { path, key: await Vault.getStorageEncryptionKey() };
  }

  /** Updates one version at a time. If a migration fails, the file stays at the version before it. */
  runMigrations(config: DatabaseConfig): void {
    const current = schemaVersionOf(config.path, config.key);
    this.logger.debug(`Current schema version: v${current}`);
    if (current === -1 || current >= currentVersion) {
      this.logger.debug('Schema version is latest, No migration needed.');
      return;
    }
    this.logger.warn(`Needs migration (latest v${currentVersion}), preforming migrations ... `);
    let reached = current;
    for (const { schemaVersion, schemas, migration } of SchemaVersions) {
      if (schemaVersion <= current) continue;
      if (schemaVersion !== reached + 1) throw new Error(`The migration to version ${reached + 1} is missing.`);
      reached = schemaVersion;
      const records = Object.values(schemas).map(({ schema }) => schema);
      openDatabase({ ...config, schemas: records, version: schemaVersion, migration });
      this.logger.warn(`Successfully migrate to v${schemaVersion}`);
      this.close();
    }
  }

  open(config: DatabaseConfig): Database {
    return openDatabase({ ...config, schemas: Object.values(models), version: currentVersion });
  }

  close(): void {
    closeDatabase(path);
    this.dataStore = undefined;
  }

  initRepositories(database: Database): void {
    try {
      for (const repository of Object.values(Repositories)) repository.initialize(database);
    } catch (failure) {
      this.logger.error('initRepositories', failure);
      throw failure;
    }
  }

  /** Also needed if the first start was interrupted, or if an old file never had settings. */
  populateDataStoreIfNeeded(database: Database): void {
    if (!database.objects('Core').isEmpty()) return;
    try {
      populateDataStore(database);
    } catch (failure) {
      this.logger.error('populateDataStoreIfNeeded', failure);
      throw failure;
    }
  }

  /**
   * Keeps the key, because the next start uses it for the new file. It also keeps the list of signed requests: people
   * may add the same accounts again, and must not pay those requests twice.
   */
  static wipe(): void {
    deleteDatabase(path);
    // They have the addresses of the accounts.
    void Preferences.del('PUSH_ACCOUNTS');
    void Preferences.del('SENT_PAYMENTS');
  }

  static isDataStoreFileExist(): boolean {
    return databaseExists(path);
  }
}
