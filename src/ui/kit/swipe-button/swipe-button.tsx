/**
 * The slide with which people accept a request or send a payment. People who use keys or a screen reader can't drag, so
 * they get a plain button.
 */
import { useEffect, useLayoutEffect, useState } from 'react';
import { AccessibilityInfo, Animated, type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { awaitSecret } from '#/platform/navigation/reader-focus';
import { keepEarlyDigits } from '#/platform/navigation/stray-keys';
import { Icon } from '#/ui/kit/icon/icon';
import { LoadingIndicator } from '#/ui/kit/loading-indicator/loading-indicator';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { contrastingColors } from './colors';
import { styles } from './styles';
import { type SlideEvents, useSlide } from './use-slide';

export interface SwipeButtonProps extends SlideEvents {
  label?: string;
  /** The text of the plain button. */
  accessibilityLabel?: string;
  /** Makes the slide green instead of blue. */
  secondary?: boolean;
  /**
   * Another background, such as the colour of a network. The text and the thumb then get colours that can be seen on
   * it.
   */
  color?: string;
  testID?: string;
  style?: StyleProp<ViewStyle>;
}

export function SwipeButton({ label, accessibilityLabel = label, secondary, color, ...props }: SwipeButtonProps) {
  const { isDisabled, isLoading, onSwipeSuccess, testID } = props;
  const isPlain = useScreenReader() && !isLoading;
  const { rest, position, measure, gesture } = useSlide(props);
  // People may type their passcode while the app still checks what they have accepted.
  useLayoutEffect(() => (isLoading ? keepEarlyDigits() : undefined), [isLoading]);

  const colors = contrastingColors(color);
  const track = [styles.track, secondary && styles.trackSecondary, props.style, colors.track];
  const text = [styles.label, secondary && styles.labelSecondary, colors.label];
  const isSlide = !isLoading && !isPlain;

  // The text disappears while the thumb moves towards it.
  const opacity = position.interpolate({
    inputRange: [rest, 2 * rest],
    outputRange: [1, 0],
    extrapolate: 'clamp',
  });
  return (
    <View onLayout={measure} style={[track, isDisabled && !isLoading && styles.trackDisabled]}>
      {isLoading && <LoadingIndicator color={colors.spinner ?? 'light'} />}
      {isSlide && (
        <>
          <Animated.View aria-hidden style={[styles.labelArea, { opacity }]}>
            <Text numberOfLines={2} style={text}>
              {label}
            </Text>
          </Animated.View>
          <Animated.View
            {...gesture}
            style={[styles.thumb, colors.thumb, { transform: [{ translateX: position }] }]}
            testID={testID}
          >
            <View style={styles.touchArea} />
            <Icon
              name="IconArrowRightLong"
              size={30}
              style={[styles.icon, secondary && styles.iconSecondary, colors.icon]}
            />
          </Animated.View>
        </>
      )}
      {/* The same button is there in all forms, so that it keeps the focus. Beside the slide it is invisible, and helps
          people whose screen reader the app hasn't noticed. */}
      <TouchableDebounce
        accessibilityLabel={accessibilityLabel}
        aria-busy={isLoading}
        disabled={isDisabled || isLoading}
        onPress={() => {
          onSwipeSuccess?.();
          awaitSecret();
        }}
        style={isPlain ? styles.plain : styles.unseen}
        testID={isPlain ? testID : undefined}
      >
        {isPlain ? <Text style={text}>{accessibilityLabel}</Text> : null}
      </TouchableDebounce>
    </View>
  );
}

function useScreenReader(): boolean {
  const [isOn, setIsOn] = useState(false);
  useEffect(() => {
    let isShown = true;
    AccessibilityInfo.isScreenReaderEnabled().then((enabled) => isShown && setIsOn(enabled));
    const subscription = AccessibilityInfo.addEventListener('screenReaderChanged', setIsOn);
    return () => {
      isShown = false;
      subscription.remove();
    };
  }, []);
  return isOn;
}
