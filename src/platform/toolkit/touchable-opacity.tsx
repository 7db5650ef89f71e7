/**
 * What can be pressed may hold other things to press, such as an amount in a row. The library makes a `<button>` of it, in
 * which a page may have none.
 */
import { type Ref, useLayoutEffect } from 'react';
import type { TouchableOpacityProps } from 'react-native';
import { TouchableOpacity as WebTouchableOpacity } from 'react-native-web';
import { useElement } from './use-element';

export function TouchableOpacity({ ref, ...props }: TouchableOpacityProps & { ref?: Ref<unknown> }) {
  const [element, elementRef] = useElement(ref);
  const isButton = (props.role ?? props.accessibilityRole) === 'button';

  // The library only hears of the role when it is in the page.
  useLayoutEffect(() => {
    if (isButton) element.current?.setAttribute('role', 'button');
  });

  const role = isButton ? { role: undefined, accessibilityRole: undefined } : {};
  return <WebTouchableOpacity {...props} {...role} {...elementRef} />;
}
