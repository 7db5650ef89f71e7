/**
 * A row with a check box. After a press, its owner has to change `checked`.
 */
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Icon } from '#/ui/kit/icon/icon';
import { memoThemed } from '#/ui/kit/memo-themed';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { styles } from './styles';

/**
 * Each text is optional, and an empty one draws nothing, not even an empty line.
 */
export interface CheckBoxProps {
  /**
   * Missing counts as `false`, so `aria-checked` still gets a value and the box is drawn empty.
   */
  checked?: boolean;
  label?: string;
  /**
   * Stays grey when the box is checked, unlike `label` and `description`.
   */
  labelSmall?: string;
  description?: string;
  /**
   * Without it, a press does nothing. It gets no arguments, so the owner has to work out the new
   * value from its own `checked`.
   */
  onPress?: () => void;
  testID?: string;
  /**
   * Comes after the row's own style, so it can replace the padding or the width.
   */
  style?: StyleProp<ViewStyle>;
}

export const CheckBox = memoThemed(({ checked = false, label, labelSmall, description, ...props }: CheckBoxProps) => {
  // Shared by `label` and `description`, so that both change colour together with the box.
  const textColor = checked ? AppStyles.colorBlue : AppStyles.colorGrey;
  return (
    <TouchableDebounce
      accessibilityRole="checkbox"
      activeOpacity={0.8}
      aria-checked={checked}
      onPress={() => props.onPress?.()}
      style={[styles.row, props.style]}
      testID={props.testID}
    >
      <View style={AppStyles.flex1}>
        <View style={[styles.box, checked && styles.boxChecked]}>
          {checked && <Icon name="IconCheckKelvo" size={12} style={AppStyles.imgColorWhite} />}
        </View>
      </View>
      <View style={AppStyles.flex6}>
        {label ? <Text style={[AppStyles.baseText, AppStyles.strong, textColor]}>{label}</Text> : null}
        {labelSmall ? <Text style={[AppStyles.subtext, AppStyles.bold, AppStyles.colorGrey]}>{labelSmall}</Text> : null}
        {description ? <Text style={[AppStyles.subtext, styles.description, textColor]}>{description}</Text> : null}
      </View>
    </TouchableDebounce>
  );
});
