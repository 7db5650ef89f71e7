/**
 * Everything that the shell shows: the root, the modals above it, then overlays and dialogs in the order in which they
 * appeared, and the lock on top. The objects are changed in place, so call `redraw` after each change.
 */
import type { ReactNode } from 'react';
import type { Form, Options } from './types';

export interface Screen {
  kind: 'screen';
  /** A unique number. Two screens may have the same id, and a new screen may use the id of one that has just gone. */
  key: number;
  id: string;
  name: string;
  /** A new object after each change. */
  props: object;
  options: Options;
  /** The mounted component, if it is a class. */
  instance?: unknown;
  /** `true` while the screen slides out. It is still drawn, but counts as closed. */
  isLeaving?: boolean;
}

export interface Stack {
  key: number;
  id: string;
  /** The last one is the top screen. */
  screens: Screen[];
  options: Options;
  isLeaving?: boolean;
}

export interface Root {
  key: number;
  id: string;
  /** One stack, or one for each tab. */
  stacks: Stack[];
  selected: Stack;
  /** The stacks that are drawn. The stack of a tab is drawn from the moment when it is first selected. */
  attached: Set<Stack>;
  hasTabs: boolean;
  options: Options;
}

/** A question or message of the phone itself. */
export interface Dialog {
  kind: 'dialog';
  key: number;
  draw: () => ReactNode;
  /** Called for the back key, which no other handler gets while the dialog is in front. */
  onBack: () => void;
  /** `true` if people need time to see it before they answer. */
  isQuestion?: boolean;
  isLeaving?: boolean;
}

export type Layer = Screen | Dialog;

export const state = {
  root: undefined as Root | undefined,
  modals: [] as Stack[],
  overlays: [] as Layer[],
  lock: [] as Layer[],
  defaultOptions: {} as Options,
  /** Screens that have been covered, but can be seen until the screen above them has arrived. */
  uncovered: [] as Screen[],
  toast: undefined as { key: number; message: string } | undefined,
  /** A text that only screen readers get. */
  announcement: undefined as { key: number; message: string } | undefined,
};

let lastKey = 0;
export const newKey = () => {
  lastKey += 1;
  return lastKey;
};

const isPresent = (item: object) => !('isLeaving' in item && item.isLeaving);

export const isLocked = () => state.lock.some(isPresent);
export const topScreen = (stack: Stack) => stack.screens.findLast(isPresent);
export const topModal = () => state.modals.findLast(isPresent);
/** Returns the ids of the open modals. The last one is the topmost. */
export const openModals = (): string[] => state.modals.filter(isPresent).map(({ id }) => id);
/** Returns the ids of the screens in the selected tab. The last one is the topmost. */
export const openScreens = (): string[] => state.root?.selected.screens.filter(isPresent).map(({ id }) => id) ?? [];
/** Returns `true` while the phone itself shows a question or message. */
export const hasDialog = () => state.overlays.some((layer) => layer.kind === 'dialog' && isPresent(layer));

/** Returns `true` for a modal that doesn't hide the screen below it. */
const isSheet = ({ screens: [first] }: Stack) =>
  (first?.options.modalPresentationStyle ?? 'fullScreen') !== 'fullScreen';

/** Returns `true` for a screen without a tab bar. It covers the bar. */
export const hidesTabBar = (screen: Screen) => screen.options.bottomTabs?.visible === false;

/** Returns the root's stack and the modals, as far as they can be seen. The topmost comes first. */
function stacksInView(): Stack[] {
  const seen: Stack[] = [];
  for (const modal of state.modals.filter(isPresent).reverse()) {
    seen.push(modal);
    if (!isSheet(modal)) return seen;
  }
  if (state.root) seen.push(state.root.selected);
  return seen;
}

export const screensInView = () => stacksInView().flatMap((stack) => topScreen(stack) ?? []);

/** Returns all screens that can be seen, including those that are closing or not quite covered yet. */
export function visibleScreens(): Set<Screen> {
  const { root, modals, uncovered } = state;
  const leavingModals = modals.filter((modal) => modal.isLeaving).flatMap((modal) => topScreen(modal) ?? []);
  const leaving = [...modals, ...(root?.stacks ?? [])].flatMap(({ screens }) => screens.filter((one) => one.isLeaving));
  return new Set([...screensInView(), ...uncovered, ...leavingModals, ...leaving]);
}

/** Returns `true` if people can use the things below this layer, wherever the layer is empty. */
const letsThrough = (layer: Root | Stack | Layer) =>
  'kind' in layer && layer.kind === 'screen' && layer.options.overlay?.interceptTouchOutside === false;

/** Returns the layers that get touches and keys: the topmost one, and more if it lets touches through. */
export function reachableLayers(): Set<Root | Stack | Layer> {
  const { root, modals, overlays, lock } = state;
  const layers = (isLocked() ? lock : [...(root ? [root] : []), ...modals, ...overlays]).filter(isPresent);
  const lowest = layers.findLastIndex((layer) => !letsThrough(layer));
  return new Set(layers.slice(Math.max(lowest, 0)));
}

/** Returns the screen or dialog that is above all others. */
export function topmost(): Layer | undefined {
  const [stack] = stacksInView();
  return state.lock.findLast(isPresent) ?? state.overlays.findLast(isPresent) ?? (stack && topScreen(stack));
}

/** Returns all stacks, from the topmost down. Those of the other tabs come last. */
function allStacks(): Stack[] {
  const { root, modals } = state;
  return [...modals.filter(isPresent).reverse(), ...(root ? [root.selected, ...root.stacks] : [])];
}

const allScreens = (): Screen[] => [
  ...[...state.overlays, ...state.lock].reverse().filter((layer) => layer.kind === 'screen'),
  ...allStacks().flatMap((stack) => stack.screens.filter(isPresent).reverse()),
];

export const findScreen = (id: string): Screen | undefined => allScreens().find((screen) => screen.id === id);

/** Returns the screens above this one, without dialogs and notices. Returns `undefined` if this screen has gone. */
export function screensAbove(screen: Screen): Screen[] | undefined {
  const all = allScreens().filter((other) => other === screen || !other.options.overlay?.isNotice);
  return all.includes(screen) ? all.slice(0, all.indexOf(screen)) : undefined;
}

/** Finds a stack by its own id, or by the id of a screen in it. */
export const findStack = (id: string): Stack | undefined =>
  allStacks().find((stack) => stack.id === id || stack.screens.some((screen) => screen.id === id && isPresent(screen)));

/** Returns how many times people can go back. The last time closes the app. */
export function openLevels(): number {
  const { root, modals, overlays } = state;
  const open = [...(root?.selected.screens.slice(1) ?? []), ...modals, ...overlays];
  return 1 + open.filter(isPresent).length;
}

const isForm = (instance: unknown): instance is Form =>
  typeof instance === 'object' && instance !== null && 'isUntouched' in instance;

/** Returns `true` if people lose nothing when the screen closes. A screen that doesn't tell may contain something. */
export function isUntouched(id: string): boolean {
  const { instance } = findScreen(id) ?? {};
  return isForm(instance) && instance.isUntouched;
}

/** Returns `true` if nothing is above the screen with this id. */
export function isOnTop(id: string): boolean {
  const top = topmost();
  return top?.kind === 'screen' && top.id === id;
}

/** Returns `true` if people are on this screen. Only notices may be above it, because they appear by themselves. */
export function isInFront(id: string): boolean {
  const screen = findScreen(id);
  return screen !== undefined && screensAbove(screen)?.length === 0 && !hasDialog();
}
