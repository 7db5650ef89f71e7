/**
 * The tab bar. A tab without a title is only a button, and has a larger picture.
 */
import { type RefObject, useEffect, useRef, useState } from 'react';
import { Image } from 'react-native';
import { announce } from '#/platform/dialogs/toast';
import { emit } from './events';
import { mergeOptions } from './options';
import { selectTab } from './stacks';
import { hidesTabBar, type Root, type Screen, type Stack, state, topScreen } from './state';
import styles from './tab-bar.module.css';
import type { TabOptions } from './types';

/** In points. */
const iconSize = 24;
const largeIconSize = 42;

/** Milliseconds. */
const longPressTime = 500;

const tabOptions = (stack: Stack): TabOptions =>
  mergeOptions(state.defaultOptions, stack.options, stack.screens[0]?.options).bottomTab ?? {};

export function TabBar({ root, visible }: { root: Root; visible: Set<Screen> }) {
  const { bottomTabs } = mergeOptions(state.defaultOptions, root.options);
  const top = topScreen(root.selected);
  // The bar lies above the last screen that leaves room for it, and below the screens that cover it.
  const level = root.selected.screens.findLastIndex((screen) => visible.has(screen) && !hidesTabBar(screen));
  const isCovered = !top || hidesTabBar(top);
  const bar = useRef<HTMLElement>(null);
  const isCrowded = useCrowded(bar);
  return (
    <nav
      ref={bar}
      className={`${styles.bar} ${level < 0 ? styles.hidden : ''} ${isCrowded ? styles.crowded : ''}`}
      style={{ zIndex: 2 * level + 1, backgroundColor: bottomTabs?.backgroundColor }}
      inert={isCovered}
    >
      {root.stacks.map((stack, index) => (
        <Tab key={stack.key} stack={stack} index={index} isSelected={stack === root.selected} />
      ))}
    </nav>
  );
}

/**
 * Returns `true` once the titles have been wider than the bar. That happens with long words if people have set a large
 * minimum size for letters in their browser.
 */
function useCrowded(bar: RefObject<HTMLElement | null>): boolean {
  const [isCrowded, setIsCrowded] = useState(false);
  useEffect(() => {
    const { current } = bar;
    if (!current || isCrowded) return undefined;
    const observer = new ResizeObserver(() => setIsCrowded(current.scrollWidth > current.clientWidth));
    for (const tab of current.children) observer.observe(tab);
    return () => observer.disconnect();
  }, [bar, isCrowded]);
  return isCrowded;
}

function Tab({ stack, index, isSelected }: { stack: Stack; index: number; isSelected: boolean }) {
  const options = tabOptions(stack);
  const { text, badge, iconInsets, textColor, selectedTextColor } = options;
  const icon = (isSelected && options.selectedIcon) || options.icon;
  const size = (text ? iconSize : largeIconSize) * (icon?.scale || 1);

  const press = () => {
    emit('bottomTabPressed', { tabIndex: index });
    if (options.selectTabOnPress === false) return;
    selectTab(stack);
    // The focus stays on the bar, so a screen reader wouldn't notice the new screen.
    if (text) announce(text);
  };
  const handlers = useLongPress(press, () => emit('bottomTabLongPressed', { selectedTabIndex: index }));
  return (
    <button
      type="button"
      className={styles.tab}
      style={{ color: isSelected ? selectedTextColor : textColor, fontFamily: options.fontFamily }}
      data-testid={options.testID}
      aria-current={isSelected ? 'page' : undefined}
      aria-label={text ? undefined : (options.accessibilityLabel ?? options.testID)}
      {...handlers}
    >
      <span className={styles.icon} style={{ marginTop: iconInsets?.top }}>
        {icon?.uri && <Image source={{ uri: icon.uri }} style={{ width: size, height: size }} />}
      </span>
      {text && <span className={styles.title}>{text}</span>}
      {badge && <span className={styles.badge}>{badge}</span>}
    </button>
  );
}

/** Returns the handlers of a button. A long press doesn't count as a press, too. */
function useLongPress(onPress: () => void, onLongPress: () => void) {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const wasLong = useRef(false);
  const stop = () => clearTimeout(timer.current);
  return {
    onPointerDown: () => {
      wasLong.current = false;
      stop();
      timer.current = setTimeout(() => {
        wasLong.current = true;
        onLongPress();
      }, longPressTime);
    },
    onPointerUp: stop,
    onPointerLeave: stop,
    onPointerCancel: stop,
    onClick: ({ detail }: { detail: number }) => {
      // `detail` is 0 when there is no pointer, for example for a click by key.
      if (!wasLong.current || detail === 0) onPress();
    },
    onContextMenu: (event: { preventDefault(): void }) => event.preventDefault(),
  };
}
