/**
 * Shows the cost of a transaction. A high cost looks different, so that people notice it.
 */
import type { ReactNode } from 'react';
import { type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import type { FeeType } from '#/ledger/network/network-fee';
import { LevelBadge } from '#/screens/components/fee-list/level-badge';
import { Card } from '#/ui/kit';
import { styles } from './styles';

interface FeeRowProps {
  amount: string;
  isHigh: boolean;
  /** The selected level. A high amount has its own badge, also if that is the lowest level. */
  level?: FeeType;
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  testID?: string;
  /** Shown after the amount. */
  children?: ReactNode;
}

export function FeeRow({ amount, isHigh, level, onPress, style, textStyle, testID, children }: FeeRowProps) {
  const mark = isHigh ? 'HIGH' : level;
  return (
    <Card isPassedOver onPress={onPress} style={[styles.row, isHigh && styles.highRow, style]} testID={testID}>
      <View style={styles.cost} testID={isHigh ? 'high-fee' : undefined}>
        <Text adjustsFontSizeToFit numberOfLines={1} style={[styles.amount, textStyle, isHigh && styles.highAmount]}>
          {amount}
        </Text>
        {mark ? <LevelBadge level={mark} /> : null}
      </View>
      {children}
    </Card>
  );
}
