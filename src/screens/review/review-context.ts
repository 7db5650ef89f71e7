import { createContext, useContext } from 'react';
import { useObserved } from '#/screens/components/observed';
import type { ReviewSession } from './review-session';

export interface Review {
  session: ReviewSession;
  /** Called by the button in the header. */
  onClose: () => void;
  /** Called by the button below the result. */
  onFinish: () => void;
  onAddAccount: () => void;
  /** `true` after a step couldn't be drawn. The following steps then leave out everything that isn't necessary. */
  isPlain: boolean;
}

/** What the modal gives to its steps. */
export const ReviewContext = createContext<Review | undefined>(undefined);

/** Draws the step again after each change of the session. */
export function useReview(): Review {
  const review = useContext(ReviewContext);
  if (!review) throw new Error('A step of the review is drawn by the review only.');
  useObserved(review.session);
  return review;
}
