/**
 * What people begin on a screen lasts as long as they stay there. An answer that comes later would find them busy with
 * something else.
 */
import { subscribe } from './drawing';
import { findScreen, type Screen, screensAbove } from './state';

interface Stay {
  screen: Screen;
  /** Whatever lay above the screen from the first, such as the alert whose button began it. */
  above: Screen[];
  end: AbortController;
}

const stays = new Set<Stay>();

/**
 * Ends when the screen goes, or when something comes up above it: another screen, an overlay, the lock. Notices and what
 * the phone itself asks or tells belong to the screen.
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

/** For an overlay that takes a while to slide or fade out: nobody waits there any longer. */
export const endStay = (id: string): void => endWhere(({ screen }) => screen.id === id);

subscribe(() =>
  endWhere(({ screen, above }) => screensAbove(screen)?.every((other) => above.includes(other)) !== true),
);
