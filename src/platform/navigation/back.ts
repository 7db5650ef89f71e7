/**
 * Handles the back key. A dialog in front gets it. Otherwise, while the app isn't locked, the app's handlers get it
 * first. If none uses it, the app goes one step back, and ends when there is no such step.
 */
import { askBackHandlers } from '#/platform/back-key';
import { exitApp } from '#/platform/frame/exit';
import { isAskedAboveApp } from '#/platform/frame/notice';
import { stepBack } from './stacks';
import { isLocked, topmost } from './state';

export function pressBackKey(): void {
  if (isAskedAboveApp()) return;
  const top = topmost();
  if (top?.kind === 'dialog') top.onBack();
  else if (!isLocked() && !askBackHandlers() && !stepBack()) exitApp();
}
