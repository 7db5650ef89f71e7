/**
 * The start-up chain: opens the database, applies the user's settings, starts the services, registers the screens and
 * shows the first one. Every failure on the way ends in one alert.
 */
import { Alert, type AlertButton, I18nManager, Platform } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { followSystemAppearance } from '#/app/state/system-appearance';
import { ExitApp, GetAppBuildNumber, GetAppVersionCode, IsDebugBuild, SetFlagSecure } from '#/base/app-utils';
import { ErrorMessages } from '#/base/constants';
import {
  GetDeviceBrand,
  GetDeviceLocaleSettings,
  GetDeviceOSVersion,
  GetDeviceTimeZone,
  IsDeviceJailBroken,
  IsDeviceRooted,
} from '#/base/device';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { settings as deployment } from '#/base/settings';
import { Navigation } from '#/platform/navigation';
import { configureWebView } from '#/platform/web-view';
import { AuthenticationService } from '#/services/authentication-service';
import { Services } from '#/services/registry';
import { Storage } from '#/storage/database/storage';
import { CoreRepository } from '#/storage/repositories';
import { Vault } from '#/storage/vault';

/** What the database says when its key is missing or wrong, and when another tab holds it. */
const undecryptable = ['Could not decrypt data', 'Could not decrypt bytes'];
const alreadyRunning = 'Encrypted interprocess sharing is currently unsupported';

class KelvoApplication {
  private readonly storage = new Storage();
  private readonly logger = LoggerService.createLogger('App');
  /** A chain has succeeded: a later launch in this process only returns the services to their start. */
  private initialized = false;

  run(): void {
    configureWebView({ relayUrl: deployment.webViewRelayUrl });
    Navigation.events().registerAppLaunchedListener(() => this.launch());
  }

  private async launch(): Promise<void> {
    try {
      const build = `${GetAppVersionCode()}_${GetAppBuildNumber()}_${IsDebugBuild() ? 'D' : 'R'}`;
      this.logger.debug(`Kelvo version ${build}`);
      this.logger.debug(`Device ${GetDeviceBrand()} - OS Version ${GetDeviceOSVersion()}`);
      if (this.initialized) {
        await this.configure();
        this.reinstateServices();
      } else {
        await this.checkup();
        // The screens load while the storage is busy. Should they fail to, `registerScreens` says so.
        loadScreens().catch(() => {});
        await this.initializeStorage();
        await this.configure();
        await this.initializeServices();
        await this.registerScreens();
      }
      this.initialized = true;
      await this.boot();
    } catch (failure) {
      this.handleError(failure);
    }
  }

  /** Refuses a device whose protection is broken. */
  async checkup(): Promise<void> {
    if (await IsDeviceRooted()) throw new Error(ErrorMessages.runningOnRootedDevice);
    if (await IsDeviceJailBroken()) throw new Error(ErrorMessages.runningOnJailBrokenDevice);
    // On iOS the vault outlives the app: what an earlier installation left there is of no use.
    if (Platform.OS === 'ios' && !Storage.isDataStoreFileExist() && (await Vault.isStorageEncryptionKeyExist())) {
      await Vault.clearStorage();
    }
  }

  initializeStorage(): Promise<void> {
    return this.storage.initialize();
  }

  /** Time zone, language, number separators and display. */
  async configure(): Promise<void> {
    const settings = CoreRepository.getSettings();
    try {
      // Dates follow the device's zone by themselves.
      this.logger.debug(`Timezone set to ${await GetDeviceTimeZone()}`);
    } catch {
      this.logger.warn('Unable to get device timezone, fallback to default timezone');
    }

    const device = await GetDeviceLocaleSettings();
    await Localize.load(settings.language || device.languageCode);
    if (settings.language) {
      this.logger.debug(`Settings [Locale]/[Currency]: ${settings.language.toUpperCase()}/${settings.currency}`);
      Localize.setLocale(settings.language, settings.useSystemSeparators ? device : undefined);
    } else {
      this.logger.debug('Locale is not initialized, setting base on device settings');
      const language = Localize.setLocale(device.languageCode, device);
      CoreRepository.saveSettings({ language });
    }

    if (!settings.developerMode) SetFlagSecure(true);
    I18nManager.allowRTL(false);
  }

  /** Starts all services side by side, or the one named. */
  async initializeServices(name?: string): Promise<void> {
    try {
      const settings = CoreRepository.getSettings();
      const wanted = Object.entries(Services).filter(([key]) => !name || key === name);
      await Promise.all(wanted.map(([, service]) => 'initialize' in service && service.initialize(settings)));
    } catch (failure) {
      this.logger.error('initializeServices', failure);
      throw failure;
    }
  }

  reinstateServices(): void {
    try {
      for (const service of Object.values(Services)) if ('reinstate' in service) service.reinstate();
    } catch (failure) {
      this.logger.error('reinstateServices', failure);
      throw failure;
    }
  }

  async registerScreens(): Promise<void> {
    const { ScreenRegistry } = await loadScreens();
    for (const screen of Object.values(ScreenRegistry)) Navigation.registerComponent(screen.screenName, () => screen);
  }

  async boot(): Promise<void> {
    if (!CoreRepository.getSettings().initialized) return Navigator.startOnboarding();
    await AuthenticationService.checkLockScreen();
    await Navigator.startDefault();
    followSystemAppearance();
  }

  handleError(failure: unknown): void {
    const text = LoggerService.normalizeError(failure);
    if (undecryptable.some((part) => text.includes(part))) this.offerWipe();
    else if (text.includes(alreadyRunning)) {
      alert(ErrorMessages.appAlreadyRunningInDifferentProcess, [{ text: 'Quit', onPress: ExitApp }]);
    } else alert(text, [{ text: 'OK', onPress: ExitApp }]);

    if (text !== ErrorMessages.runningOnRootedDevice && text !== ErrorMessages.runningOnJailBrokenDevice) {
      LoggerService.logError('APP_STARTUP_ERROR', failure);
    }
  }

  private offerWipe(): void {
    alert(ErrorMessages.storageDecryptionFailed, [
      { text: 'Try again later', onPress: ExitApp },
      { text: 'Wipe Kelvo', style: 'destructive', onPress: () => this.wipeStorage() },
    ]);
  }

  wipeStorage(): void {
    const wipe = () => {
      Storage.wipe();
      ExitApp();
    };
    Prompt(
      'WARNING',
      'You are wiping Kelvo, This action cannot be undone. Are you sure?',
      [
        // Nothing else is on the screen: back to the choice that led here.
        { text: 'No', onPress: () => this.offerWipe() },
        { text: 'Yes', style: 'destructive', onPress: wipe },
      ],
      { type: 'default', cancelable: false },
    );
  }
}

/** The screens are most of the app's code, and nothing before them needs it. */
const loadScreens = () => import('#/screens/registry');

/** No screen stands behind the alert, so only its buttons close it. Its texts are fixed: a catalogue may be at fault. */
const alert = (text: string, buttons: AlertButton[]) => Alert.alert('Error', text, buttons, { cancelable: false });

export const Application = new KelvoApplication();
