/**
 * Names each screen and dialog after its first heading, for screen readers.
 */

/** Matches screens and dialogs. */
export const frames = 'main, [role="dialog"]';
export const headings = 'h1, h2, h3, [role="heading"]';

let count = 0;

/** Call it when a heading was added to the page. Call the returned function before the heading is removed. */
export function nameByHeading(heading: HTMLElement): () => void {
  const frame = heading.closest(frames);
  if (!frame) return () => {};
  const nameBy = (first?: Element) => {
    if (first) frame.setAttribute('aria-labelledby', first.id);
    else frame.removeAttribute('aria-labelledby');
  };
  if (!heading.id) {
    count += 1;
    heading.id = `heading-${count}`;
  }
  const others = () => [...frame.querySelectorAll(headings)].filter(({ id }) => id);
  nameBy(others()[0]);
  return () => nameBy(others().find((other) => other !== heading));
}
