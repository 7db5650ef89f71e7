/**
 * The letter of a row of secret numbers. It looks the same wherever people read or type the row.
 */
import { Text, View } from 'react-native';
import { styles } from './styles';

export const rowLetters = 'ABCDEFGH';

export function RowLetter({ row }: { row: number }) {
  return (
    <View style={styles.rowLetter}>
      <Text style={styles.rowLetterText}>{rowLetters[row]}</Text>
    </View>
  );
}
