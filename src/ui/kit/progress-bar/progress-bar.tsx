/**
 * A thin bar that fills from left to right.
 */
import { Component } from 'react';
import { Animated, type StyleProp, View, type ViewStyle } from 'react-native';
import { AppSizes, StyleService } from '#/app/theme';

export interface ProgressBarProps {
  width?: number;
  /** The filled part at the start, from 0 to 1. */
  initialProgress?: number;
  visible?: boolean;
  style?: StyleProp<ViewStyle>;
}

export class ProgressBar extends Component<ProgressBarProps> {
  private readonly progress = new Animated.Value(this.props.initialProgress ?? 0);

  /** Fills the bar from empty to full. `duration` is in milliseconds. */
  fill(duration: number, onFull?: () => void): void {
    this.progress.setValue(0);
    Animated.timing(this.progress, { toValue: 1, duration, useNativeDriver: false }).start(onFull && (() => onFull()));
  }

  /** Fills this part of the bar, from 0 to 1. */
  update(share: number): void {
    Animated.timing(this.progress, { toValue: share, duration: 10, useNativeDriver: false }).start();
  }

  override render() {
    const { width = AppSizes.screen.width, visible = true, style } = this.props;
    if (!visible) return null;
    const filled = this.progress.interpolate({ inputRange: [0, 1], outputRange: [0, width] });
    return (
      <View accessibilityRole="progressbar" style={[style, styles.container]}>
        <Animated.View style={[styles.fill, { width: filled }]} />
      </View>
    );
  }
}

const styles = StyleService.create({
  container: { height: 5, overflow: 'hidden' },
  fill: { height: 5, backgroundColor: '$blue' },
});
