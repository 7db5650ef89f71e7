/**
 * The phone's own dialogs and vibrations. Dialogs have the colours of the theme.
 */
import { StyleService } from '#/app/theme';
import { dialogs } from '#/platform/dialogs';
import { HapticFeedbackModule } from '#/platform/modules/haptic-feedback';

type InterfaceStyle = 'light' | 'dark';

export interface PromptButton {
  text?: string;
  /** Use "destructive" for a risky answer. */
  style?: 'default' | 'cancel' | 'destructive';
  /** `text` is what the user has typed, if the dialog has a text field and this isn't its negative button. */
  onPress?: (text?: string) => void;
}

interface PromptOptions {
  /** All types except "default" have a text field. */
  type?: 'default' | 'plain-text';
  /** With `false`, only a button closes the dialog. */
  cancelable?: boolean;
  /** Closes the dialog without an answer. */
  until?: AbortSignal;
  defaultValue?: string;
  placeholder?: string;
  userInterfaceStyle?: InterfaceStyle;
  /** For messages of the lock itself. All other dialogs stay below the lock. */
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

/** Shows an alert, or a dialog with a text field if `type` is a text type. */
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

/**
 * A dialog with a text field has up to three buttons: neutral, negative and positive. The negative button doesn't get
 * the text.
 */
function textButtons(list: PromptButton[]): PromptButton[] {
  const buttons = list.slice(0, 3);
  return buttons.map((button, index) =>
    index === buttons.length - 2 ? { ...button, onPress: () => button.onPress?.() } : button,
  );
}

export function Toast(message: string, duration?: number): void {
  dialogs.toast(message, duration);
}

/**
 * Shows the result of something that takes a while: as a dialog, or only as a toast if people have left the screen
 * meanwhile.
 */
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

/** Vibrates even if people have turned haptic feedback off, so callers must check that setting first. */
export function VibrateHapticFeedback(kind: HapticKind): void {
  HapticFeedbackModule.trigger(kind);
}
