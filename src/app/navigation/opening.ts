/**
 * Shows screens, modals and overlays, and tells the caller whether that has worked. Most callers don't wait for the
 * result, so errors are reported here.
 */
import { tellMissingPart } from '#/app/dialogs/missing-part';
import { LoggerService } from '#/base/logger';
import { PartMissing } from '#/platform/late-parts';
import { Navigation, type Options } from '#/platform/navigation';
import { getOverlayOptions } from './options';

const logger = LoggerService.createLogger('Navigation');

/** The ids of what is being opened. Two quick taps ask for the same one twice. */
const opening = new Set<string>();

async function open(id: string, show: () => Promise<void>): Promise<boolean> {
  if (opening.has(id)) return false;
  opening.add(id);
  try {
    await show();
    return true;
  } catch (failure) {
    logger.error(`"${id}" could not be shown`, failure);
    if (failure instanceof PartMissing) tellMissingPart(failure.obstacle);
    return false;
  } finally {
    opening.delete(id);
  }
}

/** Call it when something was closed, so that it can be opened again at once. */
export function forget(id: string): void {
  opening.delete(id);
}

/** How a component is shown. Each component gets it as the prop `componentType`. */
export const ComponentTypes = {
  Screen: 'SCREEN',
  Modal: 'MODAL',
  TabBar: 'TABBAR',
  Overlay: 'OVERLAY',
  Unknown: 'UNKNOWN',
} as const;
export type ComponentTypes = (typeof ComponentTypes)[keyof typeof ComponentTypes];

/** Shows the screen on top of `current`. */
export function openScreen(current: string, id: string, props?: object, options?: Options): Promise<boolean> {
  const component = newComponent(id, ComponentTypes.Screen, props, options);
  return open(id, () => Navigation.push(current, { component }));
}

export function openModal(id: string, props?: object, options?: Options): Promise<boolean> {
  const component = newComponent(id, ComponentTypes.Modal, props, options);
  return open(id, () => Navigation.showModal({ stack: { id, children: [{ component }] } }));
}

export function openOverlay(id: string, props?: object, options?: Options): Promise<boolean> {
  const component = newComponent(id, ComponentTypes.Overlay, props, getOverlayOptions(options));
  return open(id, () => Navigation.showOverlay({ component }));
}

function newComponent(id: string, componentType: ComponentTypes, props?: object, options: Options = {}) {
  return { name: id, id, passProps: { ...props, componentType }, options };
}
