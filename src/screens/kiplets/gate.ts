/**
 * Decides which messages of a Kiplet's page are taken for commands. Strangers write these pages: whatever isn't right is
 * dropped, and the page never learns why.
 */
import { Prompt } from '#/app/dialogs';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { isOnTop } from '#/platform/navigation/state';
import { CoreRepository } from '#/storage/repositories';
import { commands, isCommandName, type Message } from './commands';
import type { Asker, KipletSession } from './session';

/** Between two messages. */
const PAUSE_MS = 1500;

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

  constructor(private readonly session: KipletSession) {}

  readonly receive = (text: string): void => {
    const { session } = this;
    if (!session.page) return;
    const message = readMessage(text);
    const { command } = message;
    if (command === 'ready' && this.isGranted(command)) {
      session.setReady();
      return;
    }
    // Junk counts too.
    const now = performance.now();
    if (now - this.lastTaken < PAUSE_MS) return;
    this.lastTaken = now;

    // Nothing happens behind a lock, a review or a question, and nothing takes the place of another.
    if (!isCommandName(command) || !isOnTop(AppScreens.Modal.KipletBrowser) || this.served?.isHere()) return;
    if (!this.isGranted(command)) {
      if (command !== 'ready') this.explain('kiplet.kipletDoesNotHavePermissionToRunThisCommand', command);
    } else if (session.phase !== 'ready') this.explain('kiplet.appReadyToAcceptCommands', command);
    else void this.run(command, message);
  };

  private isGranted(command: string): boolean {
    return this.session.kiplet.commands?.includes(command.toUpperCase()) ?? false;
  }

  /** To those who write Kiplets. */
  private explain(text: string, command: string): void {
    if (!this.session.kiplet.commands?.length || !CoreRepository.getSettings().developerMode) return;
    Prompt(Localize.t('global.error'), Localize.t(text, { command }));
  }

  private async run(command: keyof typeof commands, message: Message): Promise<void> {
    const asker = this.session.getAsker();
    this.served = asker;
    try {
      await commands[command](message, { ...asker, session: this.session });
    } catch (failure) {
      logger.warn(`The command ${command} has failed`, failure);
    } finally {
      if (this.served === asker) this.served = undefined;
    }
  }
}
