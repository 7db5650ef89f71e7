import { useContext } from 'react';
import { StepsContext } from '#/screens/account/steps/steps-context';
import type { ImportSteps } from './import-wizard';

/** What the import wizard hands to its steps. Nothing else draws them, so that all of it is there. */
export const useImport = () => useContext(StepsContext) as ImportSteps & { componentId: string };
