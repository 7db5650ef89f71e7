/**
 * How high everything in the list is, so that it knows the place of rows that it has never drawn: the scroll bar tells the
 * truth, and nobody scrolls into emptiness.
 */
import { AppFonts, AppSizes } from '#/app/theme';
import type { EventItem, Section } from './sections';
import { isServiceFee } from './view-event';

/** In a low window the pictures would run into each other. */
export const rowHeight = Math.max(AppSizes.heightPercentageToDP(7.5), Math.ceil(AppSizes.scale(40)) + 8);
export const serviceFeeHeight = AppSizes.heightPercentageToDP(4);
export const headingHeight = 25 + Math.round(AppFonts.subtext.size * 1.4);

/** The list also counts the end of each section, which has no height. */
export function layoutOf(sections: Section[], address: string) {
  const heightOf = (item: EventItem) => (isServiceFee(item, address) ? serviceFeeHeight : rowHeight);
  const heights = sections.flatMap(({ data }) => [headingHeight, ...data.map(heightOf), 0]);
  let end = 0;
  const places = heights.map((length, index) => {
    const offset = end;
    end += length;
    return { length, offset, index };
  });
  return (_: unknown, index: number) => places[index] ?? { length: 0, offset: end, index };
}
