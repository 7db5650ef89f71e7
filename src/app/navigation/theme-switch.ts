/**
 * Draws everything again after a change of theme or language, at a moment when it disturbs nobody.
 */
import { AppScreens } from '#/base/constants';
import { changeLook } from '#/platform/look';
import { Navigation, type Options } from '#/platform/navigation';
import { NavigationService, RootType } from './navigation-service';
import { getDefaultOptions, getTabOptions, type TabKey, tabKeys } from './options';

/** Screens that were opened at some time. Options for a closed screen have no effect. */
const pushed = new Set<string>();
export const rememberPushed = (id: string) => pushed.add(id);

const instantPages: readonly string[] = [AppScreens.Settings.General, ...Object.values(AppScreens.TabBar)];

export function isInstantThemeSwitchPage(id: string): string | false {
  return instantPages.includes(id) && id;
}

/** Resolves when nothing covers the visible screen, and it can change its colours. */
export async function awaitSafeThemeSwitch(): Promise<void> {
  const events = Navigation.events();
  if (!isInstantThemeSwitchPage(NavigationService.getCurrentScreen() ?? '')) {
    return heard(
      (listener) => events.registerComponentDidAppearListener(listener),
      (id) => isInstantThemeSwitchPage(id) !== false,
    );
  }
  const modal = NavigationService.getCurrentModal();
  if (modal) {
    return heard(
      (listener) => events.registerModalDismissedListener(listener),
      (id) => id === modal,
    );
  }
  const overlay = NavigationService.getCurrentOverlay();
  if (overlay) {
    return heard(
      (listener) => events.registerComponentDidDisappearListener(listener),
      (id) => id === overlay,
    );
  }
}

type Listener = (event: { componentId: string }) => void;

/** Resolves with the first event whose component passes `isRight`. */
function heard(register: (listener: Listener) => { remove(): void }, isRight: (id: string) => boolean): Promise<void> {
  return new Promise((resolve) => {
    const subscription = register(({ componentId }) => {
      if (!isRight(componentId)) return;
      subscription.remove();
      resolve();
    });
  });
}

export async function switchTheme(): Promise<void> {
  await awaitSafeThemeSwitch();
  reRender();
}

/** Gives the new theme's options and a new time stamp to everything that is shown. The visible tab comes first. */
export function reRender(): void {
  const defaults = getDefaultOptions();
  Navigation.setDefaultOptions(defaults);
  // The back gesture isn't reset, because some screens have turned it off.
  const { popGesture: _, ...options } = defaults;

  changeLook();
  for (const id of [AppScreens.Onboarding, ...pushed]) refresh(id, options);
  const current = currentTab();
  requestAnimationFrame(() => {
    if (current) refreshTab(current, options);
    refresh(RootType.DefaultRoot, options);
    for (const key of tabKeys) if (key !== current) refreshTab(key, options);

    const modal = NavigationService.getCurrentModal();
    if (modal) refresh(modal, options);
    // Overlays keep their transparent background.
    const overlay = NavigationService.getCurrentOverlay();
    if (overlay) refresh(overlay);
  });
}

function refresh(id: string, options?: Options): void {
  if (options) Navigation.mergeOptions(id, options);
  Navigation.updateProps(id, { timestamp: Date.now() });
}

const refreshTab = (key: TabKey, options: Options) =>
  refresh(AppScreens.TabBar[key], { ...options, bottomTab: getTabOptions(key) });

function currentTab(): TabKey | undefined {
  const screen = NavigationService.getCurrentScreen();
  return screen === AppScreens.Settings.General ? 'Settings' : tabKeys.find((key) => AppScreens.TabBar[key] === screen);
}
