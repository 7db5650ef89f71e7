/**
 * The asset pairs behind the pool tokens that accounts hold.
 */
import { AMMPair } from '#/storage/models/amm-pair';
import { BaseRepository } from './base-repository';

export const AmmPairRepository = new BaseRepository(AMMPair);
