/**
 * The phone's own dialogs and its haptic pulse, in the colours of the theme.
 */
import { StyleService } from '#/app/theme';
import { dialogs } from '#/platform/dialogs';
import { HapticFeedbackModule } from '#/platform/modules/haptic-feedback';

type InterfaceStyle = 'light' | 'dark';

export interface PromptButton {
  text?: string;
  /** The risky choice of a question is "destructive". */
  style?: 'default' | 'cancel' | 'destructive';
  /** Gets what was typed, when the question has a text field and this isn't its negative button. */
  onPress?: (text?: string) => void;
}

interface PromptOptions {
  /** Any type but "default" asks for a text. */
  type?: 'default' | 'plain-text';
  /** False: only a button closes the dialog. */
  cancelable?: boolean;
  /** Closes the dialog without an answer. */
  until?: AbortSignal;
  defaultValue?: string;
  placeholder?: string;
  userInterfaceStyle?: InterfaceStyle;
  /** For what the lock itself has to say. Any other dialog waits beneath it. */
  layer?: 'lock';
}

interface ActionSheetOptions {
  options: string[];
  cancelButtonIndex?: number;
  destructiveButtonIndex?: number;
  userInterfaceStyle?: InterfaceStyle;
}

type HapticKind = 'impactLight' | 'impactHeavy' | 'notificationSuccess' | 'notificationError';

const isDark = (style?: InterfaceStyle) => (style ? style === 'dark' : StyleService.isDarkMode());

/** An alert with buttons or, with a text type, a question with a text field. */
export function Prompt(
  title: string,
  message = '',
  buttons: PromptButton[] | ((text?: string) => void) = [],
  options: PromptOptions = {},
): void {
  const list = typeof buttons === 'function' ? [{ text: 'Cancel' }, { text: 'OK', onPress: buttons }] : buttons;
  const { type = 'default', userInterfaceStyle, cancelable, until, layer, defaultValue, placeholder } = options;
  const dialog = { title, message, cancelable, until, layer, dark: isDark(userInterfaceStyle) };
  if (type === 'default') dialogs.alert({ ...dialog, buttons: list });
  else dialogs.prompt({ ...dialog, defaultValue, placeholder, buttons: textButtons(list) });
}

/** A question has room for three buttons: neutral, negative and positive. The negative one drops the text. */
function textButtons(list: PromptButton[]): PromptButton[] {
  const buttons = list.slice(0, 3);
  return buttons.map((button, index) =>
    index === buttons.length - 2 ? { ...button, onPress: () => button.onPress?.() } : button,
  );
}

export function Toast(message: string, duration?: number): void {
  dialogs.toast(message, duration);
}

/** For the outcome of what takes a while. Whoever has left the screen meanwhile isn't interrupted. */
export function tellOutcome(stay: AbortSignal, title: string, message: string): void {
  if (stay.aborted) Toast(message);
  else Prompt(title, message);
}

export function ActionSheet(
  options: ActionSheetOptions,
  callback: (index: number) => void,
  userInterfaceStyle?: InterfaceStyle,
): void {
  const { userInterfaceStyle: own, ...sheet } = options;
  dialogs.actionSheet({ ...sheet, dark: isDark(own ?? userInterfaceStyle) }, callback);
}

/** Pulses whatever the haptic-feedback setting says: callers that honour it ask it first. */
export function VibrateHapticFeedback(kind: HapticKind): void {
  HapticFeedbackModule.trigger(kind);
}
