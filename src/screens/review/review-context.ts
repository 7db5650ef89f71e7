import { createContext, useContext } from 'react';
import { useObserved } from '#/screens/components/observed';
import type { ReviewSession } from './review-session';

export interface Review {
  session: ReviewSession;
  /** By the header's button. */
  onClose: () => void;
  /** By the button of the result. */
  onFinish: () => void;
  onAddAccount: () => void;
  /** A step could not be drawn: what follows leaves out what isn't needed. */
  isPlain: boolean;
}

/** What the modal hands to the step that it shows. */
export const ReviewContext = createContext<Review | undefined>(undefined);

/** Draws the step again with every change of the review. */
export function useReview(): Review {
  const review = useContext(ReviewContext);
  if (!review) throw new Error('A step of the review is drawn by the review only.');
  useObserved(review.session);
  return review;
}
