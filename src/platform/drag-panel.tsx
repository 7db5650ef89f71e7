/**
 * A panel that people drag up and down. When they let go, it moves to the nearest of its snap points.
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
  /** The first position of the panel's top edge, measured from the top of its parent. */
  initialY: number;
  snapPoints: readonly { y: number }[];
  /** The highest position to which the panel can be dragged. */
  topBound: number;
  /** Always has the position of the panel's top edge. The owner makes it, with `initialY` as its first value. */
  animatedY: Animated.Value;
  /** Called when the user lets go, with the snap point to which the panel moves. */
  onRelease?: (index: number) => void;
  /** Called each time the panel has reached a snap point. */
  onSettle: (index: number) => void;
  children?: ReactNode;
};

/** How far a finger has to move, in points, until this counts as dragging and not as a press. */
const slack = 5;
/** A fast drag moves the panel on for this time, in seconds. */
const throwTime = 0.2;

/** Returns `true` if the touched element, or one between it and the panel, can scroll. */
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

  /** Moves to a snap point. `velocity` is in points per second, downward. */
  snapTo(index: number, velocity = 0): void {
    const { animatedY, snapPoints } = this.props;
    const point = snapPoints[index];
    if (!point) return;
    this.startInteraction();
    const spring = { toValue: point.y, velocity, stiffness: 500, damping: 45, mass: 1, useNativeDriver: true };
    // Ends the movement early. The last fractions of a pixel would take a long time, and the owner waits for the end.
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
  // Without this, the browser would scroll the page instead.
  panel: { position: 'absolute', top: 0, left: 0, right: 0, touchAction: 'none' } as ViewStyle,
});
