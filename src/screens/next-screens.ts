/**
 * The screens that people open first: with the buttons of home, and in the first run. They arrive before those of
 * `more-screens.ts`, so all code that is imported here delays them on a slow line.
 */
export { AccountGenerateView } from './account/generate/generate-view';
export { TokenSettingsOverlay } from './home/token-settings/token-settings-overlay';
export { HomeActionsOverlay } from './kiplets/home-actions/home-actions-overlay';
export { BiometrySetupView } from './onboarding/biometry-setup/biometry-setup-view';
export { FinishView } from './onboarding/finish/finish-view';
export { PasscodeSetupView } from './onboarding/passcode-setup/passcode-setup-view';
export { PushNotificationSetupView } from './onboarding/push-notification-setup/push-notification-setup-view';
export { ShareAccountOverlay } from './overlays/share-account/share-account-overlay';
export { SwitchAccountOverlay } from './overlays/switch-account/switch-account-overlay';
export { ScanModal } from './payments/scan/scan-modal';
export { SendView } from './payments/send/send-view';
