/**
 * The logic of an account wizard, without its screen. It knows the current step and the steps before it, and ignores
 * answers that arrive after people have left a step.
 */
import { Toast } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AccessLevels, EncryptionLevels } from '#/base/enums';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { Observed } from '#/screens/components/observed';
import { ensurePasscode } from '#/screens/overlays/account-key';
import { Interruptions } from '#/services/interruptions';
import type { Account } from '#/storage/models/account';
import type { Fields } from '#/storage/models/fields';
import type { WizardSteps } from './steps-context';

export abstract class Wizard<Step extends string> extends Observed {
  /** The record that will be stored. */
  protected account: Fields<Account> = {
    accessLevel: AccessLevels.Full,
    encryptionLevel: EncryptionLevels.Passcode,
  };
  protected passphrase?: string;
  /** `true` while the account is being stored. People can't go back then. */
  private isStoring = false;
  private readonly prevSteps: Step[] = [];
  /** Aborted when people leave the current step. */
  private visit = new AbortController();
  private readonly logger = LoggerService.createLogger('AccountWizard');

  constructor(public currentStep: Step) {
    super();
  }

  /** The state and functions for the step on the screen. */
  abstract readonly steps: WizardSteps;

  /** Deletes all secrets that the wizard has. */
  protected forget(): void {
    this.passphrase = undefined;
  }

  /** Called when the screen closes. */
  close(): void {
    this.visit.abort();
    this.forget();
  }

  protected show(step: Step): void {
    this.prevSteps.push(this.currentStep);
    this.enter(step);
  }

  protected enter(step: Step): void {
    this.visit.abort();
    this.visit = new AbortController();
    this.currentStep = step;
    this.changed();
  }

  goBack(): void {
    if (this.isStoring) return;
    const previous = this.prevSteps.pop();
    if (previous) this.enter(previous);
    else this.leave();
  }

  /** Closes the wizard without storing the account. */
  readonly leave = (): void => {
    if (!this.isStoring) Navigator.pop();
  };

  /** The signal of the current step, which is aborted when people leave the step. */
  protected get stay(): AbortSignal {
    return this.visit.signal;
  }

  /**
   * Wraps an operation for the step on the screen. It does nothing after another step has opened, because a late answer
   * must not replace what people have typed or confirmed since.
   */
  protected whileShown<Values extends unknown[]>(operation: (...values: Values) => void) {
    const { stay } = this;
    return (...values: Values): void => {
      if (!stay.aborted) operation(...values);
    };
  }

  /** Wraps the setter of a value for the step on the screen. */
  protected setter<Value>(change: (value: Value) => void) {
    return this.whileShown((value: Value) => {
      change(value);
      this.changed();
    });
  }

  /** Adds these fields to the record that will be stored. */
  protected describe(fields: Fields<Account>): void {
    this.account = { ...this.account, ...fields };
  }

  /** The part of `steps` that both wizards have. */
  protected get commonSteps(): Omit<WizardSteps, 'wizard' | 'goNext'> {
    const { account, isStoring, stay } = this;
    return {
      account,
      isStoring,
      isShown: () => !stay.aborted,
      goBack: this.whileShown(() => this.goBack()),
      setEncryptionLevel: this.setter((encryptionLevel) => this.describe({ encryptionLevel })),
      setLabel: this.setter((label) => this.describe({ label })),
      setPassphrase: this.setter((passphrase) => {
        this.passphrase = passphrase;
      }),
    };
  }

  protected async ensureVaultKey(): Promise<boolean> {
    return (
      this.account.encryptionLevel !== EncryptionLevels.Passcode || ensurePasscode(Localize.t('account.addAccount'))
    );
  }

  /** Runs `work`, unless it is running already. If it fails, people are told and can try again. */
  protected async store(work: () => Promise<void>): Promise<void> {
    if (this.isStoring) return;
    this.isStoring = true;
    // Makes links wait. `work` ends by closing the wizard, and would also close a screen that a link has opened.
    const release = Interruptions.hold();
    this.changed();
    try {
      await work();
    } catch (failure) {
      this.logger.error('The account was not stored', failure);
      Toast(Localize.t('global.unexpectedErrorOccurred'));
    } finally {
      this.isStoring = false;
      release();
      this.changed();
    }
  }
}
