/**
 * The only access to the database. There is a repository for each type of record, and each emits events about its
 * changes.
 */
export { AccountRepository } from './account-repository';
export { AmmPairRepository } from './amm-pair-repository';
export { ContactRepository } from './contact-repository';
export { CoreRepository } from './core-repository';
export { CurrencyRepository } from './currency-repository';
export { NetworkRepository } from './network-repository';
export { NodeRepository } from './node-repository';
export { ProfileRepository } from './profile-repository';
export { TrustLineRepository } from './trust-line-repository';
