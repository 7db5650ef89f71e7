/**
 * A part of the screen that people can only see. It ignores touches and keys and never gets the focus.
 */
import { View, type ViewProps } from 'react-native';

export function InertView({ isInert, ...view }: ViewProps & { isInert: boolean }) {
  // Phones don't have this property, so it is missing in their types.
  const reach = { inert: isInert };
  return <View {...view} {...reach} />;
}
