/**
 * The first screen that a new user sees. All code that is imported here delays it, so other screens belong in
 * `more-screens.ts`.
 */
export { OnboardingView } from './onboarding/onboarding-view';
