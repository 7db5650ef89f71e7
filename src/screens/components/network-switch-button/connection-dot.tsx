/**
 * The dot of the current network. It pulses while the app connects, and shows a "!" if there is no connection.
 */
import { useEffect, useRef, useState } from 'react';
import { Animated, Easing, Text, View } from 'react-native';
import { AppFonts, AppSizes, ColorUtils, StyleService } from '#/app/theme';
import { NetworkStateStatus } from '#/ledger/network/network-connection';
import { afterInteractions } from '#/platform/interactions';
import { wantsLessMotion } from '#/platform/less-motion';
import { NetworkDot } from '#/screens/components/network-dot/network-dot';
import { useConnectionStatus } from '#/screens/components/use-network';

/**
 * Rounded here so that the pulsing disc and the dot, which `NetworkDot` rounds itself, have the
 * same size.
 */
const size = Math.round(AppSizes.scale(13));
/**
 * Both the length of a beat and the time between two beats, so each begins as the one before it
 * ends.
 */
const BEAT_MS = 1500;

/**
 * Behind the dot, a disc of the same colour grows and fades with the beat. At 0 the dot covers it,
 * at 0.5 it has 1.35 times the size and about half the opacity, and at 1 it is transparent.
 */
export function ConnectionDot({ color, isAnimated }: { color: string; isAnimated: boolean }) {
  const status = useConnectionStatus();
  const beat = useBeat(isAnimated && status === NetworkStateStatus.Connecting && !wantsLessMotion());
  // The colour comes from the backend, so it may be invalid.
  const isBright = ColorUtils.IsHex(color) && ColorUtils.TextContrast(color) === 'dark';
  const isWarning = status === NetworkStateStatus.Disconnected;
  return (
    <View style={!isWarning && styles.calm}>
      <Animated.View
        style={[
          styles.beat,
          {
            backgroundColor: color,
            opacity: beat.interpolate({ inputRange: [0.02, 1], outputRange: [1, 0], extrapolate: 'clamp' }),
            transform: [{ scale: beat.interpolate({ inputRange: [0, 1], outputRange: [1, 1.7] }) }],
          },
        ]}
      />
      <NetworkDot color={color} size={size} />
      {isWarning ? <Text style={[styles.warning, isBright && styles.warningOnBright]}>!</Text> : null}
    </View>
  );
}

/** Returns a value that goes from 0 to 1 again and again. When `isOn` becomes `false`, it does so once more. */
function useBeat(isOn: boolean): Animated.Value {
  const [value] = useState(() => new Animated.Value(0));
  const timer = useRef<ReturnType<typeof setInterval>>(undefined);
  // The interval keeps calling the `beat` of an earlier render, so it needs a ref to see the
  // current `isOn`.
  const goesOn = useRef(isOn);

  useEffect(() => {
    goesOn.current = isOn;
    // The interval stays on here, and its next tick ends it. If `isOn` changes 400 ms after a beat
    // began, that beat runs for another 1100 ms, and a last one follows.
    if (!isOn) return;
    const beat = () => {
      value.setValue(0);
      const easing = Easing.inOut(Easing.sin);
      Animated.timing(value, {
        toValue: 1,
        duration: BEAT_MS,
        easing,
        isInteraction: false,
        useNativeDriver: true,
      }).start();
      // Checked after the start, so the last beat still runs to 1, where the disc is invisible.
      if (!goesOn.current) clearInterval(timer.current);
    };
    const start = afterInteractions(() => {
      // If `isOn` returns before the last tick, the old interval still runs. Without this, two
      // would run, and the ref would lose the first.
      clearInterval(timer.current);
      timer.current = setInterval(beat, BEAT_MS);
      beat();
    });
    // Cancels only a start that is still waiting. Clearing the interval here would drop the last
    // beat.
    return () => start.cancel();
  }, [isOn, value]);

  useEffect(() => () => clearInterval(timer.current), []);
  return value;
}

const styles = StyleService.create({
  /** Without the "!", the dot is smaller. */
  calm: { transform: [{ scale: 0.7 }] },
  beat: { position: 'absolute', width: size, height: size, borderRadius: size / 2 },
  warning: {
    position: 'absolute',
    inset: 0,
    fontFamily: AppFonts.base.familyBold,
    fontSize: size * 0.75,
    lineHeight: size,
    textAlign: 'center',
    color: '$white',
  },
  warningOnBright: { color: '$black' },
});
