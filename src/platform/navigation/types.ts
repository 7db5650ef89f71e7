/**
 * What callers hand to the navigation shell, and what it tells them.
 */
import type { Component, ReactNode } from 'react';

/** Screens get their component id among their props. */
export type ScreenClass = ((new (props: never) => Component<object>) | ((props: never) => ReactNode)) & {
  options?: Options | (() => Options);
};

/** A screen that people fill in can say that there is nothing in it to lose. */
export interface Form {
  readonly isUntouched: boolean;
}

/** What a screen, a stack or the whole shell looks like and how it behaves. A more particular record wins. */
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
    /** False while the screen that says so is on top. */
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
  /** The full-screen style hides what lies below. Without one it is the same. */
  modalPresentationStyle?: 'fullScreen' | 'overFullScreen' | 'overCurrentContext';
  modalTransitionStyle?: 'coverVertical';
  modal?: { swipeToDismiss?: boolean };
  overlay?: {
    handleKeyboardEvents?: boolean;
    /** False: what lies below can be used wherever the overlay draws nothing. */
    interceptTouchOutside?: boolean;
    /** Comes up by itself. What people wait for below it goes on. */
    isNotice?: boolean;
    /** The lock stands above everything else, and nothing below it can be reached. */
    layer?: 'lock';
  };
  popGesture?: boolean;
  blurOnUnmount?: boolean;
  animations?: { pop?: { enabled?: boolean }; setRoot?: { waitForRender?: boolean } };
}

export interface TabOptions {
  /** False: a press is only told, and the tab in view stays. */
  selectTabOnPress?: boolean;
  text?: string;
  icon?: TabIcon;
  selectedIcon?: TabIcon;
  testID?: string;
  /** For a tab without a text. */
  accessibilityLabel?: string;
  textColor?: string;
  selectedTextColor?: string;
  fontFamily?: string;
  iconInsets?: { top?: number };
  /** Empty: none. */
  badge?: string;
}

/** A scale of 0 stands for the usual size. */
export type TabIcon = { uri?: string; scale?: number };

export interface ComponentLayout {
  /** As registered. */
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

/** Only ids travel here: props may hold secrets. */
interface CommandParameters {
  componentId?: string;
  /** Of `setRoot`. */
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
  /** With the pressed tab, selected or not. */
  bottomTabLongPressed: (event: { selectedTabIndex: number }) => void;
}

export interface Subscription {
  remove(): void;
}
