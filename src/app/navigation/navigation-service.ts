/**
 * Knows what the user sees: the root, the screen, and the open modals and overlays. Everything that navigates uses this
 * service. Other services listen to its `setRoot` event.
 */
import EventEmitter from 'eventemitter3';
import { BackHandler } from 'react-native';
import { Toast, VibrateHapticFeedback } from '#/app/dialogs';
import { ExitApp } from '#/base/app-utils';
import { AppScreens } from '#/base/constants';
import { Texts } from '#/base/localize/texts';
import { Analytics } from '#/platform/modules/analytics';
import { Navigation } from '#/platform/navigation';
import { ComponentTypes, openModal, openOverlay } from './opening';
import { tabKeys } from './options';

export const RootType = { OnboardingRoot: 'OnboardingRoot', DefaultRoot: 'DefaultRoot' } as const;
export type RootType = (typeof RootType)[keyof typeof RootType];

interface Events {
  /** `root` is the id of the new root. The event also comes when the same root is set again. */
  setRoot: (root: string) => void;
}

interface Appearance {
  componentName: string;
  passProps: { componentType?: ComponentTypes };
}

const rootComponents: readonly string[] = [AppScreens.Onboarding, ...Object.values(AppScreens.TabBar)];

/** Several presses on the tab bar within this many milliseconds count as one. */
const TAB_PRESS_PAUSE = 300;
/** On a root screen, a second press on the back key within this many milliseconds closes the app. */
const EXIT_PRESS_WAIT = 2000;

class NavigationStateService extends EventEmitter<Events> {
  private currentRoot?: string;
  private currentScreen?: string;
  /** The names of open overlays, the top one last. */
  private overlays: string[] = [];
  private lastTabPress = Number.NEGATIVE_INFINITY;
  private backHandlerClickCount = 0;
  private backHandlerClickCountTimeout?: ReturnType<typeof setTimeout>;

  async initialize(): Promise<void> {
    Analytics.setCollectionEnabled(true);
    const events = Navigation.events();
    events.registerComponentDidAppearListener((event) => this.componentDidAppear(event));
    events.registerComponentWillAppearListener((event) => this.componentWillAppear(event));
    events.registerCommandListener((name, parameters) => this.commandIssued(name, parameters));
    events.registerBottomTabLongPressedListener(({ selectedTabIndex }) => this.tabLongPressed(selectedTabIndex));
    events.registerBottomTabPressedListener(({ tabIndex }) => this.tabPressed(tabIndex));
    BackHandler.addEventListener('hardwareBackPress', () => this.handleAndroidBackButton());
  }

  /** Forgets everything that was shown, because the app was started again within the same process. */
  reinstate(): void {
    this.currentRoot = undefined;
    this.currentScreen = undefined;
    this.overlays = [];
    this.backHandlerClickCount = 0;
    clearTimeout(this.backHandlerClickCountTimeout);
  }

  getCurrentRoot(): string | undefined {
    return this.currentRoot;
  }

  getCurrentScreen(): string | undefined {
    return this.currentScreen;
  }

  getCurrentModal(): string | undefined {
    return Navigation.openModals().at(-1);
  }

  getCurrentOverlay(): string | undefined {
    return this.overlays.at(-1);
  }

  /** Returns the top overlay, but never the lock, which can only be closed by its own id. */
  getDismissableOverlay(): string | undefined {
    return this.overlays.findLast((id) => id !== AppScreens.Overlay.Lock);
  }

  /** Tells in which way a component is usually shown. */
  getComponentType(id?: string): ComponentTypes {
    if (!id) return ComponentTypes.Unknown;
    if (id.startsWith('modal.')) return ComponentTypes.Modal;
    if (id.startsWith('overlay.')) return ComponentTypes.Overlay;
    if (id.startsWith('app.TabBar')) return ComponentTypes.TabBar;
    return ComponentTypes.Screen;
  }

  isRootComponent(id: string): boolean {
    return rootComponents.includes(id);
  }

  exitApp(): void {
    ExitApp();
  }

  private componentWillAppear({ componentName, passProps }: Appearance): void {
    const type = passProps.componentType ?? this.getComponentType(componentName);
    if (type === ComponentTypes.Screen || type === ComponentTypes.TabBar) this.setCurrentScreen(componentName);
  }

  private componentDidAppear({ componentName, passProps }: Appearance): void {
    const type = passProps.componentType ?? this.getComponentType(componentName);
    if (type === ComponentTypes.Modal) Analytics.logScreenView(componentName);
    else if (type === ComponentTypes.Overlay) this.setCurrentOverlay(componentName);
    else this.setCurrentScreen(componentName);
  }

  private setCurrentScreen(id: string): void {
    if (this.currentScreen === id) return;
    Analytics.logScreenView(id);
    this.currentScreen = id;
  }

  private setCurrentOverlay(id: string): void {
    if (this.overlays.includes(id)) return;
    Analytics.logScreenView(id);
    // An overlay that opens while the app is locked is below the lock.
    const top = this.getCurrentOverlay() === AppScreens.Overlay.Lock ? this.overlays.length - 1 : this.overlays.length;
    this.overlays.splice(top, 0, id);
  }

  private pullCurrentOverlay(id: string): void {
    this.overlays = this.overlays.filter((overlay) => overlay !== id);
  }

  private commandIssued(name: string, parameters: { componentId?: string; layout?: { root: { id: string } } }): void {
    if (name === 'dismissOverlay' && parameters.componentId) this.pullCurrentOverlay(parameters.componentId);
    if (name === 'setRoot' && parameters.layout) this.onRootChange(parameters.layout.root.id);
  }

  private onRootChange(root: string): void {
    this.currentRoot = root;
    this.emit('setRoot', root);
  }

  private tabPressed(index: number): void {
    const now = performance.now();
    const pause = now - this.lastTabPress;
    this.lastTabPress = now;
    if (pause < TAB_PRESS_PAUSE || tabKeys[index] !== 'Actions') return;
    if (this.getCurrentOverlay() !== AppScreens.Overlay.HomeActions) openOverlay(AppScreens.Overlay.HomeActions);
  }

  private tabLongPressed(index: number): void {
    if (tabKeys[index] === 'Home' && this.getCurrentOverlay() !== AppScreens.Overlay.SwitchAccount) {
      VibrateHapticFeedback('impactLight');
      openOverlay(AppScreens.Overlay.SwitchAccount);
    }
    if (tabKeys[index] === 'Actions' && this.getCurrentModal() !== AppScreens.Modal.Scan) {
      VibrateHapticFeedback('impactLight');
      openModal(AppScreens.Modal.Scan);
    }
  }

  /** Returns `true` if the press was used. Otherwise the shell goes one step back. */
  private handleAndroidBackButton(): boolean {
    const overlay = this.getCurrentOverlay();
    if (overlay === AppScreens.Overlay.Lock) return true;
    if (overlay) {
      Navigation.dismissOverlay(overlay);
      return true;
    }
    if (this.getCurrentModal() || !this.isRootComponent(this.currentScreen ?? '')) return false;

    this.backHandlerClickCount += 1;
    if (this.backHandlerClickCount === 2) {
      this.exitApp();
      return false;
    }
    Toast(Texts.t('global.pressBackAgainToExit'), EXIT_PRESS_WAIT);
    clearTimeout(this.backHandlerClickCountTimeout);
    this.backHandlerClickCountTimeout = setTimeout(() => {
      this.backHandlerClickCount = 0;
    }, EXIT_PRESS_WAIT);
    return true;
  }
}

export const NavigationService = new NavigationStateService();
