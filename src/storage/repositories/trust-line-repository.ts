/**
 * The trust lines of all accounts. The accounts' refresh writes them, and people sort them and mark favourites.
 */
import type { Fields } from '#/storage/models/fields';
import { TrustLine } from '#/storage/models/trust-line';
import { BaseRepository } from './base-repository';

interface Events {
  trustLineUpdate: [line: TrustLine, changes: Fields<TrustLine>];
}

class TrustLineRecords extends BaseRepository<TrustLine, Events> {
  async update(record: Fields<TrustLine>): Promise<TrustLine> {
    if (!this.hasKey(record)) throw new Error('Update require primary key (id) to be set');
    const line = await this.create(record, true);
    this.emit('trustLineUpdate', line, record);
    return line;
  }
}

export const TrustLineRepository = new TrustLineRecords(TrustLine);
