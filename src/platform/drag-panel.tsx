/**
 * A view that is dragged up and down, and springs to one of its snap points when let go.
 */
import { Component, type ReactNode } from 'react';
import {
  Animated,
  type GestureResponderEvent,
  PanResponder,
  type PanResponderGestureState,
  StyleSheet,
  type ViewProps,
  type ViewStyle,
} from 'react-native';
import { begin } from '#/platform/interactions';
import { canScroll } from '#/platform/navigation/scroll-keys';

type DragPanelProps = Pick<ViewProps, 'aria-modal' | 'role' | 'style' | 'testID'> & {
  /** Where the panel's top edge is at first, from the top of its parent. */
  initialY: number;
  snapPoints: readonly { y: number }[];
  /** The highest that the panel can be dragged. */
  topBound: number;
  /** Follows the panel's top edge. Its owner makes it, with `initialY`. */
  animatedY: Animated.Value;
  /** Called when the panel is let go, with the snap point that it is on its way to. */
  onRelease?: (index: number) => void;
  /** Called once for each arrival at a snap point. */
  onSettle: (index: number) => void;
  children?: ReactNode;
};

/** How far a finger moves before it drags instead of pressing something. */
const slack = 5;
/** A throw carries the panel on for this long, in seconds. */
const throwTime = 0.2;

/** Whether the touched element can scroll by itself, anywhere up to the panel. */
function isInScroller(touched: unknown, panel: unknown): boolean {
  for (let element = touched; element instanceof HTMLElement && element !== panel; element = element.parentElement) {
    if (canScroll(element)) return true;
  }
  return false;
}

export class DragPanel extends Component<DragPanelProps> {
  private y = this.props.initialY;
  private dragStart = this.y;
  private endInteraction?: () => void;
  private follower = '';

  private readonly responder = PanResponder.create({
    onMoveShouldSetPanResponder: (event, gesture) => this.shouldDrag(event, gesture),
    onPanResponderGrant: () => this.startDrag(),
    onPanResponderMove: (_, { dy }) =>
      this.props.animatedY.setValue(Math.max(this.dragStart + dy, this.props.topBound)),
    onPanResponderRelease: (_, { vy }) => this.settle(1000 * vy),
    onPanResponderTerminate: () => this.settle(0),
    onPanResponderTerminationRequest: () => false,
  });

  override componentDidMount() {
    this.follower = this.props.animatedY.addListener(({ value }) => {
      this.y = value;
    });
  }

  override componentWillUnmount() {
    this.props.animatedY.stopAnimation();
    this.props.animatedY.removeListener(this.follower);
    this.endInteraction?.();
  }

  /** Springs to a snap point. `velocity` is in units a second, downward. */
  snapTo(index: number, velocity = 0): void {
    const { animatedY, snapPoints } = this.props;
    const point = snapPoints[index];
    if (!point) return;
    this.startInteraction();
    const spring = { toValue: point.y, velocity, stiffness: 500, damping: 45, mass: 1, useNativeDriver: true };
    // Close enough to be still: a panel that creeps on by fractions of a pixel would keep its owner waiting.
    const rest = { restDisplacementThreshold: 1, restSpeedThreshold: 50 };
    Animated.spring(animatedY, { ...spring, ...rest }).start(({ finished }) => {
      if (!finished) return;
      this.endInteraction?.();
      this.props.onSettle(index);
    });
  }

  private shouldDrag(event: GestureResponderEvent, { dx, dy }: PanResponderGestureState): boolean {
    const isVertical = Math.abs(dy) > slack && Math.abs(dy) > Math.abs(dx);
    return isVertical && !isInScroller(event.target, event.currentTarget);
  }

  private startDrag(): void {
    this.startInteraction();
    this.props.animatedY.stopAnimation();
    this.dragStart = this.y;
  }

  private settle(velocity: number): void {
    const aim = this.y + throwTime * velocity;
    const distances = this.props.snapPoints.map((point) => Math.abs(point.y - aim));
    const index = distances.indexOf(Math.min(...distances));
    this.props.onRelease?.(index);
    this.snapTo(index, velocity);
  }

  private startInteraction(): void {
    this.endInteraction?.();
    this.endInteraction = begin();
  }

  override render() {
    const { animatedY, 'aria-modal': isModal, role, style, testID, children } = this.props;
    const place = { transform: [{ translateY: animatedY }] };
    return (
      <Animated.View
        {...this.responder.panHandlers}
        aria-modal={isModal}
        role={role}
        testID={testID}
        style={[styles.panel, style, place]}
      >
        {children}
      </Animated.View>
    );
  }
}

const styles = StyleSheet.create({
  // The browser would scroll the page at the same time, and take the touch away.
  panel: { position: 'absolute', top: 0, left: 0, right: 0, touchAction: 'none' } as ViewStyle,
});
