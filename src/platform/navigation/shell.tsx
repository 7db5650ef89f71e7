/**
 * Draws the state of the shell, one layer above the other. Covered screens stay mounted, but can't be seen or used.
 */
import { useLayoutEffect, useSyncExternalStore } from 'react';
import { ToastPlace } from '#/platform/dialogs/toast';
import { getVersion, markDrawn, subscribe } from './drawing';
import { keepElement, restoreFocus } from './elements';
import { usePageColors } from './page-colors';
import { OverlayView, ScreenView } from './screen-view';
import styles from './shell.module.css';
import {
  isLocked,
  type Layer,
  type Root,
  reachableLayers,
  type Screen,
  type Stack,
  state,
  visibleScreens,
} from './state';
import { TabBar } from './tab-bar';
import { Withdrawable } from './withdrawal';

/**
 * `state` is changed in place, so React can't notice a change by itself. A new version from the
 * store causes the drawing, which then reads `state` afresh.
 */
export function Shell() {
  const version = useSyncExternalStore(subscribe, getVersion);
  usePageColors();
  // Runs when the DOM is updated but not yet painted, so `restoreFocus` works on the new elements.
  useLayoutEffect(() => {
    restoreFocus();
    markDrawn(version);
  }, [version]);

  const { root, modals, overlays, lock, toast, announcement } = state;
  const visible = visibleScreens();
  // With a root, a modal and an overlay that lets touches through, this holds the modal and the
  // overlay, so only the root becomes inert.
  const reachable = reachableLayers();
  // Turns `false` as soon as every lock layer is leaving, while those layers are still drawn
  // below.
  const isAway = isLocked();
  return (
    <>
      {[...(root ? [root] : []), ...modals, ...overlays].map((layer, order) => (
        <Withdrawable key={layer.key} isAway={isAway} order={order}>
          <LayerView layer={layer} visible={visible} isCovered={!reachable.has(layer)} />
        </Withdrawable>
      ))}
      <ToastPlace {...(!isAway && { toast, announcement })} />
      {lock.map((layer) => (
        <LayerView key={layer.key} layer={layer} visible={visible} isCovered={!reachable.has(layer)} />
      ))}
    </>
  );
}

interface LayerProps {
  layer: Root | Stack | Layer;
  visible: Set<Screen>;
  isCovered: boolean;
}

/**
 * Tells layers apart by their properties: a `Stack` must never get `kind` or `stacks`.
 */
function LayerView({ layer, visible, isCovered }: LayerProps) {
  if ('kind' in layer) return <OverlayView layer={layer} isCovered={isCovered} />;
  if ('stacks' in layer) return <RootView root={layer} visible={visible} isCovered={isCovered} />;
  return (
    <div ref={keepElement(layer)} className={styles.layer} inert={isCovered}>
      <StackView stack={layer} visible={visible} />
    </div>
  );
}

type StackProps = { stack: Stack; visible: Set<Screen> };

/**
 * The key keeps a screen mounted when its index changes. If `popToRoot` closes three of four
 * screens, the top one moves from index 3 to 1.
 */
function StackView({ stack, visible }: StackProps) {
  return stack.screens.map((screen, index) => (
    <ScreenView key={screen.key} screen={screen} index={index} isVisible={visible.has(screen)} />
  ));
}

/**
 * Stacks of other tabs stay mounted once attached, but their screens are missing from `visible`
 * and so are hidden.
 */
function RootView({ root, visible, isCovered }: { root: Root; visible: Set<Screen>; isCovered: boolean }) {
  return (
    <div className={`${styles.layer} ${root.hasTabs ? styles.withTabs : ''}`} inert={isCovered}>
      {root.stacks
        .filter((stack) => root.attached.has(stack))
        .map((stack) => (
          <StackView key={stack.key} stack={stack} visible={visible} />
        ))}
      {root.hasTabs && <TabBar root={root} visible={visible} />}
    </div>
  );
}
