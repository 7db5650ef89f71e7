import type { View } from 'react-native';

/** Scrolls just as far as needed to show the whole view. */
export const reveal = (view: View | null): void =>
  // In a browser, a view is its element.
  (view as unknown as HTMLElement | null)?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
