/**
 * Handles the drag of the slide. It only means yes if people drag the thumb far enough and then let it go. The thumb
 * slides back if the system takes over the touch, or if the control is disabled meanwhile.
 */
import { useEffect, useRef, useState } from 'react';
import { Animated, type GestureResponderEvent, type LayoutChangeEvent } from 'react-native';
import { AppSizes } from '#/app/theme';
import { isConfirmed, thumbPosition } from './slide';

export interface SlideEvents {
  isDisabled?: boolean;
  isLoading?: boolean;
  /** Called once for each complete slide. */
  onSwipeSuccess?: () => void;
  shouldResetAfterSuccess?: boolean;
  /**
   * Called when the finger takes the thumb and when it leaves it. Anything that scrolls around the control must stand
   * still in between.
   */
  onPanResponderGrant?: () => void;
  onPanResponderRelease?: () => void;
}

const SLIDE_MS = 400;
const RESET_AFTER_MS = 1400;

const slideTo = (position: Animated.Value, toValue: number) =>
  Animated.timing(position, { toValue, duration: SLIDE_MS, useNativeDriver: true }).start();

export function useSlide(events: SlideEvents) {
  const { isDisabled, isLoading } = events;
  const rest = AppSizes.scale(45);
  const [position] = useState(() => new Animated.Value(rest));
  const end = useRef(0);
  const drag = useRef<{ from: number; travelled: number; isVoid: boolean }>(undefined);
  const reset = useRef<ReturnType<typeof setTimeout>>(undefined);

  useEffect(() => () => clearTimeout(reset.current), []);

  useEffect(() => {
    if (!isLoading) return;
    // A spinner has taken the place of the thumb, which has ended its animation. Without this, the thumb would later
    // appear half-way.
    clearTimeout(reset.current);
    position.setValue(rest);
  }, [isLoading, position, rest]);

  useEffect(() => {
    if (!isDisabled || !drag.current) return;
    // The request or payment has changed while people were about to accept it.
    drag.current.isVoid = true;
    slideTo(position, rest);
  }, [isDisabled, position, rest]);

  const begin = ({ nativeEvent }: GestureResponderEvent) => {
    if (isDisabled) return;
    drag.current = { from: nativeEvent.pageX, travelled: 0, isVoid: false };
    events.onPanResponderGrant?.();
  };

  const move = ({ nativeEvent }: GestureResponderEvent) => {
    // Only the first finger moves the thumb.
    if (!drag.current || drag.current.isVoid || nativeEvent.touches.length > 1) return;
    drag.current.travelled = nativeEvent.pageX - drag.current.from;
    position.setValue(thumbPosition({ rest, end: end.current, travelled: drag.current.travelled }));
  };

  const finish = (isLetGo: boolean) => {
    if (!drag.current) return;
    const { travelled, isVoid } = drag.current;
    drag.current = undefined;
    events.onPanResponderRelease?.();

    if (!isLetGo || isVoid || !isConfirmed({ rest, end: end.current, travelled })) {
      slideTo(position, rest);
      return;
    }
    slideTo(position, end.current);
    events.onSwipeSuccess?.();
    clearTimeout(reset.current);
    if (events.shouldResetAfterSuccess) reset.current = setTimeout(() => slideTo(position, rest), RESET_AFTER_MS);
  };

  return {
    rest,
    position,
    measure: ({ nativeEvent }: LayoutChangeEvent) => {
      end.current = nativeEvent.layout.width - 10;
    },
    gesture: {
      onStartShouldSetResponder: () => true,
      onStartShouldSetResponderCapture: () => true,
      onResponderTerminationRequest: () => false,
      onResponderGrant: begin,
      onResponderMove: move,
      onResponderRelease: () => finish(true),
      onResponderTerminate: () => finish(false),
    },
  };
}
