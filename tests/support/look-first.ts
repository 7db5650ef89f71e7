/**
 * People look at a new screen or question before they press something on it. Tests are faster, so the app would ignore
 * their press, for instance as the second half of a double click. This module prevents that.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import type { Locator, Page } from 'playwright-core';

/**
 * Makes the app forget the last press, as if the finger had moved away before it was lifted. Also ends the time for
 * which a new question takes no press.
 */
export function forgetPress(): void {
  document.dispatchEvent(new PointerEvent('pointercancel'));
  for (const animation of document.getAnimations()) {
    if (animation instanceof CSSAnimation && animation.animationName.includes('unread')) animation.finish();
  }
}

/** The app ignores a second press on the same button for this time, in milliseconds. */
const doublePressMs = 500;

/** When each button was last pressed, by the way in which tests find it. */
const lastPresses = new Map<string, number>();

let isDone = false;

/** Changes `click` and `tap` for all pages. `dblclick`, `page.mouse` and `page.touchscreen` stay as they are. */
export function lookFirst(page: Page): void {
  if (isDone) return;
  isDone = true;
  const buttons: Locator = Object.getPrototypeOf(page.locator('html'));
  for (const way of ['click', 'tap'] as const) {
    const press = buttons[way];
    buttons[way] = async function (this: Locator, options) {
      await this.waitFor({ timeout: options?.timeout });
      const sinceLast = performance.now() - (lastPresses.get(String(this)) ?? 0);
      if (sinceLast < doublePressMs) await sleep(doublePressMs - sinceLast + 10);
      const frames = this.page().frames();
      await Promise.all(frames.map((frame) => frame.evaluate(forgetPress).catch(() => undefined)));
      await press.call(this, options);
      lastPresses.set(String(this), performance.now());
    };
  }
}
