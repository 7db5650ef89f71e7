/**
 * What callers say about a dialog.
 */
import type { ReactNode } from 'react';

interface Look {
  /** Without it, as the app's theme. */
  dark?: boolean;
  /** For what the lock itself has to say. Any other dialog waits below the lock. */
  layer?: 'lock';
}

export interface DialogButton {
  text?: string;
  style?: 'default' | 'cancel' | 'destructive';
  /** Gets what was typed, if the dialog asks for a text. */
  onPress?: (text?: string) => void;
}

export interface AlertContent extends Look {
  title?: string;
  message?: string;
  /** Stands in a box below the message: whoever wrote it doesn't speak for the app. */
  quoted?: string;
  /** Without any: "OK". */
  buttons?: DialogButton[];
  /** True: the back key and a tap beside it close it too. False: only a button does. A question for a text: true. */
  cancelable?: boolean;
  /** Closes it without an answer. */
  until?: AbortSignal;
}

export interface PromptContent extends AlertContent {
  defaultValue?: string;
  placeholder?: string;
  secure?: boolean;
}

export interface ActionSheetContent extends Look {
  options: string[];
  /** Also the answer of the back key and of a tap beside the sheet. */
  cancelButtonIndex?: number;
  destructiveButtonIndex?: number;
}

export interface SheetContent extends Look {
  /** For screen readers. */
  label: string;
  draw: () => ReactNode;
  /** The back key or a tap beside the sheet. The caller closes it. */
  onCancel: () => void;
}
