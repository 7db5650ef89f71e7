/**
 * The heights of all rows and headings in the list. With these, the list knows the position of rows that it hasn't
 * drawn yet. The scroll bar is then correct, and people never scroll to an empty place.
 */
import { Dimensions } from 'react-native';
import { AppFonts, AppSizes } from '#/app/theme';
import type { EventItem, EventSection } from './sections';
import { isServiceFee } from './view-event';

/** Without a minimum, the pictures of two rows would overlap in a low window. */
export const rowHeight = Math.max(AppSizes.heightPercentageToDP(7.5), Math.ceil(AppSizes.scale(40)) + 8);
export const serviceFeeHeight = AppSizes.heightPercentageToDP(4);
export const headingHeight = 25 + Math.round(AppFonts.subtext.size * 1.4);

/**
 * Returns the position of each row, and the number of rows that fill the window. The list also counts headings and the
 * end of each section as rows. An end has no height.
 */
export function layoutOf(sections: EventSection[], address: string) {
  const heightOf = (item: EventItem) => (isServiceFee(item, address) ? serviceFeeHeight : rowHeight);
  const heights = sections.flatMap(({ data }) => [headingHeight, ...data.map(heightOf), 0]);
  let end = 0;
  const places = heights.map((length, index) => {
    const offset = end;
    end += length;
    return { length, offset, index };
  });
  return {
    initialNumToRender: places.filter(({ offset }) => offset < Dimensions.get('window').height).length,
    getItemLayout: (_: unknown, index: number) => places[index] ?? { length: 0, offset: end, index },
  };
}
