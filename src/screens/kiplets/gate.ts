/**
 * Decides which messages of a Kiplet's page are taken for commands. Strangers write these pages: whatever isn't right is
 * dropped, and the page never learns why.
 */
import { Prompt } from '#/app/dialogs';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { Navigation } from '#/platform/navigation';
import { isInFront } from '#/platform/navigation/state';
import { CoreRepository } from '#/storage/repositories';
import { commands, isCommandName, type Message } from './commands';
import type { Asker, KipletSession } from './session';

/** Between two messages. */
const PAUSE_MS = 1500;

const refusals: unknown[] = ['USER_CLOSE', 'DECLINED'];

const isPageInFront = () => isInFront(AppScreens.Modal.KipletBrowser);

const logger = LoggerService.createLogger('Kiplet');

/** Own members only: a name such as "constructor" finds nothing. */
function readMessage(text: string): Message {
  try {
    return Object.assign(Object.create(null), JSON.parse(text));
  } catch {
    return {};
  }
}

export class Gate {
  private lastTaken = Number.NEGATIVE_INFINITY;
  /** Has a command that is still at work. */
  private served?: Asker;
  /** The user has been somewhere else since he last gave the page something. */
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
    const message = readMessage(text);
    const { command } = message;
    if (command === 'ready' && this.isGranted(command)) {
      session.setReady();
      return;
    }
    // The notice that it doesn't run here lies over it.
    if (!session.isSupported) return;
    // Junk counts too.
    const now = performance.now();
    if (now - this.lastTaken < PAUSE_MS) return;
    this.lastTaken = now;

    // Nothing happens behind a lock, a review or a question, and nothing takes the place of another.
    if (!isCommandName(command) || !isPageInFront() || this.served?.isHere()) return;
    if (!this.isGranted(command)) {
      if (command !== 'ready') this.explain('kiplet.kipletDoesNotHavePermissionToRunThisCommand', command);
    } else if (session.phase !== 'ready') this.explain('kiplet.appReadyToAcceptCommands', command);
    else void this.run(command, message);
  };

  /** A page that asks again at once would leave no time to close it. */
  private timeToLeave(): number {
    return this.isRefused ? Math.max(0, this.cameBack + PAUSE_MS - performance.now()) : 0;
  }

  private isGranted(command: string): boolean {
    return this.session.kiplet.commands?.includes(command.toUpperCase()) ?? false;
  }

  /** To those who write Kiplets. */
  private explain(text: string, command: string): void {
    if (!this.session.kiplet.commands?.length || !CoreRepository.getSettings().developerMode) return;
    if (this.timeToLeave() > 0) return;
    Prompt(Localize.t('global.error'), Localize.t(text, { command }));
  }

  private async run(command: keyof typeof commands, message: Message): Promise<void> {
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
      if (asker.isHere() && isPageInFront()) await commands[command](message, context);
    } catch (failure) {
      logger.warn(`The command ${command} has failed`, failure);
    } finally {
      if (this.served === asker) this.served = undefined;
    }
  }
}
