/*
 * Draws one dot for each page, with a Start button beside them. The opacity of each dot is derived
 * from `progress`, so during a swipe one dot fades while the next brightens, without a new drawing
 * of the component.
 */
import { useEffect } from 'react';
import { Animated, SafeAreaView, type StyleProp, View, type ViewStyle } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { HasBottomNotch } from '#/base/device';
import { Localize } from '#/base/localize';
import { Button } from '#/ui/kit/button/button';

interface IndicatorProps {
  pages: number;
  /** The number of the visible page, counted from 0. Between two pages, it is a fraction. */
  progress: Animated.Value | Animated.AnimatedDivision<number>;
  /** The opacity of the dots for all pages that aren't visible. */
  indicatorOpacity: number;
  style?: StyleProp<ViewStyle>;
  onFinish?: () => void;
}

export function Indicator({ pages, progress, indicatorOpacity, style, onFinish }: IndicatorProps) {
  // Runs when the component goes away or gets another `progress`. It removes every listener of
  // that value, even one added elsewhere.
  useEffect(() => () => progress.removeAllListeners(), [progress]);

  // A dot is opaque on its own page and falls to `indicatorOpacity` one page away. With 0.3 and a
  // `progress` of 1.5, dots 1 and 2 both get 0.65. Without the clamp, dot 0 would sink to -0.05
  // there.
  const opacity = (page: number) =>
    progress.interpolate({
      inputRange: [page - 1, page, page + 1],
      outputRange: [indicatorOpacity, 1, indicatorOpacity],
      extrapolate: 'clamp',
    });
  return (
    <SafeAreaView style={[styles.container, style]}>
      <View style={styles.leftContent}>
        {Array.from({ length: pages }, (_, page) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: dots have no id, only a position.
          <Animated.View key={page} style={[styles.dot, { opacity: opacity(page) }]} />
        ))}
      </View>
      <View style={styles.rightContent}>
        <Button
          green
          label={Localize.t('global.start')}
          onPress={onFinish}
          rounded
          style={AppStyles.rightSelf}
          testID="slider-start-button"
        />
      </View>
    </SafeAreaView>
  );
}

/**
 * Read once when the module loads, because the styles below are also created only once.
 */
const hasNotch = HasBottomNotch();

const styles = StyleService.create({
  container: {
    flex: 1,
    backgroundColor: '$transparent',
    height: hasNotch ? 75 : 45,
    alignItems: 'center',
    flexDirection: 'row',
    marginBottom: hasNotch ? 0 : 12,
  },
  leftContent: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'flex-start',
    flexDirection: 'row',
    paddingLeft: 30,
  },
  rightContent: { flex: 1, paddingRight: 20 },
  dot: { backgroundColor: '$silver', borderRadius: 5, width: 10, height: 10, margin: 4 },
});
