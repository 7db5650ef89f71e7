/**
 * The filters in force. A press takes one away.
 */
import { View } from 'react-native';
import { Localize } from '#/base/localize';
import { styles } from '#/screens/events/styles';
import { Button } from '#/ui/kit';
import { chipsOf, type EventFilters, withoutFields } from './filters';

interface EventsFilterChipProps {
  filters: EventFilters;
  onChange: (filters: EventFilters) => void;
}

/** With the distance of the rows, as high as a finger needs it. */
const aroundChip = { top: 7, bottom: 7 };

export function EventsFilterChip({ filters, onChange }: EventsFilterChipProps) {
  return (
    <View style={styles.chips} testID="events-filter-chips">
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
          onPress={() => onChange(withoutFields(filters, fields))}
          roundedSmall
          style={styles.chip}
          textStyle={styles.chipLabel}
        />
      ))}
    </View>
  );
}
