import { AppSizes } from '#/app/theme';

/** The width that an amount can have in a card. */
export const amountRoom = AppSizes.screen.width - 2 * (AppSizes.paddingSml + AppSizes.paddingMid);

/**
 * Returns a font size with which the whole text fits. In the font of amounts, a letter is half as wide as it is high.
 */
export const fittingSize = (text: string, largest: number, room = amountRoom): number =>
  Math.min(largest, (2 * room) / text.length);
