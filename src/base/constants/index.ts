/**
 * The app's fixed configuration. What the user can change is copied from here into a new database and lives on there.
 */
export { Amendments, amendmentsEntry } from './amendments';
export { AppConfig } from './app-config';
export { AppScreens } from './app-screens';
export { ErrorMessages } from './error-messages';
export { NetworkConfig } from './network-config';
