/**
 * The phone's own dialogs. Each call returns at once, and the answer comes through a button or a callback.
 */
import { showActionSheet } from './action-sheet';
import { showAlert, showPrompt } from './alert';
import { showSheet } from './sheet';
import { showProgress, showToast } from './toast';

export type * from './types';

export const dialogs = {
  alert: showAlert,
  prompt: showPrompt,
  actionSheet: showActionSheet,
  toast: showToast,
  progress: showProgress,
  /** Shows a sheet with any content. Returns a function that closes it. */
  sheet: showSheet,
};
