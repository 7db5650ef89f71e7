/**
 * One row of a secret. The active row shows its digits, and the others only show their letter. Screen readers skip the
 * letters, because people could connect them with the wrong row.
 */
import { Text, View } from 'react-native';
import { styles } from './styles';

interface SecretNumberRowProps {
  /** From 0 to 7. */
  rowNumber: number;
  numbers?: string;
  columnsNumber?: number;
  rowActive: boolean;
}

export function SecretNumberRow({ rowNumber, numbers = '', columnsNumber = 6, rowActive }: SecretNumberRowProps) {
  const letter = 'ABCDEFGH'.charAt(rowNumber);
  if (!rowActive) {
    return (
      <View aria-hidden style={styles.row}>
        <Text style={styles.letter}>{letter}</Text>
      </View>
    );
  }
  return (
    <View style={styles.rowActive} testID={`row-${letter}`}>
      {Array.from({ length: columnsNumber }, (_, column) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: boxes have no id, only a position.
        <View key={column} style={styles.box}>
          {column > 0 ? <View style={[styles.rule, column === 3 && styles.ruleMiddle]} /> : null}
          <Text style={styles.digit}>{numbers.charAt(column)}</Text>
        </View>
      ))}
      <View aria-hidden style={styles.tag}>
        <Text style={styles.tagLetter}>{letter}</Text>
      </View>
    </View>
  );
}
