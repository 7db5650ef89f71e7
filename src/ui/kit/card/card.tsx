/**
 * A tinted card around things that belong together. Light buttons on it get a colour that can be seen there.
 */
import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { AppSizes, StyleService } from '#/app/theme';
import { shape } from '#/platform/shapes';
import { OnTint } from '#/ui/kit/on-tint';
import { TouchableDebounce, type TouchableDebounceProps } from '#/ui/kit/touchable-debounce/touchable-debounce';

export interface CardProps extends Pick<TouchableDebounceProps, 'isPassedOver'> {
  /** Makes the whole card a button. */
  onPress?: () => void;
  accessibilityLabel?: string;
  /**
   * Draws a thin line instead of the tint. It is for the parties of a transaction, and for the amounts between them.
   */
  isOutlined?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children?: ReactNode;
}

export function Card({ isOutlined = false, style, children, ...props }: CardProps) {
  return (
    <TouchableDebounce
      {...shape.empty}
      {...props}
      activeOpacity={0.8}
      style={[styles.card, isOutlined && styles.outlined, style]}
    >
      <OnTint value={!isOutlined}>{children}</OnTint>
    </TouchableDebounce>
  );
}

const styles = StyleService.create({
  card: {
    alignSelf: 'stretch',
    padding: AppSizes.paddingMid,
    backgroundColor: '$tint',
    borderRadius: AppSizes.cardRadius,
  },
  outlined: { backgroundColor: '$transparent', borderColor: '$transparentContrast', borderWidth: 1 },
});
