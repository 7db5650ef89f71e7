/**
 * Decides when a slide means yes. A signature or a payment depends on it, so the thumb slides back in all doubtful
 * cases.
 */
export interface SlideGesture {
  /**
   * The position of the thumb at rest, and the last position that it can reach. `end` is 0 until the track has been
   * measured.
   */
  rest: number;
  end: number;
  /** The distance that the finger has moved to the right since it came down. */
  travelled: number;
}

const CONFIRMING_SHARE = 0.8;

/** Returns the position of the thumb. It follows the finger, but never leaves the track. */
export function thumbPosition({ rest, end, travelled }: SlideGesture): number {
  return Math.max(rest, Math.min(rest + travelled, end));
}

export function isConfirmed({ rest, end, travelled }: SlideGesture): boolean {
  return end > rest && travelled > 0 && rest + travelled >= CONFIRMING_SHARE * end;
}
