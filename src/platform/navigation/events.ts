/**
 * The events of the shell. Listeners hear about all screens, and each screen can also hear about itself.
 */
import type { Screen } from './state';
import type { ShellEvents, Subscription } from './types';

type EventName = keyof ShellEvents;

const entries = new Set<{ name: EventName; listener: ShellEvents[EventName] }>();

/** A screen with functions that are called when it appears and disappears. */
export interface BoundScreen {
  componentDidAppear?(): void;
  componentDidDisappear?(): void;
}

const bound = new WeakSet<object>();

/** Calls a listener. If it throws, the other listeners still get the event, and the shell goes on. */
function call(listener: () => void): void {
  try {
    listener();
  } catch (error) {
    queueMicrotask(() => {
      throw error;
    });
  }
}

export function emit<Name extends EventName>(name: Name, ...parameters: Parameters<ShellEvents[Name]>): void {
  for (const entry of [...entries]) {
    if (entry.name !== name) continue;
    // The compiler can't see that the name decides the type of the listener.
    const listener = entry.listener as (...all: Parameters<ShellEvents[Name]>) => void;
    call(() => listener(...parameters));
  }
}

const appearance = ({ id, name, props }: Screen) => ({ componentId: id, componentName: name, passProps: props });

const boundInstance = ({ instance }: Screen): BoundScreen | undefined =>
  typeof instance === 'object' && instance !== null && bound.has(instance) ? instance : undefined;

export const tellWillAppear = (screen: Screen) => emit('componentWillAppear', appearance(screen));

/** The screens that have appeared. A screen that closes before it has appeared doesn't send `componentDidDisappear`. */
const appeared = new WeakSet<Screen>();

export function tellDidAppear(screen: Screen): void {
  appeared.add(screen);
  emit('componentDidAppear', appearance(screen));
  call(() => boundInstance(screen)?.componentDidAppear?.());
}

export function tellDidDisappear(screen: Screen): void {
  if (!appeared.delete(screen)) return;
  emit('componentDidDisappear', { componentId: screen.id, componentName: screen.name });
  call(() => boundInstance(screen)?.componentDidDisappear?.());
}

function on<Name extends EventName>(name: Name) {
  return (listener: ShellEvents[Name]): Subscription => {
    const entry = { name, listener };
    entries.add(entry);
    return { remove: () => void entries.delete(entry) };
  };
}

export const events = {
  registerAppLaunchedListener: on('appLaunched'),
  registerComponentWillAppearListener: on('componentWillAppear'),
  registerComponentDidAppearListener: on('componentDidAppear'),
  registerComponentDidDisappearListener: on('componentDidDisappear'),
  registerModalDismissedListener: on('modalDismissed'),
  registerCommandListener: on('command'),
  registerBottomTabPressedListener: on('bottomTabPressed'),
  registerBottomTabLongPressedListener: on('bottomTabLongPressed'),

  /** Calls `componentDidAppear` and `componentDidDisappear` of this component, until it is unmounted. */
  bindComponent(screen: BoundScreen): Subscription {
    bound.add(screen);
    return { remove: () => void bound.delete(screen) };
  },
};
