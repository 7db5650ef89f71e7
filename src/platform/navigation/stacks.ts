/**
 * Changes the root, its stacks and the modals. The changes run one after another, each with its own movement.
 */
import { begin } from '#/platform/interactions';
import { redraw } from './drawing';
import { emit, tellDidAppear, tellDidDisappear, tellWillAppear } from './events';
import { newScreen, newStack, whenArrived } from './registry';
import {
  findStack,
  newKey,
  type Root,
  type Screen,
  type Stack,
  screensInView,
  state,
  topModal,
  topScreen,
} from './state';
import { moveIn, moveOut, type Transition } from './transitions';
import type { ComponentLayout, Options, RootLayout, StackLayout } from './types';

let last: Promise<unknown> = Promise.resolve();

/** Runs a change after all earlier ones. Counts as one interaction from the command until its end. */
function inTurn(change: () => Promise<void>): Promise<void> {
  const end = begin();
  const turn = last.then(change).finally(end);
  // The caller gets the error. The next command runs anyway.
  last = turn.catch(() => undefined);
  return turn;
}

/**
 * Returns the screens that have come into view and those that have left it. `before` are the screens that were in view
 * before the change.
 */
function compare(before: Screen[]) {
  const now = screensInView();
  return {
    appeared: now.filter((screen) => !before.includes(screen)),
    disappeared: before.filter((screen) => !now.includes(screen)),
  };
}

export function setRoot({ root }: { root: RootLayout }): Promise<void> {
  const stacks = 'bottomTabs' in root ? root.bottomTabs.children : [root];
  return whenArrived(stacks.flatMap(componentsOf), () => showRoot(root));
}

const componentsOf = ({ stack }: { stack: StackLayout }) => stack.children.map(({ component }) => component);

function showRoot(layout: RootLayout): Promise<void> {
  const root = newRoot(layout);
  emit('command', 'setRoot', { layout: { root: { id: root.id } } });
  return inTurn(async () => {
    const [before, modals] = [screensInView(), state.modals];
    state.root = root;
    state.modals = [];
    const { appeared, disappeared } = compare(before);
    disappeared.forEach(tellDidDisappear);
    await redraw();
    for (const { id } of modals) emit('modalDismissed', { componentId: id });
    appeared.forEach(tellWillAppear);
    appeared.forEach(tellDidAppear);
  });
}

function newRoot(layout: RootLayout): Root {
  const hasTabs = 'bottomTabs' in layout;
  const { id, options = {} } = hasTabs ? layout.bottomTabs : layout.stack;
  const stacks = hasTabs ? layout.bottomTabs.children.map(({ stack }) => newStack(stack)) : [newStack(layout.stack)];
  const [selected] = stacks;
  if (!selected) throw new Error('A root needs at least one stack.');
  const key = newKey();
  return { key, id: id ?? `root-${key}`, stacks, selected, attached: new Set([selected]), hasTabs, options };
}

/** Puts a screen on top of the stack that contains the component with this id. */
export function push(componentId: string, { component }: { component: ComponentLayout }): Promise<void> {
  return whenArrived([component], () => {
    const screen = newScreen(component);
    emit('command', 'push', { componentId });
    return inTurn(async () => {
      const stack = findStack(componentId);
      if (!stack) return;
      await cover(() => stack.screens.push(screen), screen, 'sideways');
    });
  });
}

export function showModal({ stack }: { stack: StackLayout }): Promise<void> {
  return whenArrived(componentsOf({ stack }), () => {
    const modal = newStack(stack);
    emit('command', 'showModal', { componentId: modal.id });
    return inTurn(() => cover(() => state.modals.push(modal), modal, 'upward'));
  });
}

async function cover(change: () => void, arriving: Screen | Stack, transition: Transition): Promise<void> {
  const before = screensInView();
  change();
  const { appeared, disappeared } = compare(before);
  state.uncovered = disappeared;
  await redraw();
  appeared.forEach(tellWillAppear);
  if (appeared.length > 0) await moveIn(arriving, transition);
  state.uncovered = [];
  await redraw();
  disappeared.forEach(tellDidDisappear);
  appeared.forEach(tellDidAppear);
}

/** Returns a command that closes all screens above the one with this index. */
const closing =
  (command: string, indexIn: (stack: Stack, componentId: string) => number) =>
  /** `_options` changes the movement on phones. Here, all screens leave in the same way. */
  (componentId: string, _options?: Options): Promise<void> => {
    emit('command', command, { componentId });
    return inTurn(async () => {
      const stack = findStack(componentId);
      if (stack) await popTo(stack, indexIn(stack, componentId));
    });
  };

export const pop = closing('pop', ({ screens }) => screens.length - 2);
export const popToRoot = closing('popToRoot', () => 0);
/** Closes all screens above this one. */
export const popAbove = closing('popAbove', ({ screens }, own) => screens.findLastIndex(({ id }) => id === own));

/**
 * Removes the screen or modal of this component, even if others are above it. An id isn't enough, because another
 * screen of the same kind may be open by now.
 */
export function remove(component: object): Promise<void> {
  const isMeant = ({ instance }: Screen) => instance === component;
  const modal = state.modals.find(({ screens }) => screens.some(isMeant));
  if (modal) return dismissModal(modal.id);
  return inTurn(async () => {
    const stack = state.root?.stacks.find(({ screens }) => screens.some(isMeant));
    if (!stack) return;
    const top = topScreen(stack);
    if (top && isMeant(top)) return popTo(stack, stack.screens.length - 2);
    stack.screens = stack.screens.filter((screen) => !isMeant(screen));
    await redraw();
  });
}

async function popTo(stack: Stack, index: number): Promise<void> {
  const leaving = stack.screens.slice(index + 1);
  const top = leaving.at(-1);
  if (index < 0 || !top) return;
  const before = screensInView();
  stack.screens = [...stack.screens.slice(0, index + 1), top];
  top.isLeaving = true;
  const { appeared, disappeared } = compare(before);
  appeared.forEach(tellWillAppear);
  await redraw();
  if (disappeared.length > 0) await moveOut(top, 'sideways');
  disappeared.forEach(tellDidDisappear);
  stack.screens = stack.screens.filter((screen) => screen !== top);
  await redraw();
  appeared.forEach(tellDidAppear);
}

export function dismissModal(componentId: string): Promise<void> {
  emit('command', 'dismissModal', { componentId });
  return inTurn(async () => {
    const modal = findStack(componentId);
    if (!modal || !state.modals.includes(modal)) return;
    const before = screensInView();
    modal.isLeaving = true;
    const { appeared, disappeared } = compare(before);
    await redraw();
    if (disappeared.length > 0) await moveOut(modal, 'upward');
    disappeared.forEach(tellDidDisappear);
    state.modals = state.modals.filter((other) => other !== modal);
    await redraw();
    emit('modalDismissed', { componentId: modal.id });
    appeared.forEach(tellDidAppear);
  });
}

/** Selects a tab. The screens of a tab are mounted when it is selected for the first time. */
export function selectTab(stack: Stack): Promise<void> {
  return inTurn(async () => {
    const { root } = state;
    if (!root?.stacks.includes(stack) || root.selected === stack) return;
    const before = screensInView();
    root.selected = stack;
    root.attached.add(stack);
    await redraw();
    const { appeared, disappeared } = compare(before);
    disappeared.forEach(tellDidDisappear);
    appeared.forEach(tellWillAppear);
    appeared.forEach(tellDidAppear);
  });
}

/** Closes the topmost modal or screen. Returns `false` if there is none that can be closed. */
export function stepBack(): boolean {
  const modal = topModal();
  if (modal) dismissModal(modal.id);
  else if (state.root && state.root.selected.screens.length > 1) pop(state.root.selected.id);
  else return false;
  return true;
}
