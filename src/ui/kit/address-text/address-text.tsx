/**
 * An address or a hash. If it is too long, its middle is left out, because people compare the ends.
 */
import { type StyleProp, Text, type TextStyle } from 'react-native';
import { AppFonts, StyleService } from '#/app/theme';
import { unheard } from '#/ui/kit/unheard';

export interface AddressTextProps {
  children: string;
  /** Shows the whole text on as many lines as it needs, and lets people select it. */
  isWhole?: boolean;
  style?: StyleProp<TextStyle>;
  testID?: string;
}

export function AddressText({ children, isWhole = false, style, testID }: AddressTextProps) {
  return (
    <Text
      {...(children.startsWith('•') && unheard())}
      ellipsizeMode="middle"
      numberOfLines={isWhole ? undefined : 1}
      selectable={isWhole}
      style={[styles.text, style]}
      testID={testID}
    >
      {children}
    </Text>
  );
}

const styles = StyleService.create({
  text: {
    flexShrink: 1,
    fontFamily: AppFonts.base.familyMono,
    fontSize: AppFonts.subtext.size * 0.95,
    color: '$textSecondary',
  },
});
