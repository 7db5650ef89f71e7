/**
 * The part of a screen that shows one step after another. Each new step gets the focus, because the button that had it
 * is gone.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { beginStep } from '#/platform/navigation/elements';

interface CurrentStepProps {
  current: string;
  children: ReactNode;
}

export function CurrentStep({ current, children }: CurrentStepProps) {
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
