/**
 * The navigation shell: a root with tabs or with one stack, modals above it, overlays above those, and the lock on top.
 *
 * Every command resolves when its change can be seen. A command for an id that isn't shown resolves at once.
 */
import { redraw, subscribe } from './drawing';
import { events } from './events';
import { drawShell, launch } from './launch';
import { mergeOptions } from './options';
import { dismissOverlay, showOverlay } from './overlays';
import { loadMore, registerComponent, registerMore } from './registry';
import { dismissModal, pop, popAbove, popToRoot, push, remove, selectTab, setRoot, showModal } from './stacks';
import { findScreen, findStack, hasDialog, isLocked, isUntouched, openModals, openScreens, state } from './state';
import { endStay, untilLeft } from './stay';
import type { Options, ShellEvents, Subscription } from './types';

export type { BoundScreen } from './events';
export type * from './types';

const shellEvents = {
  ...events,

  /** Also puts the shell into the page, unless there is no page, as in tests. */
  registerAppLaunchedListener(listener: ShellEvents['appLaunched']): Subscription {
    if (typeof document !== 'undefined') launch();
    return events.registerAppLaunchedListener(listener);
  },
};

export const Navigation = {
  /** Puts the empty shell into the page early. Otherwise it only appears when the app begins to listen. */
  prepare: drawShell,

  registerComponent,
  registerMore,
  loadMore,
  events: () => shellEvents,

  /** Changes everything that is shown, at once. */
  setDefaultOptions(options: Options): void {
    state.defaultOptions = options;
    redraw();
  },

  setRoot,
  push,
  pop,
  popAbove,
  popToRoot,
  remove,
  showModal,
  dismissModal,
  showOverlay,
  dismissOverlay,

  /** Adds the props to those of the component, and draws it again. */
  updateProps(componentId: string, props: object): void {
    const screen = findScreen(componentId);
    if (!screen) return;
    screen.props = { ...screen.props, ...props };
    redraw();
  },

  /** Adds the options to those of a component, a stack or the root. */
  mergeOptions(componentId: string, options: Options): void {
    const { root } = state;
    const tab = options.bottomTabs?.currentTabId;
    const selected = root?.stacks.find(({ id }) => id === tab);
    if (root?.id === componentId && selected) selectTab(selected);

    const target = findScreen(componentId) ?? (root?.id === componentId ? root : findStack(componentId));
    if (!target) return;
    target.options = mergeOptions(target.options, options);
    redraw();
  },

  /** Returns `true` while the lock is up. Nothing below it can be reached then. */
  isLocked,
  hasDialog,
  openModals,
  openScreens,
  isUntouched,
  untilLeft,
  endStay,
  /** Calls the listener after every change of the shell. */
  follow: subscribe,
};
