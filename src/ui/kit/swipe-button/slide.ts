/**
 * When a slide counts as a yes. A signature or a payment hangs on this, so whatever is in doubt slides back.
 */
export interface Slide {
  /** Where the thumb rests, and how far it can go. 0 until the track has been measured. */
  rest: number;
  end: number;
  /** How far the finger is from where it touched down, to the right. */
  travelled: number;
}

const CONFIRMING_SHARE = 0.8;

/** The thumb's place under the finger; it never leaves the track. */
export function thumbPosition({ rest, end, travelled }: Slide): number {
  return Math.max(rest, Math.min(rest + travelled, end));
}

export function isConfirmed({ rest, end, travelled }: Slide): boolean {
  return end > rest && travelled > 0 && rest + travelled >= CONFIRMING_SHARE * end;
}
