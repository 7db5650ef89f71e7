/**
 * One row of a choice. After a press, its owner has to change `checked`.
 */
import type { ReactElement } from 'react';
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { AppStyles } from '#/app/theme';
import { shape } from '#/platform/shapes';
import { memoThemed } from '#/ui/kit/memo-themed';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { styles } from './styles';

/**
 * The texts are optional, and an empty one is left out just like a missing one.
 */
export interface RadioButtonProps<Value = unknown> {
  /**
   * Never shown. A press hands it back to `onPress` as it is, so without it `onPress` gets
   * `undefined`.
   */
  value?: Value;
  checked?: boolean;
  label?: string;
  labelSmall?: string;
  description?: string;
  /** Makes the row red when it is chosen. */
  danger?: boolean;
  disabled?: boolean;
  /**
   * Wins over a vertical padding in `style`, because it is applied later.
   */
  lessVerticalPadding?: boolean;
  /** Also called when the row is already chosen. */
  onPress?: (value: Value) => void;
  testID?: string;
  /**
   * Can replace the normal, chosen and disabled looks, but not the red border of a chosen `danger`
   * row.
   */
  style?: StyleProp<ViewStyle>;
}

/**
 * Keeps no state of its own: the look follows from the props alone, and a press only reports
 * `value`.
 */
function PlainRadioButton({ value, checked = false, danger = false, disabled = false, ...props }: RadioButtonProps) {
  const isRed = checked && danger;
  // Stands before the red in the style lists below, so red wins for `label` and `description`.
  // `labelSmall` has no red style and keeps this colour.
  const textColor = checked ? AppStyles.colorPrimary : AppStyles.colorGrey;
  // Later styles win, so their order matters. The border of a row that is chosen, disabled and
  // dangerous goes from `$blueInk` to `$lightBlue` and ends as `$red`.
  return (
    <TouchableDebounce
      accessibilityRole="radio"
      activeOpacity={0.8}
      aria-checked={checked}
      disabled={disabled}
      onPress={() => props.onPress?.(value)}
      style={[
        styles.row,
        checked && styles.rowChecked,
        disabled && styles.rowDisabled,
        disabled && checked && styles.rowCheckedDisabled,
        props.style,
        isRed && styles.rowDanger,
        props.lessVerticalPadding && styles.rowLow,
      ]}
      testID={props.testID}
    >
      <View style={styles.mark}>
        <View style={[styles.dot, checked && styles.dotChecked, isRed && styles.dotDanger]}>
          {checked && <View {...shape.full} style={[styles.disc, isRed && styles.discDanger]} />}
        </View>
      </View>
      <View style={AppStyles.flex6}>
        {props.label ? (
          <Text style={[AppStyles.p, AppStyles.strong, textColor, isRed && AppStyles.colorRed]}>{props.label}</Text>
        ) : null}
        {props.labelSmall ? (
          <Text style={[AppStyles.subtext, AppStyles.bold, textColor]}>{props.labelSmall}</Text>
        ) : null}
        {props.description ? (
          <Text style={[AppStyles.subtext, styles.description, textColor, isRed && AppStyles.colorRed]}>
            {props.description}
          </Text>
        ) : null}
      </View>
    </TouchableDebounce>
  );
}

/** With this type, `onPress` takes a value of the same type as `value`. */
export const RadioButton = memoThemed(PlainRadioButton) as <Value>(props: RadioButtonProps<Value>) => ReactElement;
