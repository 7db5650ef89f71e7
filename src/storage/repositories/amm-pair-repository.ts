/**
 * The two assets behind the shares of each pool that accounts hold.
 */
import type { Database } from '#/platform/objects';
import { AMMPair } from '#/storage/models/amm-pair';
import { BaseRepository } from './base-repository';

class AmmPairRecords extends BaseRepository<AMMPair> {
  /** In earlier releases, the id of a pool was only the code of its shares. */
  override initialize(database: Database): void {
    super.initialize(database);
    const former = [...this.findAll()].filter(({ id }) => !id.includes('.'));
    if (former.length === 0) return;
    this.safeWrite(() => {
      for (const pool of former) {
        const currency = pool.line?.currency;
        if (currency) pool.id = currency.id;
        else database.delete(pool);
      }
    });
  }
}

export const AmmPairRepository = new AmmPairRecords(AMMPair);
