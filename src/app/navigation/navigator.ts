/**
 * Opens and closes all screens, modals and overlays. Something that is already open isn't opened again. The result
 * tells the caller whether it was shown.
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

/** Waits for the shell. Its own result isn't needed. */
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

  /**
   * Removes only this screen, even if people have opened others on top of it. For a screen that has finished its work.
   */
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

  /** `id` is needed because there may be another modal on top. */
  dismissModal(id: ScreenId): Promise<void> {
    return Navigation.dismissModal(id);
  },

  /** Closes everything on top of the tabs and their screens, except the lock. */
  async uncover(): Promise<void> {
    while (await Navigator.dismissTopOverlay());
    // Starts with the lowest, because only the visible one is animated. Others may open meanwhile.
    for (let [id] = Navigation.openModals(); id; [id] = Navigation.openModals()) await Navigation.dismissModal(id);
  },

  async showOverlay<Id extends ScreenId>(id: Id, ...[props, options = {}]: ShowArguments<Id>): Promise<boolean> {
    if (id === NavigationService.getCurrentOverlay() || id === NavigationService.getDismissableOverlay()) return false;
    const overlay = component(id, ComponentTypes.Overlay, props, withOverlayDefaults(options));
    return open(id, () => Navigation.showOverlay({ component: overlay }));
  },

  /** `id` is needed because another overlay may be on top after the animation. */
  async dismissOverlay(id: ScreenId): Promise<boolean> {
    forget(id);
    return done(Navigation.dismissOverlay(id));
  },

  /** Never closes the lock. */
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

/** Merges `options` into the defaults, section by section. */
function withOverlayDefaults(options: Options): Options {
  return {
    ...overlayOptions,
    ...options,
    overlay: { ...overlayOptions.overlay, ...options.overlay },
    layout: { ...overlayOptions.layout, ...options.layout },
    animations: { ...overlayOptions.animations, ...options.animations },
  };
}
