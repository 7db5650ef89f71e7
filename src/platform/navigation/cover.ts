/**
 * How a layer gets out of reach when another one comes over it.
 */
import { useEffect, useState } from 'react';
import { isLocked, type Layer, type Root, type Stack, state, topmost } from './state';

/** Milliseconds in which a screen reader has followed the focus to where it is now. */
const pause = 1000;

/** What slides in leaves room beside it for a while, and a page beneath could take the focus back. */
function mayWait(layer: Root | Stack | Layer): boolean {
  const isIn = (layers: readonly unknown[], one: unknown) => layers.includes(one);
  if (isLocked()) return isIn(state.lock, layer);
  return isIn(state.overlays, topmost()) && !document.querySelector('iframe');
}

/** The attributes of a covered layer's element. */
export interface Cover {
  inert: boolean;
  'data-covered'?: '';
}

/**
 * What an alert asks is only said if the reader still finds what had the focus before. So keys and the focus are gone from
 * a covered layer at once, and the layer itself goes a moment later, where that is safe.
 */
export function useCover(layer: Root | Stack | Layer, isCovered: boolean): Cover {
  const [isSettled, setIsSettled] = useState(isCovered);
  useEffect(() => {
    const timer = setTimeout(() => setIsSettled(isCovered), isCovered ? pause : 0);
    return () => clearTimeout(timer);
  }, [isCovered]);
  if (!isCovered) return { inert: false };
  const isLeaving = 'isLeaving' in layer && layer.isLeaving;
  return { inert: isSettled || isLeaving || !mayWait(layer), 'data-covered': '' };
}
