/**
 * All classes of the database.
 */
export { Account as AccountModel } from './account';
export { AccountDetails as AccountDetailsModel } from './account-details';
export { AMMPair as AmmPairModel } from './amm-pair';
export { Contact as ContactModel } from './contact';
export { Core as CoreModel } from './core';
export { Currency as CurrencyModel } from './currency';
export { Network as NetworkModel } from './network';
export { Node as NodeModel } from './node';
export { Profile as ProfileModel } from './profile';
export { TrustLine as TrustLineModel } from './trust-line';
