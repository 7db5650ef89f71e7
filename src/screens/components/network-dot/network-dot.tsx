/**
 * A network's colour, by which people tell networks apart.
 */
import { View } from 'react-native';
import { StyleService } from '#/app/theme';

interface NetworkDotProps {
  color: string;
  /** Its diameter. */
  size: number;
}

export function NetworkDot({ color, size }: NetworkDotProps) {
  // With a part of a pixel a small circle is an egg.
  const edge = Math.round(size);
  return (
    <View
      style={[styles.dot, { width: edge, height: edge, borderRadius: edge / 2, backgroundColor: color }]}
      testID="network-dot"
    />
  );
}

const styles = StyleService.create({
  // Some networks are nearly black.
  dot: { borderWidth: 1, borderColor: StyleService.select({ light: '$transparent', dark: '$textSecondary' }) },
});
