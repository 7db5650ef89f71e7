/**
 * Options with which the shell draws screens, overlays and the tab bar in the present theme.
 */
import { Platform } from 'react-native';
import { AppFonts, type Images, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { GetBottomTabScale, HasBottomNotch } from '#/base/device';
import type { TranslationKey } from '#/base/localize/catalogue';
import { Texts } from '#/base/localize/texts';
import type { Options } from '#/platform/navigation';

/**
 * `tabs` below is typed with these keys, so a new tab in `AppScreens.TabBar` doesn't compile until
 * it has an entry there.
 */
export type TabKey = keyof typeof AppScreens.TabBar;

/** Overlays are transparent, so people see what is behind them. */
const overlayDefaults: Options = {
  overlay: { handleKeyboardEvents: true },
  layout: { backgroundColor: 'transparent', componentBackgroundColor: 'transparent' },
  animations: { setRoot: { waitForRender: true } },
};

/** Merges `options` into the defaults, section by section. */
export function getOverlayOptions(options: Options = {}): Options {
  // Later spreads win. These three sections are merged one level deep, so a caller who passes only
  // `layout: { orientation: ['portrait'] }` keeps both transparent colours. Deeper objects are
  // replaced whole: a caller's own `animations.setRoot` loses `waitForRender` unless it repeats
  // it.
  return {
    ...overlayDefaults,
    ...options,
    overlay: { ...overlayDefaults.overlay, ...options.overlay },
    layout: { ...overlayDefaults.layout, ...options.layout },
    animations: { ...overlayDefaults.animations, ...options.animations },
  };
}

/**
 * Picks one of the two when it is called and returns a plain value, which doesn't follow a later
 * change of theme.
 */
const byTheme = <T>(light: T, dark: T) => StyleService.value(StyleService.select({ light, dark }));

/**
 * Colours are read at the moment of the call, so the result is out of date after a change of
 * theme. `Navigator` calls this before it sets a root. `reRender` calls it again and merges all
 * but `popGesture` into the open screens.
 */
export function getDefaultOptions(): Options {
  const ios = Platform.OS === 'ios';
  const background = StyleService.value('$background');
  return {
    layout: {
      backgroundColor: background,
      componentBackgroundColor: background,
      orientation: ['portrait'],
      adjustResize: false,
    },
    topBar: { visible: false },
    navigationBar: { backgroundColor: StyleService.value('$tint') },
    statusBar: { style: ios ? byTheme('dark', 'light') : undefined, drawBehind: false },
    bottomTabs: {
      backgroundColor: background,
      translucent: false,
      animate: false,
      drawBehind: false,
      tabsAttachMode: 'onSwitchToTab',
      titleDisplayMode: 'alwaysShow',
      elevation: 10,
      hideShadow: !ios,
      shadow: ios
        ? { opacity: byTheme(0.07, 0.13), color: byTheme('black', 'white'), radius: byTheme(8, 12) }
        : undefined,
    },
    animations: { pop: { enabled: ios }, setRoot: { waitForRender: true } },
    popGesture: true,
    blurOnUnmount: true,
  };
}

interface Tab {
  /**
   * A key instead of a text, so that `getTabOptions` translates it anew on each call.
   */
  name: TranslationKey;
  icon: keyof typeof Images;
  selected: keyof typeof Images;
  scale: number;
}

/**
 * `Actions` has the same image twice, because pressing it doesn't select it.
 */
const tabs: Record<TabKey, Tab> = {
  Home: { name: 'global.home', icon: 'IconTabBarHome', selected: 'IconTabBarHomeSelected', scale: 0.9 },
  Events: { name: 'global.events', icon: 'IconTabBarEvents', selected: 'IconTabBarEventsSelected', scale: 0.9 },
  Actions: { name: 'global.actions', icon: 'IconTabBarActions', selected: 'IconTabBarActions', scale: 0.65 },
  Kiplets: { name: 'global.kiplets', icon: 'IconTabBarKiplet', selected: 'IconTabBarKipletSelected', scale: 0.9 },
  Settings: { name: 'global.settings', icon: 'IconTabBarSettings', selected: 'IconTabBarSettingsSelected', scale: 0.9 },
};

/**
 * `startDefault` builds the tabs in this order, which is that of the keys in `AppScreens.TabBar`
 * and not of `tabs`.
 */
export const tabKeys = Object.keys(AppScreens.TabBar) as TabKey[];

/** The actions tab is a button, so it has no title and can't be selected. */
export function getTabOptions(key: TabKey): NonNullable<Options['bottomTab']> {
  const { name, icon, selected, scale } = tabs[key];
  const isButton = key === 'Actions';
  // `scale` comes after the spread, so it replaces any scale that the image brings along.
  const sized = (image: keyof typeof Images) => ({ ...StyleService.getImage(image), scale: GetBottomTabScale(scale) });
  return {
    selectTabOnPress: !isButton,
    text: isButton ? '' : Texts.t(name),
    accessibilityLabel: isButton ? Texts.t(name) : undefined,
    icon: sized(icon),
    selectedIcon: sized(selected),
    testID: `tab-${key}`,
    textColor: StyleService.ink('$grey'),
    selectedTextColor: StyleService.value('$textPrimary'),
    fontFamily: AppFonts.base.familyExtraBold,
    iconInsets: { top: HasBottomNotch() ? 4 : 1 },
  };
}
