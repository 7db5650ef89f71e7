/**
 * Checks the messages of a Kiplet's page and runs the valid ones as commands. Strangers write these pages, so a wrong
 * message is ignored without an answer.
 */
import { Prompt } from '#/app/dialogs';
import { AppScreens } from '#/base/constants';
import { Localize, type TranslationKey } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { parseRecord } from '#/base/unknown';
import { Navigation } from '#/platform/navigation';
import { isInFront } from '#/platform/navigation/state';
import { CoreRepository } from '#/storage/repositories';
import { isCommandName, KipletMethods, type PageMessage } from './commands';
import type { Asker, KipletSession } from './session';

/** The least time between two messages. */
const PAUSE_MS = 1500;

const refusals: unknown[] = ['USER_CLOSE', 'DECLINED'];

const isPageInFront = () => isInFront(AppScreens.Modal.KipletBrowser);

const logger = LoggerService.createLogger('Kiplet');

export class Gate {
  private lastTaken = Number.NEGATIVE_INFINITY;
  /** The page whose last command is still running. */
  private served?: Asker;
  /** `true` if something has covered the page since people last gave it something. */
  private isRefused = false;
  private wasInFront = isPageInFront();
  private cameBack = Number.NEGATIVE_INFINITY;
  private readonly unfollow = Navigation.follow(() => {
    const isBack = isPageInFront();
    if (isBack === this.wasInFront) return;
    this.wasInFront = isBack;
    if (isBack) this.cameBack = performance.now();
    else this.isRefused = true;
  });

  constructor(private readonly session: KipletSession) {}

  close(): void {
    this.unfollow();
  }

  readonly receive = (text: string): void => {
    const { session } = this;
    if (!session.page) return;
    const message = parseRecord(text);
    const { command } = message;
    if (command === 'ready' && this.isGranted(command)) {
      session.setAppReady();
      return;
    }
    // A notice covers the page and says that it doesn't run on this network.
    if (!session.isSupported) return;
    // Wrong messages count, too.
    const now = performance.now();
    if (now - this.lastTaken < PAUSE_MS) return;
    this.lastTaken = now;

    // A command must not change anything while something covers the page or while another command is running.
    if (!isCommandName(command) || !isPageInFront() || this.served?.isHere()) return;
    if (!this.isGranted(command)) {
      if (command !== 'ready') this.explain('kiplet.kipletDoesNotHavePermissionToRunThisCommand', command);
    } else if (session.phase !== 'ready') this.explain('kiplet.appReadyToAcceptCommands', command);
    else void this.run(command, message);
  };

  /**
   * Returns the milliseconds for which the page must wait before it may ask again. Without the pause, people would have
   * no time to close it.
   */
  private timeToLeave(): number {
    return this.isRefused ? Math.max(0, this.cameBack + PAUSE_MS - performance.now()) : 0;
  }

  private isGranted(command: string): boolean {
    return this.session.kiplet.commands?.includes(command.toUpperCase()) ?? false;
  }

  /** Explains to developers of Kiplets why a command was refused. */
  private explain(text: TranslationKey, command: string): void {
    if (!this.session.kiplet.commands?.length || !CoreRepository.getSettings().developerMode) return;
    if (this.timeToLeave() > 0) return;
    Prompt(Localize.t('global.error'), Localize.t(text, { command }));
  }

  private async run(command: keyof typeof KipletMethods, message: PageMessage): Promise<void> {
    const asker = this.session.getAsker();
    this.served = asker;
    const heard = (tell: Asker['answer']) => (event: { reason?: unknown }) => {
      if (!refusals.includes(event.reason)) this.isRefused = false;
      tell(event);
    };
    const context = { ...asker, answer: heard(asker.answer), report: heard(asker.report), session: this.session };
    try {
      const rest = command === 'close' ? 0 : this.timeToLeave();
      if (rest > 0) await new Promise((resolve) => setTimeout(resolve, rest));
      if (asker.isHere() && isPageInFront()) await KipletMethods[command](message, context);
    } catch (failure) {
      logger.warn(`The command ${command} has failed`, failure);
    } finally {
      if (this.served === asker) this.served = undefined;
    }
  }
}
