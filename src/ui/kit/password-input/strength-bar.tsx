/*
 * Shows a score from 0 to 100 as a bar and a word. The word and the colour change at once, while
 * the bar moves to its new width through an animated value that is kept between renders.
 */
import { useEffect, useState } from 'react';
import { Animated, Text, View } from 'react-native';
import { Localize } from '#/base/localize';
import { styles } from './styles';

/** A label and a colour for each seventh of the way to 100 points. The last ones are for 100 points. */
const STRENGTHS = [
  ['patheticallyWeak', '#ff2900'],
  ['extremelyWeak', '#ff3e00'],
  ['veryWeak', '#ff5400'],
  ['weak', '#ff6900'],
  ['average', '#f3d331'],
  ['strong', '#14eb6e'],
  ['veryStrong', '#0af56d'],
  ['unbelievablyStrong', '#00ff6b'],
] as const;

const GROW_MS = 700;

export function StrengthBar({ score }: { score: number }) {
  const [share] = useState(() => new Animated.Value(0));
  // 50 points give 3.5, rounded down to 3, which is `weak`. Only a full 100 reaches index 7.
  const [label, color] = STRENGTHS[Math.floor((7 * score) / 100)] ?? STRENGTHS[0];

  useEffect(() => {
    // The native driver can't animate a width, so this runs in JavaScript.
    Animated.timing(share, { toValue: score, duration: GROW_MS, useNativeDriver: false }).start();
  }, [score, share]);

  const width = share.interpolate({ inputRange: [0, 100], outputRange: ['0%', '100%'] });
  return (
    <View style={styles.strength}>
      <View style={styles.track}>
        <Animated.View style={[styles.bar, { width, backgroundColor: color }]} />
      </View>
      <Text aria-live="polite" style={styles.strengthLabel}>
        {score > 0 ? Localize.t(`global.${label}`) : ''}
      </Text>
    </View>
  );
}
