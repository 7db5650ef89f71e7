import { AppSizes } from '#/app/theme';

/** What a card leaves for an amount. */
export const amountRoom = AppSizes.screen.width - 2 * (AppSizes.paddingSml + AppSizes.paddingMid);

/** The font of amounts has letters half as wide as high. A long one gets smaller, so that all of it shows. */
export const fittingSize = (text: string, largest: number, room = amountRoom): number =>
  Math.min(largest, (2 * room) / text.length);
