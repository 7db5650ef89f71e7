/**
 * Knows whether the app is in front, in the background or asleep, and whether the device is online. After the first
 * unlock, it also checks whether the app was updated and whether there is a newer version.
 */
import EventEmitter from 'eventemitter3';
import { AppState, DeviceEventEmitter, Linking, Platform } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { GetAppVersionCode } from '#/base/app-utils';
import { AppScreens } from '#/base/constants';
import { WebLinks } from '#/base/endpoints';
import { Texts } from '#/base/localize/texts';
import { LoggerService } from '#/base/logger';
import { Preferences } from '#/base/preferences';
import { AppUpdateModule } from '#/platform/modules/app-update';
import { AppUtilsModule } from '#/platform/modules/app-utils';
import { Reachability } from '#/platform/modules/reachability';
import { Navigation } from '#/platform/navigation';
import { onWake } from '#/platform/wake';

export const AppStateStatus = { Active: 'Active', Background: 'Background', Inactive: 'Inactive' } as const;
export type AppStateStatus = (typeof AppStateStatus)[keyof typeof AppStateStatus];

export const NetStateStatus = { Connected: 'Connected', Disconnected: 'Disconnected' } as const;
export type NetStateStatus = (typeof NetStateStatus)[keyof typeof NetStateStatus];

interface Events {
  appStateChange: (state: AppStateStatus, previous: AppStateStatus) => void;
  netStateChange: (state: NetStateStatus, previous: NetStateStatus) => void;
}

/** Milliseconds in the background after which the app counts as asleep. */
const INACTIVE_AFTER = 15_000;
const INACTIVITY_TIMER = 'timeout_event';

/** Compares numbers, so that "1.10" is newer than "1.9". */
const compareVersions = (one: string, other: string) => one.localeCompare(other, 'en', { numeric: true });

class AppStateService extends EventEmitter<Events> {
  currentAppState: AppStateStatus = AppStateStatus.Active;
  prevAppState?: AppStateStatus;
  netStatus: NetStateStatus = NetStateStatus.Connected;
  private readonly logger = LoggerService.createLogger('AppService');
  /** The number of running timers. They can't be cancelled, so only the last one counts. */
  private inactivityTimers = 0;
  private leftAt = 0;

  async initialize(): Promise<void> {
    Reachability.addListener(({ isConnected }) => this.applyReachability(isConnected));
    try {
      this.applyReachability((await Reachability.fetch()).isConnected);
    } catch (failure) {
      this.logger.warn('The first reachability reading failed', failure);
    }
    DeviceEventEmitter.addListener('Utils.timeout', (name: string) => this.timerEnded(name));
    AppState.addEventListener('change', (state) => {
      if (state === 'active') this.returnToFront();
      if (state === 'background') this.setAppState(AppStateStatus.Background);
    });
    onWake(() => {
      if (this.currentAppState !== AppStateStatus.Active) return;
      this.setAppState(AppStateStatus.Inactive);
      this.setAppState(AppStateStatus.Active);
    });
  }

  private applyReachability(isConnected?: boolean | null): void {
    const previous = this.netStatus;
    this.netStatus = isConnected ? NetStateStatus.Connected : NetStateStatus.Disconnected;
    if (this.netStatus !== previous) this.emit('netStateChange', this.netStatus, previous);
  }

  private returnToFront(): void {
    // Browsers may freeze a page in the background, and then the timer hasn't run.
    const hasSlept = this.currentAppState === AppStateStatus.Background && Date.now() - this.leftAt >= INACTIVE_AFTER;
    if (hasSlept) this.setAppState(AppStateStatus.Inactive);
    this.setAppState(AppStateStatus.Active);
  }

  private setAppState(state: AppStateStatus): void {
    const previous = this.currentAppState;
    if (state === previous) return;
    this.prevAppState = previous;
    this.currentAppState = state;
    if (state === AppStateStatus.Background) {
      this.leftAt = Date.now();
      this.inactivityTimers += 1;
      AppUtilsModule.timeoutEvent(INACTIVITY_TIMER, INACTIVE_AFTER);
    }
    this.emit('appStateChange', state, previous);
  }

  private timerEnded(name: string): void {
    if (name !== INACTIVITY_TIMER) return;
    this.inactivityTimers -= 1;
    if (this.inactivityTimers === 0 && this.currentAppState === AppStateStatus.Background) {
      this.setAppState(AppStateStatus.Inactive);
    }
  }

  /** Shows the list of changes once after an update. */
  async checkVersionChange(): Promise<void> {
    const version = GetAppVersionCode();
    const seen = await Preferences.get(Preferences.keys.LATEST_VERSION_CODE);
    if (seen && compareVersions(version, seen) <= 0) return;
    // Nobody has asked for this list, so nobody needs to hear that it is late.
    if (seen) await Navigation.loadMore();
    if (seen && !(await Navigator.showOverlay(AppScreens.Overlay.ChangeLog, { version }))) return;
    await Preferences.set(Preferences.keys.LATEST_VERSION_CODE, version);
  }

  /** Offers a newer version of the app, unless the user has declined it before. This also works in the background. */
  async checkAppUpdate(): Promise<void> {
    this.offerUpdate().catch((failure) => this.logger.warn('checkAppUpdate', failure));
  }

  private async offerUpdate(): Promise<void> {
    const offered = await AppUpdateModule.checkUpdate();
    if (!offered) return;
    const versionCode = String(offered);
    const { UPDATE_IGNORE_VERSION_CODE } = Preferences.keys;
    if ((await Preferences.get(UPDATE_IGNORE_VERSION_CODE)) === versionCode) return;
    const decline = () => Preferences.set(UPDATE_IGNORE_VERSION_CODE, versionCode);

    if (Platform.OS === 'ios') {
      Prompt(
        Texts.t('global.newVersion'),
        Texts.t('global.versionNumberIsAvailableOnTheAppStore', { versionCode }),
        [
          { text: Texts.t('global.notNow'), style: 'destructive', onPress: decline },
          { text: Texts.t('global.update'), onPress: () => Linking.openURL(WebLinks.AppleStoreLink) },
        ],
        { cancelable: true },
      );
      return;
    }
    try {
      await AppUpdateModule.startUpdate();
    } catch (failure) {
      if ((failure as { code?: string }).code !== 'E_UPDATE_CANCELLED') throw failure;
      await decline();
    }
  }
}

export const AppService = new AppStateService();
