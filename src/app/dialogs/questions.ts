/**
 * Questions as promises, for callers that continue with the answer: `confirm`, `choose` and `tell` open a dialog of the
 * phone, and `ask` opens an overlay of the app.
 */
import { Navigator } from '#/app/navigation/navigator';
import type { ScreenId, ShowArguments } from '#/app/navigation/screens';
import { Localize } from '#/base/localize';
import type { DialogButton } from '#/platform/dialogs';
import { Prompt } from './index';

/**
 * Asks a question in an overlay. `propsFor` returns the props that pass the answer on, and only the first answer counts.
 * Resolves to `undefined` if the overlay can't open or has closed without an answer, whatever has closed it. `until`
 * closes it.
 */
export async function ask<Id extends ScreenId, Answer>(
  id: Id,
  propsFor: (answer: (value: Answer) => void) => ShowArguments<Id>[0],
  until?: AbortSignal,
): Promise<Answer | undefined> {
  if (until?.aborted) return undefined;
  const close = () => void Navigator.dismissOverlay(id);
  /** Ends the listener, or prevents it if the overlay has closed while it was opening. */
  const end = new AbortController();
  const answer = new Promise<Answer | undefined>((resolve) => {
    const onGone = () => resolve(undefined);
    // The compiler can't see that the id decides the type of the props.
    const shown = [{ ...propsFor(resolve), onGone }] as unknown as ShowArguments<Id>;
    void Navigator.showOverlay(id, ...shown).then((isShown) => {
      if (!isShown) onGone();
      // The overlay may have taken a while to load.
      else if (until?.aborted) close();
      else until?.addEventListener('abort', close, { signal: end.signal });
    });
  });
  return answer.finally(() => end.abort());
}

interface Dialog {
  title: string;
  message: string;
  /** Closes the question. */
  until?: AbortSignal;
}

export interface Question extends Dialog {
  /** The label of the button that continues. */
  proceed: string;
  style?: DialogButton['style'];
}

/** Aborted when the app locks or changes its network. */
let stay = new AbortController();

/**
 * Closes the questions of `confirm` and `choose`. Call it when the app locks or changes its network, because an agreement
 * from before doesn't count afterwards.
 */
export function withdrawQuestions(): void {
  stay.abort();
  stay = new AbortController();
}

/**
 * Shows a button for each choice. "Cancel" comes first, and the back key presses it. It resolves to `undefined`, like a
 * question that closes without an answer.
 */
export function choose<Answer>(
  { title, message, until }: Dialog,
  choices: { text: string; style?: DialogButton['style']; answer: Answer }[],
): Promise<Answer | undefined> {
  const end = AbortSignal.any(until ? [until, stay.signal] : [stay.signal]);
  return new Promise((resolve) => {
    const noAnswer = () => resolve(undefined);
    if (end.aborted) return noAnswer();
    end.addEventListener('abort', noAnswer, { once: true });
    const cancel = { text: Localize.t('global.cancel'), style: 'cancel' as const, onPress: noAnswer };
    const buttons = choices.map(({ answer, ...button }) => ({ ...button, onPress: () => resolve(answer) }));
    Prompt(title, message, [cancel, ...buttons], { until: end });
  });
}

/** Resolves to `true` if people want to go on. */
export async function confirm({ proceed, style = 'default', ...question }: Question): Promise<boolean> {
  return (await choose(question, [{ text: proceed, style, answer: true }])) === true;
}

/** Resolves when people have closed the notice. */
export function tell(title: string, message: string): Promise<void> {
  return new Promise((resolve) => {
    Prompt(title, message, [{ text: 'OK', onPress: () => resolve() }]);
  });
}
