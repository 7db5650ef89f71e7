/**
 * What a screen is called that shows no title, for those who don't see what it is.
 */
import { Text } from 'react-native';
import { AppStyles } from '#/app/theme';

export const UnseenHeading = ({ children }: { children: string }) => (
  <Text accessibilityRole="header" style={[AppStyles.unseen, { top: 0 }]}>
    {children}
  </Text>
);
