/**
 * Presses a button several times in a row, from inside the page. If the test pressed it from outside, a busy machine
 * could pause between the presses, or a press could miss a screen that is still moving.
 */
import type { Locator } from 'playwright-core';

export const pressInRow = (button: Locator, times: number): Promise<void> =>
  button.evaluate((element, count) => {
    for (let press = 0; press < count; press++) (element as HTMLElement).click();
  }, times);
