/**
 * What the shell shows: the root, above it the modals, then overlays and dialogs in the order of their showing, and the
 * lock on top of all. The objects change in place; whoever changes one calls `redraw` afterwards.
 */
import type { ReactNode } from 'react';
import type { Form, Options } from './types';

export interface Screen {
  kind: 'screen';
  /** Ids may occur twice, and return at once after their end; a key never does. */
  key: number;
  id: string;
  name: string;
  /** Replaced as a whole when one changes. */
  props: object;
  options: Options;
  /** The mounted component, when its class is one. */
  instance?: unknown;
  /** Slides out: still drawn, but no longer there for anybody else. */
  isLeaving?: boolean;
}

export interface Stack {
  key: number;
  id: string;
  /** The top screen last. */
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
  /** Stacks that are drawn: a tab's stack from its first selection on. */
  attached: Set<Stack>;
  hasTabs: boolean;
  options: Options;
}

/** What the phone itself asks or tells. */
export interface Dialog {
  kind: 'dialog';
  key: number;
  draw: () => ReactNode;
  /** The back key, which belongs to the dialog alone. */
  onBack: () => void;
  isLeaving?: boolean;
}

export type Layer = Screen | Dialog;

export const state = {
  root: undefined as Root | undefined,
  modals: [] as Stack[],
  overlays: [] as Layer[],
  lock: [] as Layer[],
  defaultOptions: {} as Options,
  /** Covered already, but to be seen until what covers them has arrived. */
  uncovered: [] as Screen[],
  toast: undefined as { key: number; message: string } | undefined,
  /** For screen readers alone. */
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
/** The top one last. */
export const openModals = (): string[] => state.modals.filter(isPresent).map(({ id }) => id);
/** The phone itself asks or tells something. */
export const hasDialog = () => state.overlays.some((layer) => layer.kind === 'dialog' && isPresent(layer));

/** A modal that leaves visible what lies below it. */
const isSheet = ({ screens: [first] }: Stack) =>
  (first?.options.modalPresentationStyle ?? 'fullScreen') !== 'fullScreen';

/** A screen that wants no tab bar lies over it. */
export const hidesTabBar = (screen: Screen) => screen.options.bottomTabs?.visible === false;

/** The root and the modals that can be seen, the top one first. */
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

/** Also those that are on their way out, or not quite covered yet. */
export function visibleScreens(): Set<Screen> {
  const { root, modals, uncovered } = state;
  const leavingModals = modals.filter((modal) => modal.isLeaving).flatMap((modal) => topScreen(modal) ?? []);
  const leaving = [...modals, ...(root?.stacks ?? [])].flatMap(({ screens }) => screens.filter((one) => one.isLeaving));
  return new Set([...screensInView(), ...uncovered, ...leavingModals, ...leaving]);
}

/** Whether what lies below can be used around it. */
const letsThrough = (layer: Root | Stack | Layer) =>
  'kind' in layer && layer.kind === 'screen' && layer.options.overlay?.interceptTouchOutside === false;

/** The layers that take touches and keys: the topmost, or more where it lets them through. */
export function reachableLayers(): Set<Root | Stack | Layer> {
  const { root, modals, overlays, lock } = state;
  const layers = (isLocked() ? lock : [...(root ? [root] : []), ...modals, ...overlays]).filter(isPresent);
  const lowest = layers.findLastIndex((layer) => !letsThrough(layer));
  return new Set(layers.slice(Math.max(lowest, 0)));
}

/** The screen or dialog above all others. */
export function topmost(): Layer | undefined {
  const [stack] = stacksInView();
  return state.lock.findLast(isPresent) ?? state.overlays.findLast(isPresent) ?? (stack && topScreen(stack));
}

/** From the visible one downward; then those of the other tabs. */
function allStacks(): Stack[] {
  const { root, modals } = state;
  return [...modals.filter(isPresent).reverse(), ...(root ? [root.selected, ...root.stacks] : [])];
}

const allScreens = (): Screen[] => [
  ...[...state.overlays, ...state.lock].reverse().filter((layer) => layer.kind === 'screen'),
  ...allStacks().flatMap((stack) => stack.screens.filter(isPresent).reverse()),
];

export const findScreen = (id: string): Screen | undefined => allScreens().find((screen) => screen.id === id);

/** Dialogs and notices are none. Nothing when the screen itself has gone. */
export function screensAbove(screen: Screen): Screen[] | undefined {
  const all = allScreens().filter((other) => other === screen || !other.options.overlay?.isNotice);
  return all.includes(screen) ? all.slice(0, all.indexOf(screen)) : undefined;
}

/** By its own id or that of a screen in it. */
export const findStack = (id: string): Stack | undefined =>
  allStacks().find((stack) => stack.id === id || stack.screens.some((screen) => screen.id === id && isPresent(screen)));

/** How often one can go back, leaving the app included. */
export function openLevels(): number {
  const { root, modals, overlays } = state;
  const open = [...(root?.selected.screens.slice(1) ?? []), ...modals, ...overlays];
  return 1 + open.filter(isPresent).length;
}

const isForm = (instance: unknown): instance is Form =>
  typeof instance === 'object' && instance !== null && 'isUntouched' in instance;

/** Nothing would be lost with it. Whoever says nothing may hold something. */
export function isUntouched(id: string): boolean {
  const { instance } = findScreen(id) ?? {};
  return isForm(instance) && instance.isUntouched;
}

/** Whether nothing lies above the component with this id. */
export function isOnTop(id: string): boolean {
  const top = topmost();
  return top?.kind === 'screen' && top.id === id;
}

/** Whether people are there: nothing lies above it but notices that have come up by themselves. */
export function isInFront(id: string): boolean {
  const screen = findScreen(id);
  return screen !== undefined && screensAbove(screen)?.length === 0 && !hasDialog();
}
