import { ClipboardModule } from '#/platform/modules/clipboard';
import { LoggerService } from './logger';

const logger = LoggerService.createLogger('Clipboard');

export const Clipboard = {
  setString(text: string): void {
    ClipboardModule.setString(text).catch((failure) => logger.warn('The text was not copied', failure));
  },

  getString: (): Promise<string> => ClipboardModule.getString(),
};
