/**
 * The movements with which screens, modals and dialogs appear and disappear.
 */
import { wantsLessMotion } from '#/platform/less-motion';
import { elementOf } from './elements';
import type { Layer, Stack } from './state';

const easing = 'cubic-bezier(0.2, 0.8, 0.2, 1)';

/**
 * The style of an element before it appears and after it has left, its style in between, and the milliseconds that the
 * movement takes.
 */
const transitions = {
  sideways: { away: { transform: 'translateX(100%)' }, here: { transform: 'none' }, duration: 250 },
  upward: { away: { transform: 'translateY(100%)' }, here: { transform: 'none' }, duration: 250 },
  fading: { away: { opacity: 0 }, here: { opacity: 1 }, duration: 120 },
} as const;

export type Transition = keyof typeof transitions;

async function move(shown: Layer | Stack, name: Transition, direction: 'normal' | 'reverse'): Promise<void> {
  const element = elementOf(shown);
  if (!element || wantsLessMotion()) return;
  const { away, here, duration } = transitions[name];
  // An element that has left must not reappear before it is taken out of the page.
  const fill = direction === 'reverse' ? 'forwards' : 'none';
  const animation = element.animate([away, here], { duration, easing, fill, direction });
  // In a background tab nothing moves, but the app must go on.
  const limit = new Promise((resolve) => setTimeout(resolve, 2 * duration));
  await Promise.race([animation.finished, limit]);
}

export const moveIn = (shown: Layer | Stack, name: Transition) => move(shown, name, 'normal');
export const moveOut = (shown: Layer | Stack, name: Transition) => move(shown, name, 'reverse');
