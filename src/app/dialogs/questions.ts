/**
 * Questions and notices of the phone's own kind, for callers that go on with the answer.
 */
import { Localize } from '#/base/localize';
import { Prompt, type PromptButton } from './index';

interface Question {
  title: string;
  message: string;
  /** What the button says that goes on. */
  proceed: string;
  style?: PromptButton['style'];
}

/** The safe answer comes first, and only a button gives one. */
export function confirm({ title, message, proceed, style = 'default' }: Question): Promise<boolean> {
  return new Promise((resolve) => {
    const buttons = [
      { text: Localize.t('global.cancel'), style: 'cancel' as const, onPress: () => resolve(false) },
      { text: proceed, style, onPress: () => resolve(true) },
    ];
    Prompt(title, message, buttons, { cancelable: false });
  });
}

/** Answers once it was read. */
export function tell(title: string, message: string): Promise<void> {
  return new Promise((resolve) => {
    Prompt(title, message, [{ text: 'OK', onPress: () => resolve() }], { cancelable: false });
  });
}
