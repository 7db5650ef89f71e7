/**
 * Copies a text, and tells people whether it worked, because they will paste it somewhere.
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
