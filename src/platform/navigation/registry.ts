/**
 * The components that the shell can show, and what it makes of a layout that names one.
 */
import { mergeOptions } from './options';
import { newKey, type Screen, type Stack } from './state';
import type { ComponentLayout, ScreenClass, StackLayout } from './types';

const providers = new Map<string, () => ScreenClass>();

export function registerComponent(name: string, provider: () => ScreenClass): void {
  providers.set(name, provider);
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
