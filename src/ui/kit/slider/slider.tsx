/**
 * Pages side by side, to swipe through, with an indicator and a Start button below.
 */
import { Children, type ReactNode, useState } from 'react';
import { Animated, ScrollView, View } from 'react-native';
import { AppSizes, AppStyles } from '#/app/theme';
import { Indicator } from './indicator';

export interface SliderProps {
  /** The pages: one `Slide` each. */
  children: ReactNode;
  /** The Start button was pressed. */
  onFinish?: () => void;
}

const { width } = AppSizes.screen;

export function Slider({ children, onFinish }: SliderProps) {
  const [scrolled] = useState(() => new Animated.Value(0));
  const [progress] = useState(() => Animated.divide(scrolled, width));
  return (
    <View style={AppStyles.flex1}>
      <ScrollView
        horizontal
        onScroll={({ nativeEvent }) => scrolled.setValue(nativeEvent.contentOffset.x)}
        pagingEnabled
        scrollEventThrottle={16}
        showsHorizontalScrollIndicator={false}
      >
        {children}
      </ScrollView>
      <Indicator indicatorOpacity={0.3} onFinish={onFinish} pages={Children.count(children)} progress={progress} />
    </View>
  );
}

export function Slide({ children }: { children?: ReactNode }) {
  return <View style={{ width }}>{children}</View>;
}
