/**
 * Animates the opacity of a row whose content may still be loading. The rows pulse, and then appear one after another,
 * like a wave.
 */
import { useEffect, useRef, useState } from 'react';
import { Animated } from 'react-native';

const [faint, strong] = [0.3, 0.8];

const fade = (value: Animated.Value, toValue: number, duration: number) =>
  Animated.timing(value, { toValue, duration, useNativeDriver: true });

/** `index` is the position of the row, and `total` the number of all rows. */
export function useArrival(hasArrived: boolean, index: number, total: number): Animated.Value {
  const [opacity] = useState(() => new Animated.Value(1));
  const wave = useRef({ index, total });
  wave.current = { index, total };
  /** `false` for content that was there from the beginning. It neither pulses nor fades in. */
  const isAwaited = useRef(!hasArrived);

  useEffect(() => {
    if (!isAwaited.current) return;
    const { index, total } = wave.current;
    const pulse = [fade(opacity, faint, 1000), fade(opacity, strong, 1000), Animated.delay(total * 200)];
    const animation = hasArrived
      ? Animated.sequence([Animated.delay(index * 10), fade(opacity, 1, 600)])
      : Animated.sequence([Animated.delay(index * 400), Animated.loop(Animated.sequence(pulse))]);
    animation.start();
    return () => animation.stop();
  }, [hasArrived, opacity]);

  return opacity;
}
