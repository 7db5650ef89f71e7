/**
 * The navigation shell: a root of tabs or of one stack, modals above it, overlays above those, and the lock on top.
 *
 * Every command settles when its change is to be seen. One that names an id which isn't shown settles at once.
 */
import { redraw, subscribe } from './drawing';
import { events } from './events';
import { drawShell, launch } from './launch';
import { mergeOptions } from './options';
import { dismissOverlay, showOverlay } from './overlays';
import { loadMore, registerComponent, registerMore } from './registry';
import { dismissModal, pop, popToRoot, push, remove, selectTab, setRoot, showModal } from './stacks';
import { findScreen, findStack, hasDialog, isLocked, isUntouched, openModals, state } from './state';
import { endStay, untilLeft } from './stay';
import type { Options, ShellEvents, Subscription } from './types';

export type { BoundScreen } from './events';
export { PartMissing } from './registry';
export type * from './types';

const shellEvents = {
  ...events,

  /** The shell comes into the page as soon as an app listens. In tests without a page it never does. */
  registerAppLaunchedListener(listener: ShellEvents['appLaunched']): Subscription {
    if (typeof document !== 'undefined') launch();
    return events.registerAppLaunchedListener(listener);
  },
};

export const Navigation = {
  /** Puts the empty shell into the page. Otherwise that is done when an app begins to listen. */
  prepare: drawShell,

  registerComponent,
  registerMore,
  loadMore,
  events: () => shellEvents,

  /** Holds for everything shown, at once. */
  setDefaultOptions(options: Options): void {
    state.defaultOptions = options;
    redraw();
  },

  setRoot,
  push,
  pop,
  popToRoot,
  remove,
  showModal,
  dismissModal,
  showOverlay,
  dismissOverlay,

  /** Draws the component again, with these props among the others. */
  updateProps(componentId: string, props: object): void {
    const screen = findScreen(componentId);
    if (!screen) return;
    screen.props = { ...screen.props, ...props };
    redraw();
  },

  /** For a component, a stack or the root. */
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

  /** While the lock is up, nothing below it can be reached. */
  isLocked,
  hasDialog,
  openModals,
  isUntouched,
  untilLeft,
  endStay,
  /** Calls the listener after every change of what is shown. */
  follow: subscribe,
};
