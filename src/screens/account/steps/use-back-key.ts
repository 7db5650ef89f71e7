import { useContext, useEffect } from 'react';
import { onBackKey } from '#/platform/back-key';
import { StepsContext } from './steps-context';

/** Makes the phone's back key go back one step. Without this, it would close the whole wizard. */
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
