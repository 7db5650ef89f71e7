/**
 * A network's colour, by which people tell networks apart.
 */
import { View } from 'react-native';
import { ColorUtils, StyleService } from '#/app/theme';

interface NetworkDotProps {
  color: string;
  /** Its diameter. */
  size: number;
}

export function NetworkDot({ color, size }: NetworkDotProps) {
  // With a part of a pixel a small circle is an egg.
  const edge = Math.round(size);
  // It comes from the backend. A browser draws nothing for what is no colour.
  const ground = ColorUtils.IsHex(color) ? { backgroundColor: color } : undefined;
  return (
    <View style={[styles.dot, { width: edge, height: edge, borderRadius: edge / 2 }, ground]} testID="network-dot" />
  );
}

const styles = StyleService.create({
  // Some networks are nearly black.
  dot: {
    borderWidth: 1,
    borderColor: StyleService.select({ light: '$transparent', dark: '$textSecondary' }),
    backgroundColor: '$grey',
  },
});
