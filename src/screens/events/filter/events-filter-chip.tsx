/**
 * The active filters. A tap removes one of them.
 */
import { useRef } from 'react';
import { View } from 'react-native';
import { Localize } from '#/base/localize';
import { beginStep } from '#/platform/navigation/elements';
import { styles } from '#/screens/events/styles';
import { Button } from '#/ui/kit';
import { chipsOf, type EventFilters, type FilterChip } from './filters';

interface EventsFilterChipProps {
  filters: EventFilters;
  /** Called a moment after the tap. The filters may have changed meanwhile. */
  onRemove: (fields: FilterChip['fields']) => void;
}

/** In milliseconds. */
const pause = 100;

/** Makes the area for taps larger than the chip, up to the middle of the space between two rows. */
const aroundChip = { top: 7, bottom: 7 };

export function EventsFilterChip({ filters, onRemove }: EventsFilterChipProps) {
  const chips = useRef<View>(null);
  const remove = (fields: FilterChip['fields']) => {
    // A removed chip loses the focus. Screen readers must follow the focus to its new place before the chip disappears.
    beginStep(chips.current);
    setTimeout(() => onRemove(fields), pause);
  };
  return (
    <View ref={chips} style={styles.chips} testID="events-filter-chips">
      {chipsOf(filters).map(({ label, fields }) => (
        <Button
          accessibilityLabel={`${Localize.t('global.remove')}: ${label}`}
          hitSlop={aroundChip}
          icon="IconX"
          iconPosition="right"
          iconSize={14}
          iconStyle={styles.chipIcon}
          key={label}
          label={label}
          onPress={() => remove(fields)}
          roundedSmall
          style={styles.chip}
          textStyle={styles.chipLabel}
        />
      ))}
    </View>
  );
}
