/**
 * The questions about risks that people are asked before they sign.
 */
import { Localize } from '#/base/localize';
import type { Warning } from '#/services/signing/signing-run';

/** The safe answer is the more visible button. It means "back" under a title, and "cancel" otherwise. */
export function warning(text: string, details: Partial<Warning> = {}): Warning {
  const back = Localize.t(details.title ? 'global.back' : 'global.cancel');
  return { type: 'warning', text, back, proceed: Localize.t('global.continue'), ...details };
}
