/**
 * Opens and closes all screens, modals and overlays. Something that is already open isn't opened again. The result
 * tells the caller whether it was shown.
 */
import type { Component } from 'react';
import { AppScreens } from '#/base/constants';
import { stillness } from '#/platform/interactions';
import { Navigation, type Options } from '#/platform/navigation';
import { NavigationService, RootType } from './navigation-service';
import { forget, openModal, openOverlay, openScreen } from './opening';
import { getDefaultOptions, getTabOptions, type TabKey, tabKeys } from './options';
import type { ScreenId, ShowArguments } from './screens';
import { awaitSafeThemeSwitch, isInstantThemeSwitchPage, rememberPushed, reRender, switchTheme } from './theme-switch';

/** Waits for the shell. Its own result isn't needed. */
async function done(command: Promise<unknown>): Promise<boolean> {
  await command;
  return true;
}

export const Navigator = {
  async startOnboarding(): Promise<void> {
    Navigation.setDefaultOptions(getDefaultOptions());
    await stillness();
    const id = AppScreens.Onboarding;
    await Navigation.setRoot({ root: { stack: { id, children: [{ component: { name: id, id } }] } } });
  },

  async startDefault(): Promise<void> {
    Navigation.setDefaultOptions(getDefaultOptions());
    const children = tabKeys.map(tabStack);
    await stillness();
    await Navigation.setRoot({ root: { bottomTabs: { id: RootType.DefaultRoot, children } } });
  },

  navigateToTab(key: TabKey): void {
    Navigation.mergeOptions(RootType.DefaultRoot, { bottomTabs: { currentTabId: tabStackId(key) } });
  },

  async push<Id extends ScreenId>(id: Id, ...[props, options]: ShowArguments<Id>): Promise<boolean> {
    const current = NavigationService.getCurrentScreen() ?? '';
    if (id === current) return false;
    rememberPushed(id);
    return openScreen(current, id, props, options);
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

  async showModal<Id extends ScreenId>(id: Id, ...[props, options]: ShowArguments<Id>): Promise<boolean> {
    if (Navigation.openModals().includes(id)) return false;
    return openModal(id, props, options);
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

  async showOverlay<Id extends ScreenId>(id: Id, ...[props, options]: ShowArguments<Id>): Promise<boolean> {
    if (id === NavigationService.getCurrentOverlay() || id === NavigationService.getDismissableOverlay()) return false;
    return openOverlay(id, props, options);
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
