/**
 * The bottom sheet of the overlays. It rises by itself. When it has left the screen again, it tells its owner once,
 * whether people have dragged it out, tapped beside it or pressed the back key, or the owner has closed it.
 */
import { createRef, type ReactNode } from 'react';
import {
  Animated,
  BackHandler,
  Dimensions,
  ScrollView,
  type StyleProp,
  TouchableWithoutFeedback,
  View,
  type ViewStyle,
} from 'react-native';
import { AppSizes } from '#/app/theme';
import { DragPanel } from '#/platform/drag-panel';
import { afterInteractions } from '#/platform/interactions';
import { isViewInFront } from '#/platform/key-presses';
import { Closable } from '#/ui/kit/closable';
import { PULL, styles } from './styles';

export interface ActionPanelProps {
  /** The height of the visible part when the panel is open. Without it, nothing is drawn. */
  height?: number;
  /** Adds the height that the phone needs at its lower edge. */
  extraBottomInset?: boolean;
  /**
   * Adds a third position, which is this much higher than the open one. It is for panels that make room for the
   * keyboard.
   */
  offset?: number;
  /** Called whenever the panel begins to close, for any reason. */
  onLeave?: () => void;
  onSlideDown?: () => void;
  contentStyle?: StyleProp<ViewStyle>;
  testID?: string;
  children?: ReactNode;
}

const CLOSED = 0;
const OPEN = 1;
const SNAP_DELAY_MS = 50;

interface State {
  /** `true` while the panel closes. Presses on it then come too late. */
  isLeaving: boolean;
}

export class ActionPanel extends Closable<ActionPanelProps, State> {
  override state: State = { isLeaving: false };
  private readonly container = createRef<View>();
  private readonly panel = createRef<DragPanel>();
  private readonly top = new Animated.Value(AppSizes.screen.height);
  private opening?: { cancel(): void };
  private isOut = false;
  /** The position at which the panel is, or to which it is moving. */
  private place = OPEN;

  override componentDidMount(): void {
    this.opening = afterInteractions(this.slideUp);
    this.untilClosed(
      this.opening,
      BackHandler.addEventListener('hardwareBackPress', this.goBack),
      Dimensions.addEventListener('change', () => this.forceUpdate()),
    );
  }

  /** The height may change later, because the content grows or is only measured after the first drawing. */
  override componentDidUpdate({ height }: ActionPanelProps): void {
    if (height !== this.props.height && !this.isSentAway) this.snapTo(this.place);
  }

  slideUp = (): void => this.snapTo(OPEN);

  slideDown = (): void => this.snapTo(CLOSED);

  snapTo = (index: number): void => {
    this.opening?.cancel();
    this.aimAt(index);
    if (this.state.isLeaving !== (index === CLOSED)) this.setState({ isLeaving: index === CLOSED });
    setTimeout(() => this.panel.current?.snapTo(index), SNAP_DELAY_MS);
  };

  private aimAt = (index: number): void => {
    if (index === CLOSED && !this.isSentAway) this.props.onLeave?.();
    this.place = index;
  };

  /** `true` while the panel closes. If people have dragged it, a finger may still catch it. */
  get isSentAway(): boolean {
    return this.place === CLOSED;
  }

  private goBack = (): boolean => {
    const container = this.container.current;
    // Without a height there is no panel to slide out, but the overlay must still close.
    if (!container) this.tellOwner();
    else if (isViewInFront(container)) this.slideDown();
    else return false;
    return true;
  };

  private settle = (index: number): void => {
    this.place = index;
    if (index === CLOSED) this.tellOwner();
    else this.isOut = false;
  };

  private tellOwner(): void {
    if (this.isOut) return;
    this.isOut = true;
    this.props.onSlideDown?.();
  }

  override render() {
    const { extraBottomInset, offset, contentStyle, testID, children } = this.props;
    if (!this.props.height) return null;

    const screen = AppSizes.screen.height;
    const window = Dimensions.get('window').height;
    const height = this.props.height + (extraBottomInset ? AppSizes.safeAreaBottomInset : 0);
    const places = [screen, screen - height];
    if (offset !== undefined) places.push(screen - height - offset);
    const whole = height + 2 * PULL;
    // The window may have become lower since it was measured. The panel stands at its lower edge, so people see it all.
    const size = { height: whole, bottom: screen - whole };

    return (
      <View ref={this.container} style={styles.container} testID={testID}>
        <TouchableWithoutFeedback
          accessible={false}
          focusable={false}
          // While the panel rises, quick people press where it is going to be, and don't want to close it. The return key
          // has no native event, and does nothing here.
          onPress={({ nativeEvent }) => nativeEvent?.pageY < window - height && this.slideDown()}
        >
          <Animated.View
            style={[
              styles.backdrop,
              {
                opacity: this.top.interpolate({
                  inputRange: [0, screen],
                  outputRange: [0.8, 0],
                  extrapolate: 'clamp',
                }),
              },
            ]}
          />
        </TouchableWithoutFeedback>
        <DragPanel
          aria-modal
          role="dialog"
          ref={this.panel}
          animatedY={this.top}
          initialY={screen}
          onRelease={this.aimAt}
          onSettle={this.settle}
          snapPoints={places.map((y) => ({ y }))}
          style={[styles.panel, size, contentStyle, this.state.isLeaving && styles.leaving]}
          topBound={screen - height - (offset ?? 0) - PULL}
        >
          <View style={styles.handle} />
          {/* As long as everything has room, a finger on it drags the panel. */}
          <ScrollView contentContainerStyle={styles.content} scrollEnabled={window < height + PULL}>
            {children}
          </ScrollView>
        </DragPanel>
      </View>
    );
  }
}
