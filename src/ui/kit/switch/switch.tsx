import { Switch as NativeSwitch, Platform, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { AppFonts, AppStyles, StyleService } from '#/app/theme';

export interface SwitchProps {
  checked?: boolean;
  /** Called when people press the switch. Its owner has to change `checked`. */
  onChange?: (checked: boolean) => void;
  isDisabled?: boolean;
  title?: string;
  /** The side of the title on which the switch is. */
  direction?: 'left' | 'right';
  style?: StyleProp<ViewStyle>;
  testID?: string;
  /** The name of a switch whose title is somewhere else. */
  accessibilityLabel?: string;
}

const ios = Platform.OS === 'ios';
const colors = () => ({
  trackColor: { true: StyleService.value('$blue'), false: StyleService.value('$grey') },
  thumbColor: StyleService.value('$light'),
});

export function Switch({ checked = false, isDisabled = false, title, direction = 'left', ...props }: SwitchProps) {
  const text = title ? <Text style={[AppStyles.colorPrimary, styles.title]}>{title}</Text> : null;
  return (
    <View style={title ? styles.container : styles.alone}>
      {direction === 'right' && text}
      <View style={[styles.switch, props.style]}>
        <NativeSwitch
          {...(!ios && colors())}
          accessibilityLabel={props.accessibilityLabel ?? title}
          disabled={isDisabled}
          onValueChange={props.onChange}
          style={[styles.control, isDisabled && !ios && styles.disabled]}
          testID={props.testID}
          value={checked}
        />
      </View>
      {direction === 'left' && text}
    </View>
  );
}

const styles = StyleSheet.create({
  container: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  /** Keeps the switch at the end of its row, even if the label before it is short. */
  alone: { marginLeft: 'auto' },
  title: { fontFamily: AppFonts.base.family, fontSize: AppFonts.base.size, marginHorizontal: 10 },
  switch: { alignItems: 'center', justifyContent: 'center' },
  control: { height: 26 },
  disabled: { opacity: 0.5 },
});
