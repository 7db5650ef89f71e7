/**
 * A switch that keeps the focus while it is disabled. Many switches are disabled while their change is being stored.
 */
import { type Ref, useLayoutEffect } from 'react';
import type { SwitchProps } from 'react-native';
import { Switch as WebSwitch } from 'react-native-web';
import { useElement } from './use-element';

export function Switch({
  ref,
  disabled = false,
  onValueChange,
  style,
  ...props
}: SwitchProps & { ref?: Ref<unknown> }) {
  const [field, fieldRef] = useElement<HTMLInputElement>(ref);

  // The library doesn't pass these two on to the field.
  useLayoutEffect(() => {
    if (!field.current) return;
    field.current.ariaDisabled = String(disabled);
    field.current.tabIndex = disabled ? -1 : 0;
  }, [field, disabled]);

  return (
    <WebSwitch
      {...props}
      {...fieldRef}
      onValueChange={disabled ? undefined : onValueChange}
      style={[style, disabled && { cursor: 'auto' }]}
    />
  );
}
