/**
 * A dot in the colour of a network, by which people recognise the network.
 */
import { View } from 'react-native';
import { ColorUtils, StyleService } from '#/app/theme';

interface NetworkDotProps {
  color: string;
  /** The diameter. */
  size: number;
}

export function NetworkDot({ color, size }: NetworkDotProps) {
  // With a fraction of a pixel, a small circle wouldn't look round.
  const edge = Math.round(size);
  // The colour comes from the backend. If it isn't valid, browsers draw nothing.
  const ground = ColorUtils.IsHex(color) ? { backgroundColor: color } : undefined;
  return (
    <View style={[styles.dot, { width: edge, height: edge, borderRadius: edge / 2 }, ground]} testID="network-dot" />
  );
}

const styles = StyleService.create({
  // Some networks have nearly black colours, so dark themes need a border.
  dot: {
    borderWidth: 1,
    borderColor: StyleService.select({ light: '$transparent', dark: '$textSecondary' }),
    backgroundColor: '$grey',
  },
});
