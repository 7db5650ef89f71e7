/**
 * What can be pressed may hold other things to press, such as an amount in a row. The library makes a `<button>` of it, in
 * which a page may have none.
 *
 * While it is disabled it stays what it was: it keeps the focus, and a press on it isn't one on what lies behind it.
 */
import { type Ref, useLayoutEffect } from 'react';
import type { TouchableOpacityProps, ViewStyle } from 'react-native';
import { TouchableOpacity as WebTouchableOpacity } from 'react-native-web';
import { StyleSheet } from './style-sheet';
import { useElement } from './use-element';

/** Nothing happens, and nothing looks as if it did. */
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

  // The library only hears of the role when it is in the page.
  useLayoutEffect(() => {
    if (isButton) element.current?.setAttribute('role', 'button');
  });

  const role = isButton ? { role: undefined, accessibilityRole: undefined } : {};
  return <WebTouchableOpacity {...props} {...role} {...(disabled && idle(props))} {...elementRef} />;
}
