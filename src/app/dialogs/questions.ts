/**
 * Dialogs as promises, for callers that continue with the answer.
 */
import { Localize } from '#/base/localize';
import type { DialogButton } from '#/platform/dialogs';
import { Prompt } from './index';

export interface Question {
  title: string;
  message: string;
  /** The label of the button that continues. */
  proceed: string;
  style?: DialogButton['style'];
  /** Closes the question. The answer is then `false`. */
  until?: AbortSignal;
}

/** Aborted when the app locks or changes its network. */
let stay = new AbortController();

/**
 * Closes all open questions. Call it when the app locks or changes its network, because an agreement from before
 * doesn't count afterwards.
 */
export function withdrawQuestions(): void {
  stay.abort();
  stay = new AbortController();
}

/** The safe answer comes first. It is also the answer of the back key. */
export function confirm({ title, message, proceed, style = 'default', until }: Question): Promise<boolean> {
  const end = AbortSignal.any(until ? [until, stay.signal] : [stay.signal]);
  return new Promise((resolve) => {
    if (end.aborted) return resolve(false);
    end.addEventListener('abort', () => resolve(false), { once: true });
    const buttons = [
      { text: Localize.t('global.cancel'), style: 'cancel' as const, onPress: () => resolve(false) },
      { text: proceed, style, onPress: () => resolve(true) },
    ];
    Prompt(title, message, buttons, { until: end });
  });
}

/** Resolves when people have closed the notice. */
export function tell(title: string, message: string): Promise<void> {
  return new Promise((resolve) => {
    Prompt(title, message, [{ text: 'OK', onPress: () => resolve() }]);
  });
}
