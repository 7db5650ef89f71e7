/**
 * A part of the screen that is there to be seen: fingers, keys and the focus don't get into it.
 */
import { View, type ViewProps } from 'react-native';

export function InertView({ isInert, ...view }: ViewProps & { isInert: boolean }) {
  // Phones have no such property, and so their types don't know it.
  const reach = { inert: isInert };
  return <View {...view} {...reach} />;
}
