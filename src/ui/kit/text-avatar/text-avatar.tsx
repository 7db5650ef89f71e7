/**
 * A small circle with the initials of a name.
 */
import { Text, View } from 'react-native';
import { initials } from './initials';
import { styles } from './styles';

export function TextAvatar({ label }: { label?: string }) {
  return (
    <View style={styles.container}>
      <Text style={styles.initials}>{initials(label)}</Text>
    </View>
  );
}
