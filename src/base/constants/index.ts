/**
 * The fixed configuration of the app. Values that people can change are copied into each new database.
 */
export { Amendments, amendmentsEntry } from './amendments';
export { AppConfig } from './app-config';
export { AppScreens } from './app-screens';
export { ErrorMessages } from './error-messages';
export { NetworkConfig } from './network-config';
