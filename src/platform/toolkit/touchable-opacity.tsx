/**
 * A control that may contain other controls, such as an amount in a row. The library would make a `<button>` of it, and
 * a page may have no controls inside a button.
 *
 * While it is disabled, it keeps the focus, and it still takes presses, so that they don't reach the element behind it.
 */
import { type Ref, useLayoutEffect } from 'react';
import type { TouchableOpacityProps, ViewStyle } from 'react-native';
import { TouchableOpacity as WebTouchableOpacity } from 'react-native-web';
import { StyleSheet } from './style-sheet';
import { useElement } from './use-element';

/** Returns the props with which a press has no effect, and doesn't look as if it had one. */
function idle({ style }: TouchableOpacityProps): TouchableOpacityProps {
  const { opacity = 1 } = (StyleSheet.flatten(style) ?? {}) as ViewStyle;
  return {
    'aria-disabled': true,
    activeOpacity: Number(opacity),
    focusable: false,
    onLongPress: undefined,
    onPress: undefined,
    style: [style, { cursor: 'auto' }],
  };
}

export function TouchableOpacity({ ref, disabled, ...props }: TouchableOpacityProps & { ref?: Ref<unknown> }) {
  const [element, elementRef] = useElement(ref);
  const isButton = (props.role ?? props.accessibilityRole) === 'button';

  // Sets the role directly on the element. If the library knew the role, it would make a `<button>` of it.
  useLayoutEffect(() => {
    if (isButton) element.current?.setAttribute('role', 'button');
  });

  const role = isButton ? { role: undefined, accessibilityRole: undefined } : {};
  return <WebTouchableOpacity {...props} {...role} {...(disabled && idle(props))} {...elementRef} />;
}
