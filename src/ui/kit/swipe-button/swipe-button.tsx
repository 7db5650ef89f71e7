/**
 * The slide that accepts a request or sends a payment. Where nobody can drag, for keys and screen readers, it is a plain
 * button.
 */
import { useEffect, useState } from 'react';
import { AccessibilityInfo, Animated, type StyleProp, Text, View, type ViewStyle } from 'react-native';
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
  isLoading?: boolean;
  /** Green instead of blue. */
  secondary?: boolean;
  /** Another ground, such as the colour of a network; text and thumb follow by contrast. */
  color?: string;
  testID?: string;
  style?: StyleProp<ViewStyle>;
}

export function SwipeButton({ label, accessibilityLabel = label, secondary, color, ...props }: SwipeButtonProps) {
  const { isDisabled, isLoading, onSwipeSuccess, testID } = props;
  const isPlain = useScreenReader() && !isLoading;
  const { rest, position, measure, gesture } = useSlide(props);

  const colors = contrastingColors(color);
  const track = [styles.track, secondary && styles.trackSecondary, props.style, colors.track];
  const text = [styles.label, secondary && styles.labelSecondary, colors.label];
  const isSlide = !isLoading && !isPlain;

  // The text makes way for the thumb.
  const opacity = position.interpolate({
    inputRange: [rest, 2 * rest],
    outputRange: [1, 0],
    extrapolate: 'clamp',
  });
  return (
    <View
      onLayout={measure}
      style={[track, isPlain && styles.trackPlain, isDisabled && !isLoading && styles.trackDisabled]}
    >
      {isLoading && <LoadingIndicator color="light" />}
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
      {/* One button in all forms, so that it keeps the focus. Unseen, it is there for screen readers that don't make
          themselves known. */}
      <TouchableDebounce
        accessibilityLabel={accessibilityLabel}
        aria-busy={isLoading}
        disabled={isDisabled || isLoading}
        onPress={() => onSwipeSuccess?.()}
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
