/**
 * Names each screen and dialog after its first heading, for screen readers.
 */

import { identify, keepDescribed } from './dialog-texts';

/** Matches screens and dialogs. */
export const frames = 'main, [role="dialog"]';
export const headings = 'h1, h2, h3, [role="heading"]';

/** Call it when a heading was added to the page. Call the returned function before the heading is removed. */
export function nameByHeading(heading: HTMLElement): () => void {
  const frame = heading.closest<HTMLElement>(frames);
  if (!frame) return () => {};
  const nameBy = (first?: Element) => {
    if (first) frame.setAttribute('aria-labelledby', first.id);
    else frame.removeAttribute('aria-labelledby');
  };
  identify(heading);
  const others = () => [...frame.querySelectorAll(headings)].filter(({ id }) => id);
  nameBy(others()[0]);
  if (frame.role === 'dialog') keepDescribed(frame);
  return () => nameBy(others().find((other) => other !== heading));
}
