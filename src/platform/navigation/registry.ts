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

let parts: ReturnType<typeof latePart<void>>[] = [];

/**
 * Sets the functions that register all components that aren't needed at the start. They run one after another, so that
 * what people open first is there first.
 */
export function registerMore(...loaders: (() => Promise<void>)[]): void {
  parts = loaders.map((load) => latePart(load));
}

/** Loads the components of `registerMore` in advance. After a failure, the next call tries again. */
export async function loadMore(): Promise<void> {
  for (const part of parts) await part.inAdvance();
}

/** Runs a command at once, or as soon as the components that it names have been loaded. */
export async function whenArrived(components: ComponentLayout[], command: () => Promise<void>): Promise<void> {
  for (const part of parts) {
    if (components.every(({ name }) => providers.has(name))) break;
    await part();
  }
  return command();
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
