/**
 * What a screen is called that shows no title, for those who don't see what it is.
 */
import { StyleSheet, Text } from 'react-native';

export const UnseenHeading = ({ children }: { children: string }) => (
  <Text accessibilityRole="header" style={styles.unseen}>
    {children}
  </Text>
);

const styles = StyleSheet.create({
  unseen: { position: 'absolute', top: 0, width: 1, height: 1, overflow: 'hidden', opacity: 0 },
});
