/**
 * What nearly everything that can be pressed is built on. Of presses in quick succession only the first one counts, so
 * that a double tap opens a screen or runs an action once.
 */
import { createContext, type Ref, useContext, useEffect, useRef } from 'react';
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
  /** Does what something on it does too, or is told otherwise: keys and screen readers pass it over for what stands on it. */
  isPassedOver?: boolean;
  ref?: Ref<View>;
}

const debounceMs = 500;

/** The focus moves when the mouse, or the finger that stands for it, goes down. */
const leaveFocus = { onMouseDown: (event: { preventDefault(): void }) => event.preventDefault() };

/**
 * What can be pressed on a button is a place of its own for fingers and the mouse. To keys and screen readers, which know no
 * button within a button, it belongs to the one around it.
 */
const OnButton = createContext(false);

const unknown: TouchableOpacityProps = {
  accessibilityLabel: undefined,
  accessibilityRole: undefined,
  role: undefined,
  focusable: false,
  ...{ 'aria-busy': undefined, 'aria-checked': undefined, 'aria-expanded': undefined, 'aria-selected': undefined },
};

/** A button is pressed or not; only tabs and the like are selected. */
function toldState({
  role,
  accessibilityRole,
  'aria-selected': isChosen,
}: TouchableOpacityProps): TouchableOpacityProps {
  const isButton = (role ?? accessibilityRole ?? 'button') === 'button';
  const pressed = { 'aria-selected': undefined, 'aria-pressed': isChosen };
  return isButton && isChosen !== undefined ? pressed : {};
}

export function TouchableDebounce({
  onPress,
  onLongPress,
  hitSlop,
  keepsFocus,
  isPassedOver = false,
  children,
  activeOpacity = 0.7,
  ...props
}: TouchableDebounceProps) {
  const lastPress = useRef(Number.NEGATIVE_INFINITY);
  const isOnButton = useContext(OnButton);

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
      {...toldState(props)}
      {...((isOnButton || isPassedOver) && unknown)}
      {...(keepsFocus && leaveFocus)}
      activeOpacity={activeOpacity}
      onLongPress={onLongPress && (() => onLongPress())}
      onPress={press}
    >
      {hitSlop && <View style={[{ position: 'absolute' }, outside(hitSlop)]} />}
      <OnButton value={isOnButton || !isPassedOver}>{children}</OnButton>
    </TouchableOpacity>
  );
}

const outside = ({ top = 0, bottom = 0, left = 0, right = 0 }: Insets) => ({
  top: -top,
  bottom: -bottom,
  left: -left,
  right: -right,
});
