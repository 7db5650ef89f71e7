import type { View } from 'react-native';

/** Scrolls no further than it takes to see all of the view. */
export const reveal = (view: View | null): void =>
  // In a browser, a view is its element.
  (view as unknown as HTMLElement | null)?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
