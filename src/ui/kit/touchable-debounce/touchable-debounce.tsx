/**
 * The base of nearly everything that people can press. If they press several times quickly, only the first press
 * counts, so that a double tap opens a screen or starts an action only once.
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
  /** Also takes presses at this distance outside the edges. */
  hitSlop?: Insets;
  /** `true` for a button that belongs to a text field. The field then keeps the focus. */
  keepsFocus?: boolean;
  /**
   * `true` for an element with the same effect as a button on it, or with an effect that people are told in another
   * way. The Tab key and screen readers skip this element, and only stop at the buttons on it.
   */
  isPassedOver?: boolean;
  ref?: Ref<View>;
}

const debounceMs = 500;

/** Leaves the focus where it is. It moves at `mousedown`, which browsers send for fingers, too. */
export const leaveFocus = { onMouseDown: (event: { preventDefault(): void }) => event.preventDefault() };

/**
 * `true` for everything inside a button. With a finger or the mouse, people can press a button inside a button. Keys
 * and screen readers don't know such a thing, so for them it is a part of the outer button.
 */
const OnButton = createContext(false);

const unknown: TouchableOpacityProps = {
  accessibilityLabel: undefined,
  accessibilityRole: undefined,
  role: undefined,
  focusable: false,
  ...{ 'aria-busy': undefined, 'aria-checked': undefined, 'aria-expanded': undefined, 'aria-selected': undefined },
};

/**
 * Returns the state that a screen reader says. Buttons are pressed or not. Only tabs and similar controls are selected.
 */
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
    // A button that was disabled takes the next press at once, because it may belong to another step by now.
    if (disabled) lastPress.current = Number.NEGATIVE_INFINITY;
  }, [disabled]);

  // Without a handler, it leaves presses to the element around it.
  if (!onPress && !onLongPress) return <View {...(props as ViewProps)}>{children}</View>;

  const press = ({ timeStamp }: GestureResponderEvent) => {
    // Uses the time of the tap itself. The first tap may keep the app busy until long after the second.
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
