/**
 * Fits a line of text into its element. It only writes real changes, because after each one the browser lays out the
 * whole page before it can measure the next text. With hundreds of texts, that takes minutes.
 */

/** The smallest size at which text stays readable, as a part of its full size. */
const leastScale = 0.5;

/**
 * Returns `true` if the text is wider than its element. On an enlarged page, WebKit rounds the two widths differently,
 * so a difference of a single point is measured exactly.
 */
function isTooWide(element: HTMLElement): boolean {
  const surplus = element.scrollWidth - element.clientWidth;
  if (surplus !== 1) return surplus > 0;
  const content = document.createRange();
  content.selectNodeContents(element);
  return content.getBoundingClientRect().width > element.getBoundingClientRect().width + 0.1;
}

/** The full font size of each text, and the size to which it was shrunk. */
const sizes = new WeakMap<HTMLElement, { full: number; shrunk: string }>();

function sizeOf(text: HTMLElement): { full: number; isShrunk: boolean } {
  const known = sizes.get(text);
  const isShrunk = known !== undefined && text.style.fontSize === known.shrunk;
  return { full: isShrunk ? known.full : Number.parseFloat(getComputedStyle(text).fontSize), isShrunk };
}

/**
 * Shrinks a text together with all texts inside it. It measures the text at its full size, so that a text that has
 * become shorter grows again.
 */
export function shrinkToFit(element: HTMLElement, least = leastScale): void {
  // Texts without a size of their own have the size of the text around them.
  const inner = [...element.querySelectorAll<HTMLElement>('*')].filter(({ style }) => style.fontSize);
  const texts = [element, ...inner].map((text) => ({ text, ...sizeOf(text) }));
  for (const { text, full, isShrunk } of texts) if (isShrunk) text.style.fontSize = `${full}px`;
  const [room, need] = [element.clientWidth, element.scrollWidth];
  if (room === 0 || !isTooWide(element)) return;
  // The browser only gives whole points, and cuts off several letters if a part of a point is missing.
  const share = Math.max((room - 1) / (need + 1), least);
  for (const { text, full } of texts) {
    // Rounds down, because otherwise the last letter may still be cut off.
    text.style.fontSize = `${Math.floor(10 * full * share) / 10}px`;
    sizes.set(text, { full, shrunk: text.style.fontSize });
  }
}

/** Leaves out the middle of a text that is too long, so that people can read both ends. */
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
