/**
 * Ends everything that people have begun on a screen when they leave it. A late answer would interrupt them elsewhere.
 */
import { subscribe } from './drawing';
import { findScreen, type Screen, screensAbove } from './state';

interface Stay {
  screen: Screen;
  /** The screens that were above it from the start, such as the alert whose button has begun this. */
  above: Screen[];
  end: AbortController;
}

const stays = new Set<Stay>();

/**
 * Returns a signal that aborts when the screen closes, or when another screen, an overlay or the lock appears above it.
 * Notices and the phone's own dialogs don't count.
 */
export function untilLeft(id: string): AbortSignal {
  const end = new AbortController();
  const screen = findScreen(id);
  const above = screen && screensAbove(screen);
  if (above) stays.add({ screen, above, end });
  else end.abort();
  return end.signal;
}

function endWhere(isOver: (stay: Stay) => boolean): void {
  for (const stay of stays) {
    if (!isOver(stay)) continue;
    stays.delete(stay);
    stay.end.abort();
  }
}

/** Aborts the signals of an overlay that is about to slide or fade out, because people don't wait there any longer. */
export const endStay = (id: string): void => endWhere(({ screen }) => screen.id === id);

subscribe(() =>
  endWhere(({ screen, above }) => screensAbove(screen)?.every((other) => above.includes(other)) !== true),
);
