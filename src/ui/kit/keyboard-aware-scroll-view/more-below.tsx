/**
 * The sign that a page goes on below the edge. What is cut off between two rows would look like its end. It has a place of
 * its own below the content, and so covers nothing.
 */
import { StyleService } from '#/app/theme';
import { Icon } from '#/ui/kit/icon/icon';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';

interface MoreBelowProps {
  /** Leaves the place empty. */
  isAtEnd: boolean;
  onPress: () => void;
}

export const MoreBelow = ({ isAtEnd, onPress }: MoreBelowProps) => (
  // Keys and screen readers get there without it.
  <TouchableDebounce disabled={isAtEnd} isPassedOver onPress={onPress} style={styles.place} testID="more-below">
    {isAtEnd ? null : <Icon name="IconChevronDown" size={25} style={styles.icon} />}
  </TouchableDebounce>
);

const styles = StyleService.create({
  place: { alignItems: 'center', justifyContent: 'center', alignSelf: 'stretch', height: 30 },
  icon: { tintColor: '$blue' },
});
