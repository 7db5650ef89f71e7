/**
 * `Alert` with the same interface as on phones. It shows a dialog of the shell.
 */
import type { AlertButton, AlertOptions } from 'react-native';
import { dialogs } from '#/platform/dialogs';

export const Alert = {
  alert(title: string, message?: string, buttons?: AlertButton[], options?: AlertOptions): void {
    const answers = buttons?.map(({ text, style, onPress }) => ({ text, style, onPress: () => onPress?.() }));
    dialogs.alert({ title, message, buttons: answers, cancelable: options?.cancelable ?? false });
  },
};
