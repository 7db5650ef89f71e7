/**
 * The types that callers of the navigation shell need, and the events that the shell sends.
 */
import type { Component, ReactNode } from 'react';

/** A component that can be shown as a screen. Its props include `componentId`. */
export type ScreenClass = ((new (props: never) => Component<object>) | ((props: never) => ReactNode)) & {
  options?: Options | (() => Options);
};

/** A screen with fields can tell that people would lose nothing when it closes. */
export interface Form {
  readonly isUntouched: boolean;
}

/**
 * The look and behaviour of a screen, a stack or the whole shell. The options of a screen win over those of its stack,
 * and those win over the defaults.
 */
export interface Options {
  layout?: {
    backgroundColor?: string;
    componentBackgroundColor?: string;
    orientation?: 'portrait'[];
    adjustResize?: boolean;
  };
  topBar?: { visible?: boolean };
  statusBar?: { visible?: boolean; style?: 'light' | 'dark'; drawBehind?: boolean; backgroundColor?: string };
  navigationBar?: { backgroundColor?: string };
  bottomTabs?: {
    /** `false` hides the tab bar while this screen is on top. */
    visible?: boolean;
    /** Selects the tab whose stack has this id. */
    currentTabId?: string;
    backgroundColor?: string;
    translucent?: boolean;
    animate?: boolean;
    drawBehind?: boolean;
    tabsAttachMode?: 'onSwitchToTab';
    titleDisplayMode?: 'alwaysShow';
    elevation?: number;
    hideShadow?: boolean;
    shadow?: { opacity: number; color: string; radius: number };
  };
  bottomTab?: TabOptions;
  /** `fullScreen` hides everything below the modal. It is also the default. */
  modalPresentationStyle?: 'fullScreen' | 'overFullScreen' | 'overCurrentContext';
  modalTransitionStyle?: 'coverVertical';
  modal?: { swipeToDismiss?: boolean };
  overlay?: {
    handleKeyboardEvents?: boolean;
    /** `false` lets people use the things below the overlay, wherever the overlay is empty. */
    interceptTouchOutside?: boolean;
    /** `true` for an overlay that appears by itself. It doesn't end anything that people have begun below it. */
    isNotice?: boolean;
    /** Makes this overlay the lock. It is above everything else, and nothing below it can be reached. */
    layer?: 'lock';
  };
  /** `true` for a question that may appear while people press something else. They need time to see it. */
  isQuestion?: boolean;
  popGesture?: boolean;
  blurOnUnmount?: boolean;
  animations?: { pop?: { enabled?: boolean }; setRoot?: { waitForRender?: boolean } };
}

export interface TabOptions {
  /** `false` only sends an event when people press the tab, and selects nothing. */
  selectTabOnPress?: boolean;
  text?: string;
  icon?: TabIcon;
  selectedIcon?: TabIcon;
  testID?: string;
  /** The name for screen readers, if the tab has no text. */
  accessibilityLabel?: string;
  textColor?: string;
  selectedTextColor?: string;
  fontFamily?: string;
  iconInsets?: { top?: number };
  /** An empty text means no badge. */
  badge?: string;
}

/** A `scale` of 0 means the usual size. */
export type TabIcon = { uri?: string; scale?: number };

export interface ComponentLayout {
  /** The name under which the component is registered. */
  name: string;
  id?: string;
  passProps?: object;
  options?: Options;
}

export interface StackLayout {
  id?: string;
  children: { component: ComponentLayout }[];
  options?: Options;
}

interface TabsLayout {
  id?: string;
  children: { stack: StackLayout }[];
  options?: Options;
}

export type RootLayout = { bottomTabs: TabsLayout } | { stack: StackLayout };

export interface Appearance {
  componentId: string;
  componentName: string;
  passProps: object;
}

/** Only contains ids, because props may contain secrets. */
interface CommandParameters {
  componentId?: string;
  /** Only sent by `setRoot`. */
  layout?: { root: { id: string } };
}

export interface ShellEvents {
  appLaunched: () => void;
  componentWillAppear: (event: Appearance) => void;
  componentDidAppear: (event: Appearance) => void;
  componentDidDisappear: (event: { componentId: string; componentName: string }) => void;
  modalDismissed: (event: { componentId: string }) => void;
  command: (name: string, parameters: CommandParameters) => void;
  bottomTabPressed: (event: { tabIndex: number }) => void;
  /** Sent for any tab, selected or not. */
  bottomTabLongPressed: (event: { selectedTabIndex: number }) => void;
}

export interface Subscription {
  remove(): void;
}
