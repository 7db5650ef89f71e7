/**
 * The small heading above a field, a card, or a day in a list.
 */
import type { ReactNode } from 'react';
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';

export interface CaptionProps {
  label: string;
  /** Drawn at the end of the line, for example a small button. */
  action?: ReactNode;
  /** Adds the usual space between two parts of a list. */
  isSection?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

export function Caption({ label, action, isSection, style, testID }: CaptionProps) {
  return (
    <View style={[styles.row, isSection && styles.section, style]} testID={testID}>
      <Text numberOfLines={2} style={[AppStyles.subtext, AppStyles.bold, styles.label]}>
        {label}
      </Text>
      {action}
    </View>
  );
}

const styles = StyleService.create({
  row: { flexDirection: 'row', alignItems: 'center', alignSelf: 'stretch', gap: 10, paddingBottom: 5 },
  section: { paddingTop: 20 },
  label: { flex: 1, color: '$textSecondary' },
});
