/**
 * The way through an account wizard, without anything that draws: the step that is shown, those behind it, and whose
 * answers still count.
 */
import { Toast } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AccessLevels, EncryptionLevels } from '#/base/enums';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { Observed } from '#/screens/components/observed';
import { ensurePasscode } from '#/screens/overlays/account-key';
import { Arrivals } from '#/services/links/arrivals';
import type { Account } from '#/storage/models/account';
import type { Fields } from '#/storage/models/fields';
import type { Steps } from './steps-context';

export abstract class Wizard<Step extends string> extends Observed {
  /** The record that will be stored. */
  protected account: Fields<Account> = {
    accessLevel: AccessLevels.Full,
    encryptionLevel: EncryptionLevels.Passcode,
  };
  protected passphrase?: string;
  /** The account is on its way into the app: there is no way back now. */
  private isStoring = false;
  private readonly prevSteps: Step[] = [];
  /** Ends with the step that is shown. */
  private visit = new AbortController();
  private readonly logger = LoggerService.createLogger('AccountWizard');

  constructor(public currentStep: Step) {
    super();
  }

  /** What the step on screen gets. */
  abstract readonly steps: Steps;

  /** Lets go of every secret. */
  protected forget(): void {
    this.passphrase = undefined;
  }

  /** The screen has gone. */
  close(): void {
    this.visit.abort();
    this.forget();
  }

  protected show(step: Step): void {
    this.prevSteps.push(this.currentStep);
    this.enter(step);
  }

  private enter(step: Step): void {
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

  /** Nothing is stored. */
  readonly leave = (): void => {
    if (!this.isStoring) Navigator.pop();
  };

  /** Of the step that is shown now. */
  protected get stay(): AbortSignal {
    return this.visit.signal;
  }

  /**
   * For what the step on screen can do. Once another one is shown it does nothing: an answer that comes late must not
   * replace what the user has typed or confirmed since.
   */
  protected whileShown<Values extends unknown[]>(operation: (...values: Values) => void) {
    const { stay } = this;
    return (...values: Values): void => {
      if (!stay.aborted) operation(...values);
    };
  }

  /** For a value that the step on screen hands over. */
  protected setter<Value>(change: (value: Value) => void) {
    return this.whileShown((value: Value) => {
      change(value);
      this.changed();
    });
  }

  protected describe(fields: Fields<Account>): void {
    this.account = { ...this.account, ...fields };
  }

  /** What the steps of both wizards get. */
  protected get commonSteps(): Omit<Steps, 'wizard' | 'goNext'> {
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

  /** One at a time. A failure is told, and the user may try again. */
  protected async store(work: () => Promise<void>): Promise<void> {
    if (this.isStoring) return;
    this.isStoring = true;
    // It ends by leaving the wizard, and would take away what had come instead.
    const release = Arrivals.hold();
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
