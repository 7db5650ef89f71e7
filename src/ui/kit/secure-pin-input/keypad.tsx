import type { ReactNode } from 'react';
import {
  type GestureResponderEvent,
  type StyleProp,
  Text,
  TouchableHighlight,
  View,
  type ViewStyle,
} from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { Icon } from '#/ui/kit/icon/icon';
import { styles } from './styles';

export const BACKSPACE = 'Backspace';

/** The letters below each digit. The space below the 1 keeps it in line with its neighbours. */
const LETTERS = ['', ' ', 'ABC', 'DEF', 'GHI', 'JKL', 'MNO', 'PQRS', 'TUV', 'WXYZ'];
const ROWS = [
  [1, 2, 3],
  [4, 5, 6],
  [7, 8, 9],
];

interface KeypadProps {
  /** Called with a digit or with `BACKSPACE`. */
  onKey: (key: string) => void;
  onClear: () => void;
  /** Without it, the place of the biometry key is empty. */
  onBiometryPress?: () => void;
  style?: StyleProp<ViewStyle>;
}

export function Keypad({ onKey, onClear, onBiometryPress, style }: KeypadProps) {
  const digit = (value: number) => (
    <Key key={value} isImmediate testID={`${value}-key`} onPress={() => onKey(`${value}`)}>
      <Text style={styles.digit}>{value}</Text>
      {value > 0 ? (
        <Text aria-hidden style={styles.letters}>
          {LETTERS[value]}
        </Text>
      ) : null}
    </Key>
  );

  return (
    <View style={[styles.keypad, style]} testID="virtual-keyboard">
      {ROWS.map((row) => (
        <View key={row[0]} style={styles.row}>
          {row.map(digit)}
        </View>
      ))}
      <View style={styles.row}>
        {onBiometryPress ? (
          <Key focusable label="Biometrics" testID="y-key" onPress={onBiometryPress}>
            <Icon name="IconFingerprint" size={35} style={styles.icon} />
          </Key>
        ) : (
          <View style={styles.key} />
        )}
        {digit(0)}
        <Key label="Backspace" testID="x-key" onPress={() => onKey(BACKSPACE)} onLongPress={onClear}>
          <Icon name="IconChevronLeft" size={35} style={[styles.icon, AppStyles.marginTopNegativeSml]} />
        </Key>
      </View>
    </View>
  );
}

interface KeyProps {
  /** The name of a key that shows no digit. */
  label?: string;
  /**
   * `true` if the Tab key can reach the key. People who have a Tab key can type the digits, and if a key here had the
   * focus, a screen reader would say what they type.
   */
  focusable?: boolean;
  testID: string;
  onPress: () => void;
  onLongPress?: () => void;
  /**
   * Acts as soon as a finger comes down. People who type with two thumbs often press the next key before they let go of
   * the first.
   */
  isImmediate?: boolean;
  children: ReactNode;
}

/** One key. It also takes quick presses, because a code may contain the same digit twice, and people type fast. */
function Key({ label, focusable = false, onPress, isImmediate, children, ...key }: KeyProps) {
  const press = (event: GestureResponderEvent) => {
    // `detail` counts the clicks of a finger or the mouse. Their digit was already taken when the press began. For a
    // keyboard or a screen reader, it is 0.
    const { detail: clicks } = event.nativeEvent as { detail?: number };
    if (!isImmediate || !clicks) onPress();
  };
  return (
    <TouchableHighlight
      {...key}
      accessibilityLabel={label}
      accessibilityRole="button"
      activeOpacity={0.7}
      delayPressIn={0}
      focusable={focusable}
      onPress={press}
      style={styles.key}
      underlayColor={StyleService.value('$transparentContrast')}
    >
      <View
        onPointerDown={({ nativeEvent }) => isImmediate && nativeEvent.button === 0 && onPress()}
        style={styles.keyContent}
      >
        {children}
      </View>
    </TouchableHighlight>
  );
}
