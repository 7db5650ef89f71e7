import { useContext } from 'react';
import { StepsContext } from '#/screens/account/steps/steps-context';
import type { GenerateSteps } from './generate-wizard';

/** What the generate wizard hands to its steps. Nothing else draws them, so that all of it is there. */
export const useGenerate = () => useContext(StepsContext) as GenerateSteps & { componentId: string };
