/**
 * Fits a line of text into its room. Only what changes is written: after each writing, the browser lays out the whole page
 * before it can measure the next one, and with hundreds of them that takes minutes.
 */

/** The smallest size that stays readable, as a share of the full one. */
const leastScale = 0.5;

/** Enlarged, WebKit rounds a text and its room differently: a single point too much is measured exactly. */
function isTooWide(element: HTMLElement): boolean {
  const surplus = element.scrollWidth - element.clientWidth;
  if (surplus !== 1) return surplus > 0;
  const content = document.createRange();
  content.selectNodeContents(element);
  return content.getBoundingClientRect().width > element.getBoundingClientRect().width + 0.1;
}

/** The sizes that texts were given, and the ones that they were shrunk to. */
const sizes = new WeakMap<HTMLElement, { full: number; shrunk: string }>();

function sizeOf(text: HTMLElement): { full: number; isShrunk: boolean } {
  const known = sizes.get(text);
  const isShrunk = known !== undefined && text.style.fontSize === known.shrunk;
  return { full: isShrunk ? known.full : Number.parseFloat(getComputedStyle(text).fontSize), isShrunk };
}

/** A text shrinks with all texts inside it. Measured at the full size, so that it grows again when it gets shorter. */
export function shrinkToFit(element: HTMLElement, least = leastScale): void {
  // Those without a size of their own follow by themselves.
  const inner = [...element.querySelectorAll<HTMLElement>('*')].filter(({ style }) => style.fontSize);
  const texts = [element, ...inner].map((text) => ({ text, ...sizeOf(text) }));
  for (const { text, full, isShrunk } of texts) if (isShrunk) text.style.fontSize = `${full}px`;
  const [room, need] = [element.clientWidth, element.scrollWidth];
  if (room === 0 || !isTooWide(element)) return;
  // The browser tells whole points, and cuts several letters for a part of one.
  const share = Math.max((room - 1) / (need + 1), least);
  for (const { text, full } of texts) {
    // Rounded down, or the last letter may still be cut.
    text.style.fontSize = `${Math.floor(10 * full * share) / 10}px`;
    sizes.set(text, { full, shrunk: text.style.fontSize });
  }
}

/** Leaves out the middle of a text, so that both ends can be read. */
export function cutMiddle(element: HTMLElement, text: string): void {
  const letters = Array.from(text);
  const show = (kept: number) => {
    const tail = Math.floor(kept / 2);
    const isWhole = kept >= letters.length;
    const shown = isWhole ? text : `${letters.slice(0, kept - tail).join('')}…${letters.slice(-tail).join('')}`;
    if (element.textContent !== shown) element.textContent = shown;
    return !isTooWide(element);
  };
  if (show(letters.length) || element.clientWidth === 0) return;
  let [fitting, tooMany] = [2, letters.length];
  while (tooMany - fitting > 1) {
    const middle = Math.floor((fitting + tooMany) / 2);
    if (show(middle)) fitting = middle;
    else tooMany = middle;
  }
  show(fitting);
}
