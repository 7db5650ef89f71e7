/**
 * The name of a screen that shows no title. Only screen readers say it.
 */
import { Text } from 'react-native';
import { AppStyles } from '#/app/theme';

export const UnseenHeading = ({ children }: { children: string }) => (
  <Text accessibilityRole="header" style={[AppStyles.unseen, { top: 0 }]}>
    {children}
  </Text>
);
