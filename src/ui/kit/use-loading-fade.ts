/**
 * Returns the opacities for content that may still be loading: `pulse` for its placeholder, and `fadeIn` for the
 * content when it arrives.
 */
import { useEffect, useRef, useState } from 'react';
import { Animated } from 'react-native';
import { afterInteractions } from '#/platform/interactions';

const [faint, faintest] = [0.3, 0.1];

const fade = (value: Animated.Value, toValue: number, duration: number) =>
  Animated.timing(value, { toValue, duration, useNativeDriver: true });

export function useLoadingFade(isLoading: boolean): { pulse: Animated.Value; fadeIn: Animated.Value } {
  const [pulse] = useState(() => new Animated.Value(faint));
  const [fadeIn] = useState(() => new Animated.Value(isLoading ? faint : 1));
  const hasArrived = useRef(!isLoading);

  useEffect(() => {
    // The content only fades in when it arrives for the first time.
    if (!isLoading && hasArrived.current) return;
    const animation = isLoading
      ? Animated.loop(Animated.sequence([fade(pulse, faintest, 1000), fade(pulse, faint, 1000)]))
      : fade(fadeIn, 1, 250);
    const end = ({ finished }: { finished: boolean }) => {
      hasArrived.current ||= finished;
    };
    const start = afterInteractions(() => animation.start(end));
    return () => {
      start.cancel();
      animation.stop();
    };
  }, [isLoading, pulse, fadeIn]);

  return { pulse, fadeIn };
}
