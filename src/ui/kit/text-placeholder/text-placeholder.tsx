/**
 * A text that may still be loading. Until it arrives, a pulsing bar is in its place.
 */
import { Animated, type StyleProp, Text, type TextStyle } from 'react-native';
import { AppFonts, StyleService } from '#/app/theme';
import { memoThemed } from '#/ui/kit/memo-themed';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { useLoadingFade } from '#/ui/kit/use-loading-fade';

export interface TextPlaceholderProps {
  isLoading?: boolean;
  /** The length of the bar in characters. */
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
    backgroundColor: '$grey',
    borderRadius: 6,
    // The bar consists of spaces, which are only half as wide as letters.
    letterSpacing: AppFonts.base.size / 4,
    // Leaves a small gap between the bars of two lines.
    transform: [{ scaleY: 0.9 }],
  },
});

export const TextPlaceholder = memoThemed(PlainTextPlaceholder);
