/**
 * The screens of every later start: the lock, the tabs, and what may cover them at once. All code that is imported here
 * delays the start.
 */
export { EventsView } from './events/events-view';
export { PlaceholderView } from './global/placeholder-view';
export { HomeView } from './home/home-view';
export { KipletsView } from './kiplets/kiplets-view';
export { AlertOverlay } from './overlays/alert/alert-overlay';
export { ConnectionIssueOverlay } from './overlays/connection-issue/connection-issue-overlay';
export { LockOverlay } from './overlays/lock/lock-overlay';
export { SettingsView } from './settings/settings-view';
