/**
 * The issued currencies, with their names and pictures from the backend.
 */
import { isAllowedPicture } from '#/base/endpoints';
import { readableName } from '#/base/foreign-text';
import type { Database } from '#/platform/objects';
import { Currency } from '#/storage/models/currency';
import type { Fields } from '#/storage/models/fields';
import { BaseRepository } from './base-repository';

/**
 * Both events pass the stored currency first. `changes` is the record as the caller gave it,
 * including its id, and not a computed difference.
 */
interface Events {
  currencyUpsert: [currency: Currency];
  currencyDetailsUpdate: [currency: Currency, changes: Fields<Currency>];
}

class CurrencyRecords extends BaseRepository<Currency, Events> {
  /** Earlier versions stored everything that the backend had sent, even very long texts. */
  override initialize(database: Database): void {
    super.initialize(database);
    // A currency whose texts are plain already gives `undefined`, which `?? []` turns into
    // nothing, so `changes` has just the records to rewrite. Spreading collects the currencies
    // before anything is written.
    const changes = [...this.findAll()].flatMap((currency) => withPlainTexts(currency) ?? []);
    if (changes.length > 0) this.createList(changes, true);
  }

  /** Keeps stored names and pictures that aren't given. */
  override async upsert(record: Fields<Currency>): Promise<Currency> {
    if (!this.hasKey(record)) throw new Error('Upsert requires primary key (id) to be set');
    const currency = await this.create(record, true);
    this.emit('currencyUpsert', currency);
    return currency;
  }

  /** Emits no event. */
  async update(record: Fields<Currency>): Promise<Currency> {
    if (!this.hasKey(record)) throw new Error('Update require primary key (id) to be set');
    return this.create(record, true);
  }

  async updateCurrencyDetails(record: Fields<Currency>): Promise<Currency> {
    // `update` is silent, so listeners get this one event, after the record is stored.
    const currency = await this.update(record);
    this.emit('currencyDetailsUpdate', currency, record);
    return currency;
  }
}

export const CurrencyRepository = new CurrencyRecords(Currency);

/**
 * Returns the id with the four texts if at least one of them had to change, and otherwise
 * `undefined`, which spares the currency a write.
 */
function withPlainTexts({ id, name, issuerName, avatarUrl, issuerAvatarUrl }: Currency): Fields<Currency> | undefined {
  const stored = { name, issuerName, avatarUrl, issuerAvatarUrl };
  // An address that isn't allowed is dropped. A missing one is passed on as it is, `null` or
  // `undefined`, so that the strict comparison below doesn't take it for a change.
  const pictureOf = (address?: string | null) => (address && !isAllowedPicture(address) ? '' : address);
  const plain = {
    name: name && readableName(name),
    issuerName: issuerName && readableName(issuerName),
    avatarUrl: pictureOf(avatarUrl),
    issuerAvatarUrl: pictureOf(issuerAvatarUrl),
  };
  // `plain` and `stored` have the same four members, so each cleaned text is compared with the one
  // it came from.
  const isPlain = Object.entries(plain).every(([member, text]) => text === stored[member as keyof typeof stored]);
  return isPlain ? undefined : ({ id, ...plain } as Fields<Currency>);
}
