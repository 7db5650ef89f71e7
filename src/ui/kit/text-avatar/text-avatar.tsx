/**
 * A small circle with the initials of a name. Screen readers skip it, because the name stands beside it.
 */
import { Text, View } from 'react-native';
import { AppFonts, AppSizes } from '#/app/theme';
import { initials } from './initials';
import { styles } from './styles';

const usualSize = AppSizes.heightPercentageToDP(5);

export function TextAvatar({ label, size = usualSize }: { label?: string; size?: number }) {
  const fontSize = (AppFonts.h5.size * size) / usualSize;
  return (
    <View aria-hidden style={[styles.container, { width: size, height: size, borderRadius: size / 2 }]}>
      <Text style={[styles.initials, { fontSize }]}>{initials(label)}</Text>
    </View>
  );
}
