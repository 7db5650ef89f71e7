/**
 * Knows the components that the shell can show, and creates screens and stacks from layouts that name them.
 */
import { latePart } from '#/platform/late-parts';
import { mergeOptions } from './options';
import { newKey, type Screen, type Stack } from './state';
import type { ComponentLayout, ScreenClass, StackLayout } from './types';

const providers = new Map<string, () => ScreenClass>();

export function registerComponent(name: string, provider: () => ScreenClass): void {
  providers.set(name, provider);
}

let load = async (): Promise<void> => {};

/** Sets the function that registers all components that aren't needed at the start. */
export function registerMore(loader: () => Promise<void>): void {
  load = latePart(loader);
}

/** Loads the components of `registerMore`. After a failure, the next call tries again. */
export const loadMore = (): Promise<void> => load();

/** Runs a command at once, or as soon as the components that it names have been loaded. */
export function whenArrived(components: ComponentLayout[], command: () => Promise<void>): Promise<void> {
  return components.every(({ name }) => providers.has(name)) ? command() : loadMore().then(command);
}

export function findScreenClass(name: string): ScreenClass {
  const provider = providers.get(name);
  if (!provider) throw new Error(`There is no screen with the name "${name}".`);
  return provider();
}

export function newScreen({ name, id, passProps, options }: ComponentLayout): Screen {
  const own = findScreenClass(name).options;
  const key = newKey();
  const componentId = id ?? `component-${key}`;
  return {
    kind: 'screen',
    key,
    id: componentId,
    name,
    props: { ...passProps, componentId },
    options: mergeOptions(typeof own === 'function' ? own() : own, options),
  };
}

export function newStack({ id, children, options = {} }: StackLayout): Stack {
  const key = newKey();
  return { key, id: id ?? `stack-${key}`, screens: children.map(({ component }) => newScreen(component)), options };
}
