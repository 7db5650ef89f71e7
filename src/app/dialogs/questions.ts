/**
 * Questions and notices of the phone's own kind, for callers that go on with the answer.
 */
import { Localize } from '#/base/localize';
import { Prompt, type PromptButton } from './index';

export interface Question {
  title: string;
  message: string;
  /** What the button says that goes on. */
  proceed: string;
  style?: PromptButton['style'];
  /** Withdraws the question: it closes, and the answer is no. */
  until?: AbortSignal;
}

/** Lasts as long as the app stays open, and on its network. */
let stay = new AbortController();

/**
 * For the moment in which the app locks or leaves a network: who agreed to something before has not agreed to it afterwards,
 * nor elsewhere.
 */
export function withdrawQuestions(): void {
  stay.abort();
  stay = new AbortController();
}

/** The safe answer comes first, and is that of the back key. */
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

/** Answers once it was read. */
export function tell(title: string, message: string): Promise<void> {
  return new Promise((resolve) => {
    Prompt(title, message, [{ text: 'OK', onPress: () => resolve() }]);
  });
}
