import { StyleSheet } from 'react-native';

export const styles = StyleSheet.create({
  /** Keeps the keys at the bottom, so that they don't move when the text above changes. */
  pinInput: { flexShrink: 1, marginTop: 'auto' },
});
