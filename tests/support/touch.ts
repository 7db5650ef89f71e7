/**
 * Moves a finger on the screen. As on a phone, the browser decides whether it scrolls or the page gets the touch.
 */
import type { Page } from 'playwright-core';

export interface Point {
  x: number;
  y: number;
}

const STEPS = 8;

export async function putFinger(page: Page, start: Point) {
  const glass = await page.context().newCDPSession(page);
  let place = start;
  await glass.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [start] });
  return {
    async moveTo(end: Point): Promise<void> {
      for (let step = 1; step <= STEPS; step++) {
        const share = step / STEPS;
        const point = { x: place.x + (end.x - place.x) * share, y: place.y + (end.y - place.y) * share };
        await glass.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [point] });
      }
      place = end;
    },
    /** `touchCancel` means that the system takes the touch away, for instance for a call. */
    async lift(how: 'touchEnd' | 'touchCancel' = 'touchEnd'): Promise<void> {
      await glass.send('Input.dispatchTouchEvent', { type: how, touchPoints: [] });
      await glass.detach();
    },
  };
}

export async function drag(page: Page, from: Point, to: Point): Promise<void> {
  const finger = await putFinger(page, from);
  await finger.moveTo(to);
  await finger.lift();
}
