/**
 * Draws one screen, overlay or dialog.
 */
import { Component, type ComponentType, createContext, memo, type ReactNode, useState } from 'react';
import { keepElement } from './elements';
import { mergeOptions } from './options';
import { findScreenClass } from './registry';
import { ScreenFailure } from './screen-failure';
import styles from './shell.module.css';
import { hidesTabBar, type Layer, type Screen, state, topmost } from './state';

/** The screen around a component. With it, the component can find out whether people are still there. */
export const OwnScreen = createContext<Screen | undefined>(undefined);

/** Draws the component only when its props change, and not each time that the shell is drawn. */
const Content = memo(function Content({ screen, props }: { screen: Screen; props: object }) {
  const [keepInstance] = useState(() => (instance: unknown) => {
    screen.instance = instance;
  });
  // The caller that shows a screen knows its props, so their type isn't checked here.
  const Class = findScreenClass(screen.name) as ComponentType<object>;
  const isClass = Class.prototype instanceof Component;
  return <Class {...props} {...(isClass && { ref: keepInstance })} />;
});

/** Catches the errors of one screen, so that the others keep working. */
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
  const { layout, isQuestion } = mergeOptions(state.defaultOptions, screen.options);
  return (
    <main
      ref={keepElement(screen)}
      className={join(
        styles.screen,
        !hidesTabBar(screen) && styles.aboveTabs,
        isQuestion && 'question',
        !isVisible && styles.hidden,
      )}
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
  const isQuestion = isScreen ? layer.options.isQuestion : layer.isQuestion;
  // Only the topmost dialog can be seen. Those below wait until it is closed.
  const isWaiting = !isScreen && isCovered && !layer.isLeaving && topmost()?.kind === 'dialog';
  return (
    <div
      ref={keepElement(layer)}
      className={join(
        styles.layer,
        styles.screen,
        letsThrough && styles.letsThrough,
        isQuestion && 'question',
        isWaiting && styles.hidden,
      )}
      style={isScreen ? { backgroundColor: layer.options.layout?.componentBackgroundColor } : undefined}
      inert={isCovered}
      tabIndex={-1}
    >
      {isScreen ? <SafeContent screen={layer} /> : layer.draw()}
    </div>
  );
}
