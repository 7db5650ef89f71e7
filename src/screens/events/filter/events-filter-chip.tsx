/**
 * The filters in force. A press takes one away.
 */
import { useRef } from 'react';
import { View } from 'react-native';
import { Localize } from '#/base/localize';
import { beginStep } from '#/platform/navigation/elements';
import { styles } from '#/screens/events/styles';
import { Button } from '#/ui/kit';
import { chipsOf, type EventFilters, withoutFields } from './filters';

interface EventsFilterChipProps {
  filters: EventFilters;
  onChange: (filters: EventFilters) => void;
}

/** Milliseconds. */
const pause = 100;

/** With the distance of the rows, as high as a finger needs it. */
const aroundChip = { top: 7, bottom: 7 };

export function EventsFilterChip({ filters, onChange }: EventsFilterChipProps) {
  const chips = useRef<View>(null);
  const remove = (fields: Parameters<typeof withoutFields>[1]) => {
    // The chip would take the focus along, and a screen reader has to follow the focus first.
    beginStep(chips.current);
    setTimeout(() => onChange(withoutFields(filters, fields)), pause);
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
