import type { ImageName } from '#/app/theme';
import { Button } from '#/ui/kit/button/button';
import { memoThemed } from '#/ui/kit/memo-themed';
import { styles } from './styles';

export interface Segment {
  label: string;
  value: string | number;
  icon?: ImageName;
  testID?: string;
}

interface ButtonItemProps {
  item: Segment;
  isActive: boolean;
  onItemPress?: (segment: Segment) => void;
}

export const ButtonItem = memoThemed(({ item, isActive, onItemPress }: ButtonItemProps) => (
  <Button
    accessibilityRole="tab"
    aria-selected={isActive}
    contrast={isActive}
    icon={item.icon}
    iconPosition="right"
    label={item.label}
    light
    onPress={() => onItemPress?.(item)}
    roundedMini
    style={styles.item}
    testID={item.testID}
    textStyle={[styles.label, isActive && styles.labelActive]}
  />
));
