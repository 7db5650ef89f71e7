/**
 * The card of an overlay, in the middle of a darkened screen. When it has faded out, it also closes the overlay.
 */
import type { ReactNode } from 'react';
import { Animated, ScrollView, type StyleProp, type ViewStyle } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import type { ScreenId } from '#/app/navigation/screens';
import { onBackKey } from '#/platform/back-key';
import { Navigation } from '#/platform/navigation';
import { Closable } from '#/ui/kit/closable';
import { styles } from './styles';

export interface OverlayCardProps {
  /** The id of the overlay. */
  id: ScreenId;
  /** `true` if only the owner can close the card. The back key then does nothing. */
  isLocked?: boolean;
  /** The darkness of the screen behind the card, from 0 to 1. */
  darkness?: number;
  /** Always visible below the content. If the content is too long, it scrolls above the footer. */
  footer?: ReactNode;
  /** The style of the card. */
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children?: ReactNode;
}

const fade = (value: Animated.Value, toValue: number, duration: number) =>
  Animated.timing(value, { toValue, duration, useNativeDriver: true });

export class OverlayCard extends Closable<OverlayCardProps> {
  private readonly scale = new Animated.Value(0);
  private readonly opacity = new Animated.Value(1);
  private readonly darkness = new Animated.Value(0);
  private isClosing = false;

  override componentDidMount(): void {
    const backKey = onBackKey(this.props.id, () => {
      if (!this.props.isLocked) this.close();
      return true;
    });
    this.untilClosed(backKey);
    Animated.parallel([
      Animated.spring(this.scale, { toValue: 1, tension: 65, friction: 7, velocity: 0, useNativeDriver: true }),
      fade(this.darkness, this.props.darkness ?? 0.7, 350),
    ]).start();
  }

  /**
   * Closes the card. `after` is called as soon as the overlay begins to close. It gets a promise that resolves when the
   * overlay has gone.
   */
  close = (after?: (gone: Promise<unknown>) => void): void => {
    if (this.isClosing) return;
    this.isClosing = true;
    Navigation.endStay(this.props.id);
    Animated.parallel([fade(this.opacity, 0, 200), fade(this.darkness, 0, 200)]).start(() => {
      const gone = Navigator.dismissOverlay(this.props.id);
      after?.(gone);
    });
  };

  override render() {
    const { footer, style, testID, children } = this.props;
    return (
      <Animated.View style={styles.container} testID={testID}>
        <Animated.View style={[styles.backdrop, { opacity: this.darkness }]} />
        <Animated.View
          aria-modal
          role="dialog"
          style={[styles.card, style, { opacity: this.opacity, transform: [{ scale: this.scale }] }]}
        >
          <ScrollView contentContainerStyle={styles.content} style={styles.scroller}>
            {children}
          </ScrollView>
          {footer}
        </Animated.View>
      </Animated.View>
    );
  }
}
