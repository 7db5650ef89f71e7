/**
 * A row of a settings screen. It opens another screen, has a switch, or shows a value. A row with an icon belongs to a
 * menu, and menus have no lines between their rows.
 */
import type { ReactNode } from 'react';
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { AppStyles, type ImageName } from '#/app/theme';
import { Icon } from '#/ui/kit/icon/icon';
import { Switch } from '#/ui/kit/switch/switch';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { styles } from './styles';

export interface SettingsRowProps {
  label: string;
  icon?: ImageName;
  /** The current value of the setting. */
  value?: string;
  /** Called when people press the row. The row then has a chevron. */
  onPress?: () => void;
  checked?: boolean;
  /** Called when people press the switch. Only then the row has one. Its owner has to change `checked`. */
  onChange?: (checked: boolean) => void;
  /** The explanation of the switch, if it is below the row. A screen reader says it together with the label. */
  meaning?: string;
  isDisabled?: boolean;
  /** Drawn at the end of the row. */
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

export function SettingsRow({
  label,
  icon,
  value,
  onPress,
  checked,
  onChange,
  meaning,
  isDisabled,
  ...props
}: SettingsRowProps) {
  const rowTestID = onChange ? undefined : props.testID;
  return (
    <TouchableDebounce
      activeOpacity={0.7}
      disabled={isDisabled}
      onPress={onPress}
      style={[styles.row, !icon && styles.rowLined, props.style]}
      testID={rowTestID}
    >
      {icon ? <Icon name={icon} size={25} style={AppStyles.imgColorPrimary} /> : null}
      <Text numberOfLines={2} style={[icon ? AppStyles.pbold : AppStyles.p, styles.label]}>
        {label}
      </Text>
      {value ? (
        <Text numberOfLines={1} style={[AppStyles.p, styles.value]}>
          {value}
        </Text>
      ) : null}
      {onChange ? (
        <Switch
          accessibilityLabel={meaning ? `${label}. ${meaning}` : label}
          checked={checked}
          isDisabled={isDisabled}
          onChange={onChange}
          testID={props.testID}
        />
      ) : null}
      {props.children}
      {onPress ? (
        <View style={styles.chevron}>
          <Icon name="IconChevronRight" size={25} style={AppStyles.imgColorPrimary} />
        </View>
      ) : null}
    </TouchableDebounce>
  );
}
