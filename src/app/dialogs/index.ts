/**
 * The phone's own dialogs and vibrations. Dialogs have the colours of the theme.
 */
import { StyleService } from '#/app/theme';
import { type ActionSheetContent, type DialogButton, dialogs, type PromptContent } from '#/platform/dialogs';
import { HapticFeedbackModule, type HapticKind } from '#/platform/modules/haptic-feedback';

type InterfaceStyle = 'light' | 'dark';

interface PromptOptions extends Pick<PromptContent, 'cancelable' | 'until' | 'layer' | 'defaultValue' | 'placeholder'> {
  /** All types except "default" have a text field. */
  type?: 'default' | 'plain-text';
  userInterfaceStyle?: InterfaceStyle;
}

interface ActionSheetOptions extends Omit<ActionSheetContent, 'dark'> {
  userInterfaceStyle?: InterfaceStyle;
}

const isDark = (style?: InterfaceStyle) => (style ? style === 'dark' : StyleService.isDarkMode());

/** Shows an alert, or a dialog with a text field if `type` is a text type. */
export function Prompt(
  title: string,
  message = '',
  buttons: DialogButton[] | ((text?: string) => void) = [],
  options: PromptOptions = {},
): void {
  const list = typeof buttons === 'function' ? [{ text: 'Cancel' }, { text: 'OK', onPress: buttons }] : buttons;
  const { type = 'default', userInterfaceStyle, ...own } = options;
  const dialog = { ...own, title, message, dark: isDark(userInterfaceStyle) };
  if (type === 'default') dialogs.alert({ ...dialog, buttons: list });
  else dialogs.prompt({ ...dialog, buttons: textButtons(list) });
}

/**
 * A dialog with a text field has up to three buttons: neutral, negative and positive. The negative button doesn't get
 * the text.
 */
function textButtons(list: DialogButton[]): DialogButton[] {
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
