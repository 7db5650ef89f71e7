/**
 * One screen, overlay or dialog in its place.
 */
import { Component, type ComponentType, createContext, memo, type ReactNode, useState } from 'react';
import { keepElement } from './elements';
import { mergeOptions } from './options';
import { findScreenClass } from './registry';
import { ScreenFailure } from './screen-failure';
import styles from './shell.module.css';
import { hidesTabBar, type Layer, type Screen, state, topmost } from './state';

/** Where a component stands, for those that ask whether people are still there. */
export const OwnScreen = createContext<Screen | undefined>(undefined);

/** Draws again only with new props, however often the shell does. */
const Content = memo(function Content({ screen, props }: { screen: Screen; props: object }) {
  const [keepInstance] = useState(() => (instance: unknown) => {
    screen.instance = instance;
  });
  // Whoever shows a screen knows which props it takes.
  const Class = findScreenClass(screen.name) as ComponentType<object>;
  const isClass = Class.prototype instanceof Component;
  return <Class {...props} {...(isClass && { ref: keepInstance })} />;
});

/** Whatever a screen fails with stays its own. */
class Boundary extends Component<{ screen: Screen; children: ReactNode }, { failure?: { error: unknown } }> {
  override state: { failure?: { error: unknown } } = {};

  static getDerivedStateFromError = (error: unknown) => ({ failure: { error } });

  override render() {
    const { screen, children } = this.props;
    const { failure } = this.state;
    if (!failure) return children;
    const retry = () => this.setState({ failure: undefined });
    return <ScreenFailure error={failure.error} isLock={state.lock.includes(screen)} onRetry={retry} />;
  }
}

const SafeContent = ({ screen }: { screen: Screen }) => (
  <Boundary screen={screen}>
    <OwnScreen value={screen}>
      <Content screen={screen} props={screen.props} />
    </OwnScreen>
  </Boundary>
);

const join = (...classes: (string | false | undefined)[]) => classes.filter(Boolean).join(' ');

export function ScreenView({ screen, index, isVisible }: { screen: Screen; index: number; isVisible: boolean }) {
  const { layout } = mergeOptions(state.defaultOptions, screen.options);
  return (
    <main
      ref={keepElement(screen)}
      className={join(styles.screen, !hidesTabBar(screen) && styles.aboveTabs, !isVisible && styles.hidden)}
      style={{ zIndex: 2 * index, backgroundColor: layout?.componentBackgroundColor }}
      inert={!isVisible || screen.isLeaving}
      tabIndex={-1}
    >
      <SafeContent screen={screen} />
    </main>
  );
}

export function OverlayView({ layer, isCovered }: { layer: Layer; isCovered: boolean }) {
  const isScreen = layer.kind === 'screen';
  const letsThrough = isScreen && layer.options.overlay?.interceptTouchOutside === false;
  // One dialog at a time: those below wait until it is closed.
  const isWaiting = !isScreen && isCovered && !layer.isLeaving && topmost()?.kind === 'dialog';
  return (
    <div
      ref={keepElement(layer)}
      className={join(styles.layer, styles.screen, letsThrough && styles.letsThrough, isWaiting && styles.hidden)}
      style={isScreen ? { backgroundColor: layer.options.layout?.componentBackgroundColor } : undefined}
      inert={isCovered}
      tabIndex={-1}
    >
      {isScreen ? <SafeContent screen={layer} /> : layer.draw()}
    </div>
  );
}
