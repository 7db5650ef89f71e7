/**
 * The back key at work: the lock keeps it, a dialog answers it, then whoever asked for it; else one step back.
 */
import { askBackHandlers } from '#/platform/back-key';
import { exitApp } from '#/platform/frame/exit';
import { stepBack } from './stacks';
import { isLocked, topmost } from './state';

export function pressBackKey(): void {
  const top = topmost();
  if (top?.kind === 'dialog') top.onBack();
  else if (!isLocked() && !askBackHandlers() && !stepBack()) exitApp();
}
