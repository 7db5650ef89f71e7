/**
 * Presses one right after the other. Made from outside, a busy machine could take a rest between them, or still be sliding
 * the screen, so that one of them misses.
 */
import type { Locator } from 'playwright-core';

export const pressInRow = (button: Locator, times: number): Promise<void> =>
  button.evaluate((element, count) => {
    for (let press = 0; press < count; press++) (element as HTMLElement).click();
  }, times);
