/**
 * Buttons for all categories. If one is chosen, only its button is shown, and a tap removes the choice.
 */
import { Text, View } from 'react-native';
import { Button } from '#/ui/kit';
import type { CategoryChip } from './listings';
import { styles } from './styles';

interface CategoryChipsProps {
  chips: CategoryChip[];
  /**
   * An empty string counts as no choice, as the component tests only whether the value is truthy.
   */
  category?: string;
  onChange: (category?: string) => void;
}

/**
 * Keeps no state of its own: the parent must pass the new `category` back after `onChange`, or the
 * buttons stay as they are. The values serve as keys, so each may occur only once. `chipsOf` meets
 * this by counting in a map.
 */
export const CategoryChips = ({ chips, category, onChange }: CategoryChipsProps) => (
  <View style={styles.chips} testID="category-chips">
    {category ? (
      <Button
        icon="IconX"
        iconPosition="right"
        iconSize={18}
        label={category}
        onPress={() => onChange(undefined)}
        roundedSmall
      />
    ) : (
      chips.map(({ value, count }) => (
        <Button
          accessibilityLabel={value}
          key={value}
          light
          onPress={() => onChange(value)}
          roundedSmall
          style={styles.chip}
        >
          <Text style={styles.chipLabel}>{value}</Text>
          <Text style={styles.chipCount}>{count}</Text>
        </Button>
      ))
    )}
  </View>
);
