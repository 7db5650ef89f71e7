/**
 * A dialog in the middle of a dimmed screen. It grows while it appears, and shrinks while it disappears.
 */
import { Component, type ReactNode } from 'react';
import { Animated, type StyleProp, View, type ViewProps, type ViewStyle } from 'react-native';
import { styles } from './styles';

export interface AnimatedDialogProps extends Pick<ViewProps, 'onStartShouldSetResponder'> {
  height?: number;
  containerStyle?: StyleProp<ViewStyle>;
  /** Called when the dialog has disappeared. */
  onDismiss?: () => void;
  children?: ReactNode;
}

export class AnimatedDialog extends Component<AnimatedDialogProps> {
  /** 0 when the dialog can't be seen, and 1 when it is completely there. */
  private readonly presence = new Animated.Value(0);
  private isClosing = false;

  override componentDidMount(): void {
    Animated.spring(this.presence, { toValue: 1, tension: 80, friction: 10, useNativeDriver: true }).start();
  }

  dismiss(): void {
    if (this.isClosing) return;
    this.isClosing = true;
    Animated.timing(this.presence, { toValue: 0, duration: 200, useNativeDriver: true }).start(() =>
      this.props.onDismiss?.(),
    );
  }

  override render() {
    const { height, containerStyle, onStartShouldSetResponder, children } = this.props;
    const scale = this.presence.interpolate({ inputRange: [0, 1], outputRange: [0.9, 1] });
    const dimness = this.presence.interpolate({ inputRange: [0, 1], outputRange: [0, 0.6], extrapolate: 'clamp' });
    return (
      <View onStartShouldSetResponder={onStartShouldSetResponder} style={styles.container}>
        <Animated.View style={[styles.backdrop, { opacity: dimness }]} />
        <Animated.View
          aria-modal
          role="dialog"
          style={[
            styles.visibleContent,
            { height },
            containerStyle,
            { opacity: this.presence, transform: [{ scale }] },
          ]}
        >
          {children}
        </Animated.View>
      </View>
    );
  }
}
