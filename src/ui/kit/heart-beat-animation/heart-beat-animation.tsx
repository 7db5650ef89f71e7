import { type ReactNode, useEffect, useState } from 'react';
import { Animated } from 'react-native';
import { wantsLessMotion } from '#/platform/less-motion';

/** Two short beats and a pause. Each step has the size that the content gets, and its duration in milliseconds. */
const beats = [
  [1.12, 140],
  [1, 180],
  [1.12, 140],
  [1, 180],
  [1, 600],
] as const;

/** Makes its content beat like a heart while something loads. */
export function HeartBeatAnimation({ animated = false, children }: { animated?: boolean; children?: ReactNode }) {
  const [scale] = useState(() => new Animated.Value(1));

  useEffect(() => {
    if (!animated || wantsLessMotion()) return;
    const beat = Animated.loop(
      Animated.sequence(
        beats.map(([toValue, duration]) => Animated.timing(scale, { toValue, duration, useNativeDriver: true })),
      ),
    );
    beat.start();
    return () => {
      beat.stop();
      scale.setValue(1);
    };
  }, [animated, scale]);

  return <Animated.View style={{ transform: [{ scale }] }}>{children}</Animated.View>;
}
