/**
 * Copies a text and says so, or that it was not: people paste what they believe to have.
 */
import { Clipboard } from '#/base/clipboard';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { Toast } from '.';

const logger = LoggerService.createLogger('Clipboard');

export async function copyText(text: string, done: string): Promise<void> {
  try {
    await Clipboard.setString(text);
    Toast(done);
  } catch (failure) {
    logger.warn('The text was not copied', failure);
    Toast(Localize.t('global.noAccessToClipboard'));
  }
}
