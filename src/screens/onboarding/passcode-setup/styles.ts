import { StyleSheet } from 'react-native';

export const styles = StyleSheet.create({
  /** At the bottom, so that its keys stay where they are whatever stands above. */
  pinInput: { marginTop: 'auto' },
});
