/**
 * The layers above the root and the modals: overlays of the app, dialogs of the phone, and the lock. They appear and
 * disappear at once, even while other changes are under way.
 */
import { redraw } from './drawing';
import { emit, tellDidAppear, tellDidDisappear, tellWillAppear } from './events';
import { newScreen, whenArrived } from './registry';
import { type Dialog, findScreen, type Layer, newKey, state } from './state';
import { moveOut } from './transitions';
import type { ComponentLayout } from './types';

/** A prop that any overlay can get, and that the shell uses itself. */
interface OverlayProps {
  /** Called when the overlay has gone. An event wouldn't tell it from the next overlay with the same id. */
  onGone?: () => void;
}

const isShown = (layer: Layer) => state.overlays.includes(layer) || state.lock.includes(layer);

function add(layer: Layer, name?: 'lock'): Promise<void> {
  if (name === 'lock') state.lock = [...state.lock, layer];
  else state.overlays = [...state.overlays, layer];
  return redraw();
}

function remove(layer: Layer): Promise<void> {
  state.overlays = state.overlays.filter((other) => other !== layer);
  state.lock = state.lock.filter((other) => other !== layer);
  return redraw();
}

export function showOverlay({ component }: { component: ComponentLayout }): Promise<void> {
  return whenArrived([component], () => show(component));
}

async function show(component: ComponentLayout): Promise<void> {
  const overlay = newScreen(component);
  emit('command', 'showOverlay', { componentId: overlay.id });
  await add(overlay, overlay.options.overlay?.layer);
  // The overlay may have been dismissed in the meantime.
  if (!isShown(overlay)) return;
  tellWillAppear(overlay);
  tellDidAppear(overlay);
}

export async function dismissOverlay(componentId: string): Promise<void> {
  emit('command', 'dismissOverlay', { componentId });
  const overlay = findScreen(componentId);
  if (!overlay || !isShown(overlay)) return;
  await remove(overlay);
  tellDidDisappear(overlay);
  (overlay.props as OverlayProps).onGone?.();
}

/**
 * Shows a dialog and returns the function that closes it. The dialog then counts as closed at once, although it still
 * fades out. The function returns `false` if the dialog was closed before, so that only one answer counts.
 */
export function showDialog(content: Pick<Dialog, 'draw' | 'onBack' | 'isQuestion'>, layer?: 'lock'): () => boolean {
  const dialog: Dialog = { kind: 'dialog', key: newKey(), ...content };
  add(dialog, layer);
  return () => {
    if (dialog.isLeaving) return false;
    dialog.isLeaving = true;
    void fadeOut(dialog);
    return true;
  };
}

async function fadeOut(dialog: Dialog): Promise<void> {
  await redraw();
  await moveOut(dialog, 'fading');
  await remove(dialog);
}
