/*
 * Draws one segment as a tab button. A press announces the label and hands the whole segment to
 * `onItemPress`. Nothing here keeps the choice, so the look changes only when the owner passes a
 * new `isActive`.
 */
import { useEffect, useRef } from 'react';
import { AccessibilityInfo, View } from 'react-native';
import type { ImageName } from '#/app/theme';
import { reveal } from '#/platform/reveal';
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

/** Makes the button large enough for a finger. */
const aroundItem = { top: 9, bottom: 9, left: 0, right: 0 };

function PlainButtonItem({ item, isActive, onItemPress }: ButtonItemProps) {
  const place = useRef<View>(null);
  useEffect(() => {
    // The effect also runs after the first drawing, so a segment that begins as active is revealed
    // without a press. Later it runs only when `isActive` changes, not when the active segment is
    // pressed again.
    if (isActive) reveal(place.current);
  }, [isActive]);
  const choose = () => {
    AccessibilityInfo.announceForAccessibility(item.label);
    onItemPress?.(item);
  };
  return (
    <View ref={place}>
      <Button
        hitSlop={aroundItem}
        accessibilityRole="tab"
        aria-selected={isActive}
        contrast={isActive}
        icon={item.icon}
        iconPosition="right"
        label={item.label}
        light
        onPress={choose}
        roundedMini
        testID={item.testID}
        textStyle={[styles.label, isActive && styles.labelActive]}
      />
    </View>
  );
}

export const ButtonItem = memoThemed(PlainButtonItem);
