/**
 * The standard button. Flags choose its colours and its shape.
 */
import { type ReactNode, useContext } from 'react';
import {
  type AccessibilityProps,
  type ImageStyle,
  type Insets,
  type StyleProp,
  Text,
  type TextProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import type { ImageName } from '#/app/theme';
import { Icon } from '#/ui/kit/icon/icon';
import { LoadingIndicator, type LoadingIndicatorProps } from '#/ui/kit/loading-indicator/loading-indicator';
import { deeplyEqual, memoThemed } from '#/ui/kit/memo-themed';
import { OnTint } from '#/ui/kit/on-tint';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { buttonColors, type ColorFlag } from './colors';
import { styles } from './styles';

/**
 * Both the source of the `Shape` type and the list that `PlainButton` searches at run time. A flag
 * added here becomes a prop and drops the side margins, but needs its own entries in `boxStyle`
 * and `labelStyle` to change anything else.
 */
const shapes = ['rounded', 'nonBlock', 'roundedSmall', 'roundedSmallBlock', 'roundedMini'] as const;
type Shape = (typeof shapes)[number];

export interface ButtonProps
  extends Partial<Record<ColorFlag | Shape, boolean>>,
    Pick<TextProps, 'numberOfLines' | 'allowFontScaling' | 'adjustsFontSizeToFit'>,
    Pick<AccessibilityProps, 'accessibilityLabel' | 'accessibilityRole' | 'aria-selected'> {
  label?: string;
  icon?: ImageName;
  iconPosition?: 'left' | 'right';
  iconSize?: number;
  iconStyle?: StyleProp<ImageStyle>;
  textStyle?: StyleProp<TextStyle>;
  /** Drawn instead of the icon and the label. */
  children?: ReactNode;
  /** Shows a spinner and ignores presses. */
  isLoading?: boolean;
  /**
   * Takes a colour, not a style object. It replaces the spinner colour that `buttonColors` chose.
   */
  loadingIndicatorStyle?: LoadingIndicatorProps['color'];
  isDisabled?: boolean;
  /** Replaces the usual look of a disabled button. */
  disabledStyle?: StyleProp<ViewStyle>;
  style?: StyleProp<ViewStyle>;
  onPress?: () => void;
  onLongPress?: () => void;
  activeOpacity?: number;
  hitSlop?: Insets;
  testID?: string;
}

function PlainButton(props: ButtonProps) {
  const { isLoading, isDisabled, onPress, onLongPress, testID, accessibilityLabel, label } = props;
  // The context tells whether the button stands on a tinted ground, as inside `BackgroundShapes`,
  // so the same flags can give other colours there.
  const colors = buttonColors(props, useContext(OnTint));
  // The spinner comes first, then `children`, then icon and label. Because of `??`, `children` of
  // `false` or "" still counts as given and leaves the button without content.
  const content = isLoading ? (
    <LoadingIndicator color={props.loadingIndicatorStyle ?? colors.spinner} style={styles.spinner} />
  ) : (
    (props.children ?? <Content {...props} colors={colors} />)
  );

  // One shape flag is enough to drop the margins. Otherwise the same element is placed on both
  // sides of the content.
  const margin = shapes.some((shape) => props[shape]) ? null : <View style={styles.margin} />;

  // Loading doesn't set `disabled`. The two handlers ignore the press themselves, so the button
  // keeps its usual look instead of `buttonDisabled`. The spinner replaces the label, which is
  // therefore passed on as `accessibilityLabel`, so that the button still has a name. In the style
  // array `props.style` comes last and wins over colours, shape and the disabled look.
  return (
    <TouchableDebounce
      accessibilityLabel={accessibilityLabel ?? (isLoading ? label : undefined)}
      accessibilityRole={props.accessibilityRole ?? 'button'}
      activeOpacity={props.activeOpacity ?? 0.6}
      aria-busy={isLoading}
      aria-selected={props['aria-selected']}
      delayPressIn={0}
      disabled={isDisabled}
      hitSlop={props.hitSlop}
      onLongPress={onLongPress && (() => !isLoading && onLongPress())}
      onPress={() => !isLoading && onPress?.()}
      style={[
        colors.ground,
        boxStyle(props),
        isDisabled && (props.disabledStyle ?? styles.buttonDisabled),
        props.style,
      ]}
      testID={testID}
    >
      {margin}
      {content}
      {margin}
    </TouchableDebounce>
  );
}

interface ContentProps extends ButtonProps {
  colors: ReturnType<typeof buttonColors>;
}

function Content({ label, icon, iconPosition = 'left', iconSize = 20, numberOfLines = 2, ...props }: ContentProps) {
  // The style for the icon's side is only added beside a label; an icon alone gets neither
  // `iconLeft` nor `iconRight`. `iconStyle` can override both that and the colour.
  const picture = icon && (
    <Icon
      name={icon}
      size={iconSize}
      style={[
        props.colors.icon,
        label ? (iconPosition === 'left' ? styles.iconLeft : styles.iconRight) : null,
        props.iconStyle,
      ]}
    />
  );
  // A label without white space is held to one line whatever `numberOfLines` says: "Next" gets 1,
  // while "Try again" may use 2.
  return (
    <View style={styles.buttonWrapper}>
      {iconPosition === 'left' && picture}
      {label ? (
        <Text
          // A label that is too long becomes smaller. None of its words is broken.
          adjustsFontSizeToFit={props.adjustsFontSizeToFit ?? true}
          allowFontScaling={props.allowFontScaling ?? false}
          numberOfLines={/\s/.test(label) ? numberOfLines : 1}
          style={labelStyle(props)}
        >
          {label}
        </Text>
      ) : null}
      {iconPosition === 'right' && picture}
    </View>
  );
}

/** If two flags set the same property, the later one wins. */
const boxStyle = (props: ButtonProps) => [
  styles.button,
  props.rounded && styles.buttonRounded,
  props.nonBlock && styles.buttonNonBlock,
  props.roundedSmall && styles.buttonRoundedSmall,
  props.roundedSmallBlock && styles.buttonRoundedSmallBlock,
  props.roundedMini && styles.buttonRoundedMini,
];

/**
 * Later entries win here too: with `rounded` and `roundedSmall` both set, the latter decides any
 * property they share. `textStyle` is last, so a caller can override even the colour from
 * `buttonColors`.
 */
const labelStyle = (props: ContentProps) => [
  styles.textButton,
  props.colors.text,
  props.nonBlock && styles.textButtonNonBlock,
  props.rounded && styles.textButtonRounded,
  props.roundedSmall && styles.textButtonRoundedSmall,
  props.roundedMini && styles.textButtonRoundedMini,
  props.roundedSmallBlock && styles.textButtonRoundedSmallBlock,
  props.textStyle,
];

export const Button = memoThemed(PlainButton, deeplyEqual);
