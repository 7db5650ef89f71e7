/*
 * Draws one numbered box of a row of steps and reports a press with the index of the box.
 */
import { Text } from 'react-native';
import { memoThemed } from '#/ui/kit/memo-themed';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { styles } from './styles';

interface NumberBoxProps {
  /** Counted from 0. The box shows the number after it. */
  index: number;
  active?: boolean;
  /**
   * If `active` is also set, its styles come later in the list and win.
   */
  past?: boolean;
  /**
   * Compared by identity, so a new function draws the box again.
   */
  onPress?: (index: number) => void;
}

export const NumberBox = memoThemed(({ index, active, past, onPress }: NumberBoxProps) => (
  <TouchableDebounce
    activeOpacity={0.8}
    aria-current={active ? 'step' : undefined}
    onPress={() => onPress?.(index)}
    style={[styles.box, past && styles.boxPast, active && styles.boxActive]}
  >
    <Text style={[styles.label, past && styles.labelPast, active && styles.labelActive]}>{index + 1}</Text>
  </TouchableDebounce>
));
