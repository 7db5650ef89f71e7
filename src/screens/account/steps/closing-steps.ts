/**
 * The last steps, which both wizards share.
 */
import { ExplainActivationStep } from './explain-activation-step';
import { FinishStep } from './finish-step';
import { LabelStep } from './label-step';
import { PassphraseStep } from './passphrase-step';
import { SecurityStep } from './security-step';
import type { ClosingStep } from './steps-context';
import type { StepEntry } from './wizard-screen';

/**
 * The `Record` type demands an entry for each `ClosingStep`, so a new step name without a screen
 * doesn't compile. `FinishStep` has no title and so no header. No entry sets `isExit`, so none of
 * these headers can close the wizard.
 */
export const closingSteps: Record<ClosingStep, StepEntry> = {
  ExplainActivation: { title: 'global.activation', Step: ExplainActivationStep },
  SecurityStep: { title: 'account.extraSecurity', Step: SecurityStep },
  PassphraseStep: { title: 'global.password', Step: PassphraseStep },
  LabelStep: { title: 'account.accountLabel', Step: LabelStep },
  FinishStep: { Step: FinishStep },
};
