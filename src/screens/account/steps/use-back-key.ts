import { useContext, useEffect } from 'react';
import { onBackKey } from '#/platform/back-key';
import { StepsContext } from './steps-context';

/** Without it, the phone's back key would throw the whole wizard away. */
export function useBackKey(goBack: () => void): void {
  const { componentId } = useContext(StepsContext);
  useEffect(() => {
    const key = onBackKey(componentId, () => {
      goBack();
      return true;
    });
    return () => key.remove();
  });
}
