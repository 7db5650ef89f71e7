/**
 * Draws the state of the shell: layer upon layer, all in one tree. Covered screens stay mounted, unseen and out of reach.
 */
import { useLayoutEffect, useSyncExternalStore } from 'react';
import { Toast } from '#/platform/dialogs/toast';
import { getVersion, markDrawn, subscribe } from './drawing';
import { keepElement, restoreFocus } from './elements';
import { usePageColors } from './page-colors';
import { OverlayView, ScreenView } from './screen-view';
import styles from './shell.module.css';
import { type Root, reachableLayers, type Screen, type Stack, state, topmost, visibleScreens } from './state';
import { TabBar } from './tab-bar';

export function Shell() {
  const version = useSyncExternalStore(subscribe, getVersion);
  usePageColors();
  useLayoutEffect(() => {
    const top = topmost();
    if (top) restoreFocus(top);
    markDrawn(version);
  }, [version]);

  const { root, modals, overlays, lock, toast } = state;
  const visible = visibleScreens();
  const reachable = reachableLayers();
  return (
    <>
      {root && <RootView key={root.key} root={root} visible={visible} inert={!reachable.has(root)} />}
      {modals.map((modal) => (
        <div key={modal.key} ref={keepElement(modal)} className={styles.layer} inert={!reachable.has(modal)}>
          <StackView stack={modal} visible={visible} />
        </div>
      ))}
      {overlays.map((layer) => (
        <OverlayView key={layer.key} layer={layer} inert={!reachable.has(layer)} />
      ))}
      <Toast toast={toast} inert={lock.length > 0} />
      {lock.map((layer) => (
        <OverlayView key={layer.key} layer={layer} inert={!reachable.has(layer)} />
      ))}
    </>
  );
}

type StackProps = { stack: Stack; visible: Set<Screen> };

function StackView({ stack, visible }: StackProps) {
  return stack.screens.map((screen, index) => (
    <ScreenView key={screen.key} screen={screen} index={index} isVisible={visible.has(screen)} />
  ));
}

function RootView({ root, visible, inert }: { root: Root; visible: Set<Screen>; inert: boolean }) {
  return (
    <div className={`${styles.layer} ${root.hasTabs ? styles.withTabs : ''}`} inert={inert}>
      {root.stacks
        .filter((stack) => root.attached.has(stack))
        .map((stack) => (
          <StackView key={stack.key} stack={stack} visible={visible} />
        ))}
      {root.hasTabs && <TabBar root={root} visible={visible} />}
    </div>
  );
}
