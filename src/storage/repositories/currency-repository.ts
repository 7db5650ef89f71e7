/**
 * The issued currencies, with the names and pictures that the backend knows.
 */
import { Currency } from '#/storage/models/currency';
import type { Fields } from '#/storage/models/fields';
import { BaseRepository } from './base-repository';

interface Events {
  currencyUpsert: [currency: Currency];
  currencyDetailsUpdate: [currency: Currency, changes: Fields<Currency>];
}

class CurrencyRecords extends BaseRepository<Currency, Events> {
  /** Names and pictures that are stored and not given stay. */
  override async upsert(record: Fields<Currency>): Promise<Currency> {
    if (!this.hasKey(record)) throw new Error('Upsert requires primary key (id) to be set');
    const currency = await this.create(record, true);
    this.emit('currencyUpsert', currency);
    return currency;
  }

  /** Without an event. */
  async update(record: Fields<Currency>): Promise<Currency> {
    if (!this.hasKey(record)) throw new Error('Update require primary key (id) to be set');
    return this.create(record, true);
  }

  async updateCurrencyDetails(record: Fields<Currency>): Promise<Currency> {
    const currency = await this.update(record);
    this.emit('currencyDetailsUpdate', currency, record);
    return currency;
  }
}

export const CurrencyRepository = new CurrencyRecords(Currency);
