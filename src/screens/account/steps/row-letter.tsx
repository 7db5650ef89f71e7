/**
 * The mark of a row of secret numbers, the same wherever the row is shown or typed.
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
