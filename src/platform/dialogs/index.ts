/**
 * The phone's own dialogs. Each call returns at once; the answer comes through a button or the callback.
 */
import { showActionSheet } from './action-sheet';
import { showAlert, showPrompt } from './alert';
import { showSheet } from './sheet';
import { showToast } from './toast';

export type * from './types';

export const dialogs = {
  alert: showAlert,
  prompt: showPrompt,
  actionSheet: showActionSheet,
  toast: showToast,
  /** A sheet with content of the host's own. Returns what closes it. */
  sheet: showSheet,
};
