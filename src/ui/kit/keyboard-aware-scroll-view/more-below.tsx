/**
 * The sign that a page goes on below its visible part. Without it, a page that is cut off between two rows would look
 * complete. The sign has its own place below the content, so it covers nothing.
 */
import { StyleService } from '#/app/theme';
import { Icon } from '#/ui/kit/icon/icon';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';

interface MoreBelowProps {
  /** Hides the sign, but keeps its place. */
  isAtEnd: boolean;
  onPress: () => void;
}

export const MoreBelow = ({ isAtEnd, onPress }: MoreBelowProps) => (
  // The Tab key and screen readers skip it, because they reach the rest of the page without it.
  <TouchableDebounce disabled={isAtEnd} isPassedOver onPress={onPress} style={styles.place} testID="more-below">
    {isAtEnd ? null : <Icon name="IconChevronDown" size={25} style={styles.icon} />}
  </TouchableDebounce>
);

const styles = StyleService.create({
  place: { alignItems: 'center', justifyContent: 'center', alignSelf: 'stretch', height: 30 },
  icon: { tintColor: '$blue' },
});
