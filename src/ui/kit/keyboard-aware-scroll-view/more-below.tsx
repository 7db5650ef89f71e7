/**
 * The sign that a page goes on below the edge. What is cut off between two rows would look like its end.
 */
import { StyleService } from '#/app/theme';
import { Icon } from '#/ui/kit/icon/icon';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';

export const MoreBelow = ({ onPress }: { onPress: () => void }) => (
  // Keys and screen readers get there without it.
  <TouchableDebounce isPassedOver onPress={onPress} style={styles.sign} testID="more-below">
    <Icon name="IconChevronDown" size={22} style={styles.icon} />
  </TouchableDebounce>
);

const styles = StyleService.create({
  sign: {
    position: 'absolute',
    bottom: 10,
    alignSelf: 'center',
    padding: 8,
    backgroundColor: StyleService.select({ light: '$white', dark: '$darkGrey' }),
    borderRadius: 20,
    shadowColor: '$black',
    shadowOffset: { width: 0, height: 1 },
    shadowOpacity: 0.25,
    shadowRadius: 6,
  },
  icon: { tintColor: '$blue' },
});
