import { useContext } from 'react';
import { StepsContext } from '#/screens/account/steps/steps-context';
import type { GenerateSteps } from './generate-wizard';

/**
 * Returns the state and functions of the generate wizard. The cast is safe because only this wizard shows its steps.
 */
export const useGenerate = () => useContext(StepsContext) as GenerateSteps & { componentId: string };
