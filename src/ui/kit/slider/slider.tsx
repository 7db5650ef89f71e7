/**
 * Pages that people can swipe through. Below them are a dot for each page and a Start button.
 */
import { Children, type ReactNode, useState } from 'react';
import { Animated, ScrollView, View } from 'react-native';
import { AppSizes, AppStyles } from '#/app/theme';
import { Indicator } from './indicator';

export interface SliderProps {
  /** The pages. Each one is a `Slide`. */
  children: ReactNode;
  /** Called when people press the Start button. */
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
