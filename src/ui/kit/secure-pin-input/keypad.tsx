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

/** The blank keeps the 1 in line with its neighbours. */
const LETTERS = ['', ' ', 'ABC', 'DEF', 'GHI', 'JKL', 'MNO', 'PQRS', 'TUV', 'WXYZ'];
const ROWS = [
  [1, 2, 3],
  [4, 5, 6],
  [7, 8, 9],
];

interface KeypadProps {
  /** Takes a digit or `BACKSPACE`. */
  onKey: (key: string) => void;
  onClear: () => void;
  /** Without it the place of the biometry key stays empty. */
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
  /** For a key without a digit. */
  label?: string;
  /** The Tab key passes over the others: whoever has it can type, and on a key here the digits would be spoken. */
  focusable?: boolean;
  testID: string;
  onPress: () => void;
  onLongPress?: () => void;
  /** Acts as soon as a finger is down: with two thumbs the next one often comes before the first has left. */
  isImmediate?: boolean;
  children: ReactNode;
}

/** No debounce here: a code may hold the same digit twice, and people type fast. */
function Key({ label, focusable = false, onPress, isImmediate, children, ...key }: KeyProps) {
  const press = (event: GestureResponderEvent) => {
    // A click made by a finger or the mouse comes after the digit has been taken; keys and screen readers count none.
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
