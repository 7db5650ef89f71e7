/**
 * Shows the current network: its dot, its name, or both.
 */
import { type StyleProp, Text, type TextStyle, type ViewStyle } from 'react-native';
import { AppFonts, AppSizes, StyleService } from '#/app/theme';
import { NetworkDot } from '#/screens/components/network-dot/network-dot';
import { useNetwork } from '#/screens/components/use-network';
import type { Network } from '#/storage/models/network';
import { TouchableDebounce } from '#/ui/kit';

interface NetworkLabelProps {
  type?: 'circle' | 'text' | 'both';
  /** The diameter of the dot. */
  size?: number;
  /**
   * Gets the network that is shown at the time of the press. Without it, the touchable has no
   * press handler at all.
   */
  onPress?: (network: Network) => void;
  containerStyle?: StyleProp<ViewStyle>;
  /**
   * Comes after the name's own style, so it can override it.
   */
  textStyle?: StyleProp<TextStyle>;
}

/**
 * `size` is the value before scaling: 10 goes through `AppSizes.scale`, and `NetworkDot` rounds
 * the result. Screen readers get the network's name even if only the dot is drawn.
 */
export function NetworkLabel({ type, size = 10, onPress, containerStyle, textStyle }: NetworkLabelProps) {
  const network = useNetwork();
  // Without a network, not even the touch area remains.
  if (!network) return null;
  return (
    <TouchableDebounce
      accessibilityLabel={network.name}
      delayPressIn={0}
      onPress={onPress && (() => onPress(network))}
      style={[styles.row, containerStyle]}
    >
      {type === 'circle' || type === 'both' ? <NetworkDot color={network.color} size={AppSizes.scale(size)} /> : null}
      {type === 'text' || type === 'both' ? (
        <Text numberOfLines={1} style={[styles.name, textStyle]}>
          {network.name}
        </Text>
      ) : null}
    </TouchableDebounce>
  );
}

const styles = StyleService.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 5 },
  name: {
    flexShrink: 1,
    fontFamily: AppFonts.base.family,
    fontSize: AppFonts.subtext.size * 0.9,
    color: '$textSecondary',
  },
});
