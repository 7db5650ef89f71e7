import { StyleSheet } from 'react-native';

export const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
  },
  /** Gives way before the currency does. */
  amount: {
    flexShrink: 1,
  },
});
