/**
 * Every screen, modal and overlay that the app can show.
 */
import { EventsView } from './events/events-view';
import { PlaceholderView } from './global/placeholder-view';
import { HomeView } from './home/home-view';
import { KipletsView } from './kiplets/kiplets-view';
import { BiometrySetupView } from './onboarding/biometry-setup/biometry-setup-view';
import { FinishView } from './onboarding/finish/finish-view';
import { OnboardingView } from './onboarding/onboarding-view';
import { PasscodeSetupView } from './onboarding/passcode-setup/passcode-setup-view';
import { PushNotificationSetupView } from './onboarding/push-notification-setup/push-notification-setup-view';
import { AlertOverlay } from './overlays/alert/alert-overlay';
import { LockOverlay } from './overlays/lock/lock-overlay';
import { SettingsView } from './settings/settings-view';

export const ScreenRegistry = {
  Alert: AlertOverlay,
  BiometrySetup: BiometrySetupView,
  Events: EventsView,
  FinishSetup: FinishView,
  Home: HomeView,
  Kiplets: KipletsView,
  Lock: LockOverlay,
  Onboarding: OnboardingView,
  PasscodeSetup: PasscodeSetupView,
  Placeholder: PlaceholderView,
  PushNotificationSetup: PushNotificationSetupView,
  Settings: SettingsView,
};
