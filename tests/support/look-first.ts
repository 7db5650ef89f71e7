/**
 * People look at what has come before they press it. A test is faster: what it presses where it has just pressed something
 * else would be taken for the second half of a double click.
 */
import type { Locator, Page } from 'playwright-core';

/** The finger has slid away since: it has pressed nothing yet. */
export const forgetPress = () => void document.dispatchEvent(new PointerEvent('pointercancel'));

let isDone = false;

/** For all buttons of all pages. `dblclick`, and the mouse and the finger of a page, stay as fast as they are. */
export function lookFirst(page: Page): void {
  if (isDone) return;
  isDone = true;
  const buttons: Locator = Object.getPrototypeOf(page.locator('html'));
  for (const way of ['click', 'tap'] as const) {
    const press = buttons[way];
    buttons[way] = async function (this: Locator, options) {
      const frames = this.page().frames();
      await Promise.all(frames.map((frame) => frame.evaluate(forgetPress).catch(() => undefined)));
      return press.call(this, options);
    };
  }
}
