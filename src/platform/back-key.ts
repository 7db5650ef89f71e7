/**
 * The phone's back key. Handlers can use a press before the shell goes one step back.
 */
import { useEffect } from 'react';
import { isOnTop } from '#/platform/navigation/state';

/** Returns `true` if it has used the press. */
type Handler = () => boolean | null | undefined;

const handlers: Handler[] = [];

export const BackHandler = {
  addEventListener(_: 'hardwareBackPress', handler: Handler): { remove(): void } {
    // A new function each time, so that the same handler can be added twice.
    const entry = () => handler();
    handlers.push(entry);
    return {
      remove() {
        const index = handlers.indexOf(entry);
        if (index >= 0) handlers.splice(index, 1);
      },
    };
  },
};

/** For a screen or overlay: calls the handler only while nothing is on top of it. */
export function onBackKey(componentId: string, handler: Handler): { remove(): void } {
  return BackHandler.addEventListener('hardwareBackPress', () => isOnTop(componentId) && handler());
}

/** The same for a function component. The handler always uses the press. */
export function useBackKey(componentId: string, goBack: () => void): void {
  useEffect(() => {
    const backKey = onBackKey(componentId, () => {
      goBack();
      return true;
    });
    return () => backKey.remove();
  });
}

/** Calls the newest handler first, until one has used the press. */
export function askBackHandlers(): boolean {
  return handlers.toReversed().some((handler) => handler() === true);
}
