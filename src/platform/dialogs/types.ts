/**
 * The options for dialogs.
 */
import type { ReactNode } from 'react';

interface Look {
  /** By default, the dialog follows the app's theme. */
  dark?: boolean;
}

export interface DialogButton {
  text?: string;
  style?: 'default' | 'cancel' | 'destructive';
  /** `text` is what the user has typed, if the dialog has a text field. */
  onPress?: (text?: string) => void;
}

export interface AlertContent extends Look {
  title?: string;
  message?: string;
  /** Shown in a box below the message, because it was written by somebody else. */
  quoted?: string;
  /** By default there is one button, "OK". */
  buttons?: DialogButton[];
  /**
   * With `true`, the back key and a tap beside the dialog also close it; with `false`, only a button does. The default
   * is `true` for dialogs with a text field.
   */
  cancelable?: boolean;
  /** Closes the dialog without an answer. */
  until?: AbortSignal;
  /** For messages of the lock itself. All other dialogs stay below the lock. */
  layer?: 'lock';
}

export interface PromptContent extends AlertContent {
  defaultValue?: string;
  placeholder?: string;
  secure?: boolean;
}

export interface ActionSheetContent extends Look {
  options: string[];
  /** The answer for the back key and for a tap beside the sheet. */
  cancelButtonIndex?: number;
  destructiveButtonIndex?: number;
}

export interface SheetContent extends Look {
  /** Read by screen readers. */
  label: string;
  draw: () => ReactNode;
  /** `true` if it may appear while people press something else. They need time to see it. */
  isQuestion?: boolean;
  /** Called for the back key and for a tap beside the sheet. The caller closes the sheet. */
  onCancel: () => void;
}
