/**
 * What nearly everything that can be pressed is built on. Of presses in quick succession only the first one counts, so
 * that a double tap opens a screen or runs an action once.
 */
import { type Ref, useEffect, useRef } from 'react';
import {
  type GestureResponderEvent,
  type Insets,
  TouchableOpacity,
  type TouchableOpacityProps,
  View,
  type ViewProps,
} from 'react-native';

export interface TouchableDebounceProps extends Omit<TouchableOpacityProps, 'onPress' | 'onLongPress' | 'hitSlop'> {
  onPress?: () => void;
  onLongPress?: () => void;
  /** Takes presses beyond the edges as well. */
  hitSlop?: Insets;
  /** For a button that belongs to a field: the field stays in use. */
  keepsFocus?: boolean;
  ref?: Ref<View>;
}

const debounceMs = 500;

/** The focus moves when the mouse, or the finger that stands for it, goes down. */
const leaveFocus = { onMouseDown: (event: { preventDefault(): void }) => event.preventDefault() };

export function TouchableDebounce({
  onPress,
  onLongPress,
  hitSlop,
  keepsFocus,
  children,
  activeOpacity = 0.7,
  ...props
}: TouchableDebounceProps) {
  const lastPress = useRef(Number.NEGATIVE_INFINITY);

  const { disabled } = props;
  useEffect(() => {
    // What is in use again takes the next press: it may stand for another step by then.
    if (disabled) lastPress.current = Number.NEGATIVE_INFINITY;
  }, [disabled]);

  // Without a handler it leaves presses to whatever it stands in.
  if (!onPress && !onLongPress) return <View {...(props as ViewProps)}>{children}</View>;

  const press = ({ timeStamp }: GestureResponderEvent) => {
    // The time of the tap itself: the first one may keep the app busy until long after the second.
    if (timeStamp - lastPress.current < debounceMs) return;
    lastPress.current = timeStamp;
    onPress?.();
  };

  return (
    <TouchableOpacity
      accessibilityRole="button"
      {...props}
      {...(keepsFocus && leaveFocus)}
      activeOpacity={activeOpacity}
      onLongPress={onLongPress && (() => onLongPress())}
      onPress={press}
    >
      {hitSlop && <View style={[{ position: 'absolute' }, outside(hitSlop)]} />}
      {children}
    </TouchableOpacity>
  );
}

const outside = ({ top = 0, bottom = 0, left = 0, right = 0 }: Insets) => ({
  top: -top,
  bottom: -bottom,
  left: -left,
  right: -right,
});
