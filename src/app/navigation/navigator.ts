/**
 * The one way between screens, modals and overlays. What is open already isn't shown a second time: whoever shows something
 * is answered whether it came up.
 */
import type { Component } from 'react';
import { InteractionManager } from 'react-native';
import { AppScreens } from '#/base/constants';
import { Navigation, type Options } from '#/platform/navigation';
import { ComponentTypes, NavigationService, RootType } from './navigation-service';
import { forget, open } from './opening';
import { getDefaultOptions, getTabOptions, overlayOptions, type TabKey, tabKeys } from './options';
import type { ScreenId, ShowArguments } from './screens';
import { awaitSafeThemeSwitch, isInstantThemeSwitchPage, rememberPushed, reRender, switchTheme } from './theme-switch';

/** The shell's own answer says nothing to callers; they wait for it. */
async function done(command: Promise<unknown>): Promise<boolean> {
  await command;
  return true;
}

const afterInteractions = () =>
  new Promise<void>((resolve) => InteractionManager.runAfterInteractions(() => resolve()));

export const Navigator = {
  async startOnboarding(): Promise<void> {
    Navigation.setDefaultOptions(getDefaultOptions());
    await afterInteractions();
    const id = AppScreens.Onboarding;
    await Navigation.setRoot({ root: { stack: { id, children: [{ component: { name: id, id } }] } } });
  },

  async startDefault(): Promise<void> {
    Navigation.setDefaultOptions(getDefaultOptions());
    const children = tabKeys.map(tabStack);
    await afterInteractions();
    await Navigation.setRoot({ root: { bottomTabs: { id: RootType.DefaultRoot, children } } });
  },

  navigateToTab(key: TabKey): void {
    Navigation.mergeOptions(RootType.DefaultRoot, { bottomTabs: { currentTabId: tabStackId(key) } });
  },

  async push<Id extends ScreenId>(id: Id, ...[props, options = {}]: ShowArguments<Id>): Promise<boolean> {
    const current = NavigationService.getCurrentScreen() ?? '';
    if (id === current) return false;
    rememberPushed(id);
    const screen = component(id, ComponentTypes.Screen, props, options);
    return open(id, () => Navigation.push(current, { component: screen }));
  },

  async pop(options: Options = {}): Promise<boolean> {
    const current = NavigationService.getCurrentScreen();
    return current ? done(Navigation.pop(current, options)) : false;
  },

  /** For a screen that has done its work while people may have gone on: it takes away itself and nothing else. */
  remove(screen: Component): Promise<void> {
    return Navigation.remove(screen);
  },

  async popToRoot(options: Options = {}): Promise<boolean> {
    const current = NavigationService.getCurrentScreen();
    return current ? done(Navigation.popToRoot(current, options)) : false;
  },

  async showModal<Id extends ScreenId>(id: Id, ...[props, options = {}]: ShowArguments<Id>): Promise<boolean> {
    if (Navigation.openModals().includes(id)) return false;
    const children = [{ component: component(id, ComponentTypes.Modal, props, options) }];
    return open(id, () => Navigation.showModal({ stack: { id, children } }));
  },

  /** By its own id: another may have come up above it. */
  dismissModal(id: ScreenId): Promise<void> {
    return Navigation.dismissModal(id);
  },

  /** Everything that lies over the tabs and their screens, apart from the lock. */
  async uncover(): Promise<void> {
    while (await Navigator.dismissTopOverlay());
    // The lower ones first: only what can be seen slides away. Another may come up meanwhile.
    for (let [id] = Navigation.openModals(); id; [id] = Navigation.openModals()) await Navigation.dismissModal(id);
  },

  async showOverlay<Id extends ScreenId>(id: Id, ...[props, options = {}]: ShowArguments<Id>): Promise<boolean> {
    if (id === NavigationService.getCurrentOverlay() || id === NavigationService.getDismissableOverlay()) return false;
    const overlay = component(id, ComponentTypes.Overlay, props, withOverlayDefaults(options));
    return open(id, () => Navigation.showOverlay({ component: overlay }));
  },

  /** By its own id: once it has faded out, another may be on top. */
  async dismissOverlay(id: ScreenId): Promise<boolean> {
    forget(id);
    return done(Navigation.dismissOverlay(id));
  },

  /** Never the lock. */
  async dismissTopOverlay(): Promise<boolean> {
    const top = NavigationService.getDismissableOverlay();
    return top ? done(Navigation.dismissOverlay(top)) : false;
  },

  showAlertModal(...[props]: ShowArguments<typeof AppScreens.Overlay.Alert>): Promise<boolean> {
    return Navigator.showOverlay(AppScreens.Overlay.Alert, props);
  },

  setBadge(id: string, badge: string): void {
    Navigation.mergeOptions(id, { bottomTab: { badge } });
  },

  mergeOptions(id = NavigationService.getCurrentScreen(), options: Options = {}): void {
    if (id) Navigation.mergeOptions(id, options);
  },

  updateProps(id = NavigationService.getCurrentScreen(), props: object): void {
    if (id) Navigation.updateProps(id, props);
  },

  isInstantThemeSwitchPage,
  awaitSafeThemeSwitch,
  switchTheme,
  reRender,
};

function component(id: string, componentType: ComponentTypes, props: object | undefined, options: Options) {
  return { name: id, id, passProps: { ...props, componentType }, options };
}

const tabStackId = (key: TabKey) => `bottomTab-${key}`;

function tabStack(key: TabKey) {
  const id = AppScreens.TabBar[key];
  const name = key === 'Actions' ? AppScreens.Global.Placeholder : id;
  return {
    stack: {
      id: tabStackId(key),
      children: [{ component: { name, id } }],
      options: { topBar: { visible: false }, bottomTab: getTabOptions(key) },
    },
  };
}

/** The given options win, section by section. */
function withOverlayDefaults(options: Options): Options {
  return {
    ...overlayOptions,
    ...options,
    overlay: { ...overlayOptions.overlay, ...options.overlay },
    layout: { ...overlayOptions.layout, ...options.layout },
    animations: { ...overlayOptions.animations, ...options.animations },
  };
}
