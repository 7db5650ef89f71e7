/**
 * A text that may still be on its way: until it arrives, a pulsing bar stands in its place.
 */
import { Animated, type StyleProp, Text, type TextStyle } from 'react-native';
import { AppFonts, StyleService } from '#/app/theme';
import { memoThemed } from '#/ui/kit/memo-themed';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { useLoadingFade } from '#/ui/kit/use-loading-fade';

export interface TextPlaceholderProps {
  isLoading?: boolean;
  /** Length of the bar in characters. */
  length?: number;
  style?: StyleProp<TextStyle>;
  numberOfLines?: number;
  selectable?: boolean;
  onPress?: () => void;
  children?: string | number;
}

const FadingTouchable = Animated.createAnimatedComponent(TouchableDebounce);

function PlainTextPlaceholder({
  isLoading = false,
  length = 12,
  style,
  numberOfLines,
  selectable = false,
  onPress,
  children,
}: TextPlaceholderProps) {
  const { pulse, fadeIn } = useLoadingFade(isLoading);
  if (isLoading) {
    return (
      <Animated.Text aria-hidden numberOfLines={numberOfLines} style={[style, styles.placeholder, { opacity: pulse }]}>
        {'\u00a0'.repeat(length)}
      </Animated.Text>
    );
  }

  const text = (
    <Text numberOfLines={numberOfLines} selectable={selectable} style={style}>
      {children}
    </Text>
  );
  return onPress ? (
    <FadingTouchable activeOpacity={0.8} onPress={onPress} style={{ opacity: fadeIn }}>
      {text}
    </FadingTouchable>
  ) : (
    <Animated.View style={{ opacity: fadeIn }}>{text}</Animated.View>
  );
}

const styles = StyleService.create({
  placeholder: {
    backgroundColor: '$transparentContrast',
    borderRadius: 6,
    // A space alone is half as wide as the letters that it stands for.
    letterSpacing: AppFonts.base.size / 4,
    // As thin as letters, not as their line.
    transform: [{ scaleY: 0.65 }],
  },
});

export const TextPlaceholder = memoThemed(PlainTextPlaceholder);
