/**
 * Brings up screens, modals and overlays. Hardly anyone waits for that, so what goes wrong is told from here.
 */
import { Prompt } from '#/app/dialogs';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { PartMissing } from '#/platform/navigation';

const logger = LoggerService.createLogger('Navigation');

/** What is on its way up: two taps in the same moment ask for it twice. */
const opening = new Set<string>();

/** Answers whether it came up. */
export async function open(id: string, show: () => Promise<void>): Promise<boolean> {
  if (opening.has(id)) return false;
  opening.add(id);
  try {
    await show();
    return true;
  } catch (failure) {
    logger.error(`"${id}" could not be shown`, failure);
    if (failure instanceof PartMissing) Prompt(Localize.t('global.error'), Localize.t('errors.unableToLoadScreen'));
    return false;
  } finally {
    opening.delete(id);
  }
}

/** Whoever has closed it may open it again in the same moment. */
export function forget(id: string): void {
  opening.delete(id);
}
