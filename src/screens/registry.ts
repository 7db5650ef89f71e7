/**
 * Registers all screens, modals and overlays. To add one, export its class in `more-screens.ts`. Its `static screenName
 * = AppScreens.…` is its id. `Navigator.push`, `showModal` and `showOverlay` then ask for the props of this class. If
 * the code of a screen isn't loaded yet, they wait for it.
 */
import { Navigation, type ScreenClass } from '#/platform/navigation';
import * as firstScreens from './first-screens';
import type * as homeScreens from './home-screens';
import type * as moreScreens from './more-screens';
import type * as nextScreens from './next-screens';

type ScreenRegistry = typeof firstScreens & typeof homeScreens & typeof nextScreens & typeof moreScreens;
type PropsById = {
  [Name in keyof ScreenRegistry as ScreenRegistry[Name]['screenName']]: ScreenRegistry[Name] extends new (
    props: infer Props,
  ) => unknown
    ? Props
    : never;
};

declare module '#/app/navigation/screens' {
  interface ScreenProps extends PropsById {}
}

type RegisteredScreen = ScreenClass & { screenName: string };

function register(screens: Record<string, RegisteredScreen>): void {
  for (const screen of Object.values(screens)) Navigation.registerComponent(screen.screenName, () => screen);
}

export const registerFirstScreens = () => register(firstScreens);
export const registerHomeScreens = async () => register(await import('./home-screens'));
export const registerNextScreens = async () => register(await import('./next-screens'));
export const registerMoreScreens = async () => register(await import('./more-screens'));
