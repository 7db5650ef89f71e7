/**
 * The way through an account wizard, without anything that draws: the step that is shown, those behind it, and whose
 * answers still count.
 */
import { Toast } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';

export abstract class Wizard<Step extends string> {
  /** The account is on its way into the app: there is no way back now. */
  isStoring = false;
  private readonly prevSteps: Step[] = [];
  /** Counts the steps that were shown. */
  private visit = 0;
  private version = 0;
  private readonly listeners = new Set<() => void>();
  private readonly logger = LoggerService.createLogger('AccountWizard');

  constructor(public currentStep: Step) {}

  readonly subscribe = (listener: () => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** Another one after every change. */
  readonly getVersion = (): number => this.version;

  protected changed(): void {
    this.version += 1;
    for (const listener of this.listeners) listener();
  }

  /** Lets go of every secret. */
  protected abstract forget(): void;

  /** The screen has gone. */
  close(): void {
    this.visit += 1;
    this.forget();
  }

  protected show(step: Step): void {
    this.prevSteps.push(this.currentStep);
    this.enter(step);
  }

  private enter(step: Step): void {
    this.visit += 1;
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

  /** Gives what tells whether the step that is shown now still is. */
  protected watch(): () => boolean {
    const { visit } = this;
    return () => visit === this.visit;
  }

  /**
   * For what the step on screen can do. Once another one is shown it does nothing: an answer that comes late must not
   * replace what the user has typed or confirmed since.
   */
  protected whileShown<Values extends unknown[]>(operation: (...values: Values) => void) {
    const isShown = this.watch();
    return (...values: Values): void => {
      if (isShown()) operation(...values);
    };
  }

  /** One at a time. A failure is told, and the user may try again. */
  protected async store(work: () => Promise<void>): Promise<void> {
    if (this.isStoring) return;
    this.isStoring = true;
    this.changed();
    try {
      await work();
    } catch (failure) {
      this.logger.error('The account was not stored', failure);
      Toast(Localize.t('global.unexpectedErrorOccurred'));
    } finally {
      this.isStoring = false;
      this.changed();
    }
  }
}
