/**
 * Shows screens, modals and overlays. Most callers don't wait for the result, so errors are reported here.
 */
import { tellMissingPart } from '#/app/dialogs/missing-part';
import { LoggerService } from '#/base/logger';
import { PartMissing } from '#/platform/late-parts';

const logger = LoggerService.createLogger('Navigation');

/** The ids of what is being opened. Two quick taps ask for the same one twice. */
const opening = new Set<string>();

/** Resolves to `true` if it was shown. */
export async function open(id: string, show: () => Promise<void>): Promise<boolean> {
  if (opening.has(id)) return false;
  opening.add(id);
  try {
    await show();
    return true;
  } catch (failure) {
    logger.error(`"${id}" could not be shown`, failure);
    if (failure instanceof PartMissing) tellMissingPart(failure.obstacle);
    return false;
  } finally {
    opening.delete(id);
  }
}

/** Call it when something was closed, so that it can be opened again at once. */
export function forget(id: string): void {
  opening.delete(id);
}
