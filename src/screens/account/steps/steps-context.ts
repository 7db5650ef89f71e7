/**
 * The state and functions that a wizard gives to the step on the screen.
 */
import { createContext } from 'react';
import type { EncryptionLevels } from '#/base/enums';
import type { Account } from '#/storage/models/account';
import type { Fields } from '#/storage/models/fields';

export type ClosingStep = 'ExplainActivation' | 'SecurityStep' | 'PassphraseStep' | 'LabelStep' | 'FinishStep';

/** The part that both wizards have. The closing steps, which both share, use nothing else. */
export interface WizardSteps {
  wizard: 'import' | 'generate';
  /** The record that will be stored. */
  account: Fields<Account>;
  isStoring: boolean;
  /**
   * The name of the network on which nobody has used the account. Only set if the account comes from a secret that
   * people have typed: with a slip in it, they get such an account in place of their own.
   */
  unusedOn?: string;
  /** Returns `false` after people have left the step. Late answers must be ignored then. */
  isShown(): boolean;
  /** Opens a step. Without `step`, the wizard stores the account. */
  goNext(step?: ClosingStep): void;
  goBack(): void;
  setEncryptionLevel(level: EncryptionLevels): void;
  /** Sets the password of the account's vault. It is used exactly as typed. */
  setPassphrase(passphrase: string): void;
  setLabel(label: string): void;
}

// The empty default is never used, because steps are only shown inside a wizard.
export const StepsContext = createContext({} as WizardSteps & { componentId: string });
