/*
 * Draws the wait after the slide, for both the `Submitting` and the `Verifying` step.
 */
import { SubmittingView } from '#/screens/components/outcome/submitting-view';
import { useReview } from './review-context';

export function SubmittingStep() {
  const { session } = useReview();
  return <SubmittingView isVerifying={session.currentStep === 'Verifying'} />;
}
