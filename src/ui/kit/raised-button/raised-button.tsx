/**
 * A button with a shadow. It sinks when people press it.
 */
import { useContext, useEffect, useRef, useState } from 'react';
import {
  Animated,
  type GestureResponderEvent,
  type ImageStyle,
  Platform,
  Pressable,
  type StyleProp,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import type { ImageName } from '#/app/theme';
import { shape } from '#/platform/shapes';
import { Icon } from '#/ui/kit/icon/icon';
import { LoadingIndicator, type LoadingIndicatorProps } from '#/ui/kit/loading-indicator/loading-indicator';
import { deeplyEqual, memoThemed } from '#/ui/kit/memo-themed';
import { OnTint } from '#/ui/kit/on-tint';
import { styles } from './styles';

export interface RaisedButtonProps {
  label?: string;
  icon?: ImageName;
  iconPosition?: 'left' | 'right';
  iconSize?: number;
  small?: boolean;
  /** Makes the button blue. This is for the action that people need most. */
  primary?: boolean;
  /**
   * Fades the content and removes the shadow. Presses still arrive, and the press handler ignores
   * them.
   */
  isDisabled?: boolean;
  /**
   * Shows the loading indicator in place of the label and the icon, and ignores presses.
   */
  isLoading?: boolean;
  /**
   * Without it, the indicator is `light` on a primary button and `default` on the others.
   */
  loadingIndicatorStyle?: LoadingIndicatorProps['color'];
  containerStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  iconStyle?: StyleProp<ImageStyle>;
  /**
   * Falls back to `label`. A button with only an icon needs it, or a screen reader has no name to
   * say.
   */
  accessibilityLabel?: string;
  testID?: string;
  onPress?: () => void;
}

/** The strength of the shadow. On Android, a button stays a little lower after its first press. */
const shadowAtRest = 1;
/**
 * Lasts until `isDisabled` changes. After that, an enabled button starts again from
 * `shadowAtRest`.
 */
const shadowAfterPress = Platform.OS === 'android' ? 0.6 : 1;

const AnimatedPressable = Animated.createAnimatedComponent(Pressable);

const sinkMs = 50;
/**
 * A press less than this many milliseconds after the one before is ignored. With presses at 0, 400
 * and 800, only the first acts, and the next one that can act comes at 1300.
 */
const quietMs = 500;

/**
 * The native driver can animate only properties such as opacity and transforms. `shadow` and
 * `depth` drive just these two.
 */
const timing = (value: Animated.Value, toValue: number) =>
  Animated.timing(value, { toValue, duration: sinkMs, useNativeDriver: true });
const spring = (value: Animated.Value, toValue: number) =>
  Animated.spring(value, { toValue, tension: 100, friction: 6.75, useNativeDriver: true });

function PlainRaisedButton({ isDisabled = false, isLoading = false, onPress, ...props }: RaisedButtonProps) {
  // The initialiser runs once, so the same animated value lives through all renders.
  const [shadow] = useState(() => new Animated.Value(isDisabled ? 0 : shadowAtRest));
  const [depth] = useState(() => new Animated.Value(0));
  // Minus infinity makes the first press infinitely late, so it never counts as repeated.
  const lastPress = useRef(Number.NEGATIVE_INFINITY);
  const isOnTint = useContext(OnTint);

  // `setValue` also stops a running animation. If the button is disabled while it sinks, the
  // callback in `press` gets `finished: false` and `onPress` is not called.
  useEffect(() => shadow.setValue(isDisabled ? 0 : shadowAtRest), [isDisabled, shadow]);

  const press = ({ timeStamp }: GestureResponderEvent) => {
    const isRepeated = timeStamp - lastPress.current < quietMs;
    // A press that is ignored also starts the waiting time again.
    lastPress.current = timeStamp;
    if (isRepeated || isDisabled || isLoading) return;
    // The button sinks and loses its shadow at the same time. `onPress` waits for the end of this,
    // about 50 ms after the press.
    timing(depth, 1).start();
    timing(shadow, 0).start(({ finished }) => {
      // Comes before the check of `finished`, so the button rises again even if the press is
      // dropped.
      spring(depth, 0).start();
      // The button has been disabled in the meantime.
      if (!finished) return;
      onPress?.();
      spring(shadow, shadowAfterPress).start();
    });
  };

  // The transform comes last, so a transform in `containerStyle` has no effect. At a `depth` of 1,
  // the button lies 1.5 lower. Blue comes after the colour for tinted places and wins over it.
  return (
    <AnimatedPressable
      {...shape.empty}
      accessibilityLabel={props.accessibilityLabel ?? props.label}
      accessibilityRole="button"
      aria-busy={isLoading}
      aria-disabled={isDisabled}
      onPress={press}
      style={[
        styles.button,
        isOnTint && styles.buttonOnTint,
        props.primary && styles.buttonPrimary,
        props.small && styles.buttonSmall,
        props.containerStyle,
        { transform: [{ translateY: depth.interpolate({ inputRange: [0, 1], outputRange: [0, 1.5] }) }] },
      ]}
      testID={props.testID}
    >
      <Animated.View style={[styles.shadow, { opacity: shadow }]} />
      {isLoading ? (
        <LoadingIndicator color={props.loadingIndicatorStyle ?? (props.primary ? 'light' : 'default')} />
      ) : (
        <Content {...props} isDisabled={isDisabled} />
      )}
    </AnimatedPressable>
  );
}

function Content({ label, icon, iconPosition = 'left', iconSize = 20, ...props }: RaisedButtonProps) {
  // Called once for each side, and gives `null` for the side where the icon doesn't belong.
  const picture = (side: 'left' | 'right') =>
    icon && iconPosition === side ? (
      <Icon
        name={icon}
        size={iconSize}
        style={[
          styles.icon,
          props.primary && styles.iconPrimary,
          side === 'left' ? styles.iconLeft : styles.iconRight,
          props.iconStyle,
        ]}
      />
    ) : null;
  return (
    <View style={[styles.content, props.isDisabled && styles.contentDisabled]}>
      {picture('left')}
      {label ? (
        <Text
          adjustsFontSizeToFit
          numberOfLines={1}
          style={[styles.label, props.primary && styles.labelPrimary, props.textStyle]}
        >
          {label}
        </Text>
      ) : null}
      {picture('right')}
    </View>
  );
}

export const RaisedButton = memoThemed(PlainRaisedButton, deeplyEqual);
