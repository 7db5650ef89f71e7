/**
 * The heights of all rows and headings in the list. With these, the list knows the position of rows that it hasn't
 * drawn yet. The scroll bar is then correct, and people never scroll to an empty place.
 */
import { AppFonts, AppSizes } from '#/app/theme';
import type { EventItem, EventSection } from './sections';
import { isServiceFee } from './view-event';

/** Without a minimum, the pictures of two rows would overlap in a low window. */
export const rowHeight = Math.max(AppSizes.heightPercentageToDP(7.5), Math.ceil(AppSizes.scale(40)) + 8);
export const serviceFeeHeight = AppSizes.heightPercentageToDP(4);
export const headingHeight = 25 + Math.round(AppFonts.subtext.size * 1.4);

/** The list also counts the end of each section as a row, without a height. */
export function layoutOf(sections: EventSection[], address: string) {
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
