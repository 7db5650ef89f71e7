/**
 * The part of a screen in which one step follows another. The focus begins anew with each: it would otherwise have gone
 * with the button that was pressed.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { beginStep } from '#/platform/navigation/elements';

interface StepsProps {
  current: string;
  children: ReactNode;
}

export function Steps({ current, children }: StepsProps) {
  const view = useRef<View>(null);
  const shown = useRef(current);

  useEffect(() => {
    if (shown.current !== current) beginStep(view.current);
    shown.current = current;
  }, [current]);
  return (
    <View ref={view} style={[AppStyles.flex1, AppStyles.stretchSelf]}>
      {children}
    </View>
  );
}
