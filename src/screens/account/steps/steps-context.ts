/**
 * What a wizard hands to the step that it shows.
 */
import { createContext } from 'react';
import type { EncryptionLevels } from '#/base/enums';
import type { Account } from '#/storage/models/account';
import type { Fields } from '#/storage/models/fields';

export type ClosingStep = 'ExplainActivation' | 'SecurityStep' | 'PassphraseStep' | 'LabelStep' | 'FinishStep';

/** What all steps know, and those at the end of both wizards need. */
export interface Steps {
  wizard: 'import' | 'generate';
  /** The record that will be stored. */
  account: Fields<Account>;
  isStoring: boolean;
  /** Whether a late answer is still of interest. */
  isShown(): boolean;
  /** Without a step, the wizard stores the account. */
  goNext(step?: ClosingStep): void;
  goBack(): void;
  setEncryptionLevel(level: EncryptionLevels): void;
  /** The key of the account's vault. It is used exactly as typed. */
  setPassphrase(passphrase: string): void;
  setLabel(label: string): void;
}

// No step is drawn outside its wizard.
export const StepsContext = createContext({} as Steps & { componentId: string });
