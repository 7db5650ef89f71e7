/**
 * What a newcomer sees first. Everything in here delays it: others belong into `more-screens.ts`.
 */
export { OnboardingView } from './onboarding/onboarding-view';
