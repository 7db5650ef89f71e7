import { useContext } from 'react';
import { StepsContext } from '#/screens/account/steps/steps-context';
import type { ImportSteps } from './import-wizard';

/** Returns the state and functions of the import wizard. The cast is safe because only this wizard shows its steps. */
export const useImport = () => useContext(StepsContext) as ImportSteps & { componentId: string };
