/**
 * The phone's back key, for whoever wants it before the shell goes one step back by itself.
 */
import { isOnTop } from '#/platform/navigation/state';

/** Answers true when the press is dealt with. */
type Handler = () => boolean | null | undefined;

const handlers: Handler[] = [];

export const BackHandler = {
  addEventListener(_: 'hardwareBackPress', handler: Handler): { remove(): void } {
    // A function of its own, so that the same handler may be added twice.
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

/** For a screen or overlay: its handler is only asked while nothing lies above it. */
export function onBackKey(componentId: string, handler: Handler): { remove(): void } {
  return BackHandler.addEventListener('hardwareBackPress', () => isOnTop(componentId) && handler());
}

/** Asks the newest first, until one takes the press. */
export function askBackHandlers(): boolean {
  return handlers.toReversed().some((handler) => handler() === true);
}
