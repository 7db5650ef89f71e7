/**
 * The start-up chain: opens the database, applies the user's settings, starts the services, registers the screens and
 * shows the first one. Every failure on the way ends in one alert.
 */

import { Alert, type AlertButton, I18nManager, Platform } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { NavigationService } from '#/app/navigation/navigation-service';
import { Navigator } from '#/app/navigation/navigator';
import { followSystemAppearance } from '#/app/state/system-appearance';
import { StyleService } from '#/app/theme';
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
import { Texts } from '#/base/localize/texts';
import { LoggerService } from '#/base/logger';
import { settings as deployment } from '#/base/settings';
import { helpful } from '#/base/within';
import { dialogs } from '#/platform/dialogs';
import { quietMoment } from '#/platform/interactions';
import { loadLateParts, showLoadingWith, whileLoading } from '#/platform/late-parts';
import type { DeviceLocaleSettings } from '#/platform/modules/device-utils';
import { Navigation } from '#/platform/navigation';
import { configureShare } from '#/platform/share';
import { configureWebView } from '#/platform/web-view';
import { Storage } from '#/storage/database/storage';
import type { Core } from '#/storage/models/core';
import { CoreRepository } from '#/storage/repositories';
import { Vault } from '#/storage/vault';

/**
 * Parts of the database's error messages. It sends the first two when its key is missing or wrong, and the last one
 * when another tab uses it.
 */
const undecryptable = ['Could not decrypt data', 'Could not decrypt bytes'];
const alreadyRunning = 'Encrypted interprocess sharing is currently unsupported';

/**
 * The milliseconds between the first screen and the work that it doesn't need. In the first run, people need the next
 * screens soon. The tabs still ask servers for their content, and what people open there is loaded at once.
 */
const AFTER_ONBOARDING = 100;
/** On a slow line or phone, the content of the tabs takes longer, too, so it gets as long as the start has taken. */
const afterTabs = () => Math.min(Math.max(performance.now(), 1000), 5000);

/** The functions that a service can have. */
interface Service {
  initialize?(settings: Core): Promise<void>;
  reinstate?(): void;
}

class KelvoApplication {
  private readonly storage = new Storage();
  private readonly logger = LoggerService.createLogger('App');
  /**
   * `true` after the first successful start. A later launch in this process only applies the settings and resets the
   * services.
   */
  private initialized = false;
  /** The services that have been started. */
  private readonly services: Service[] = [];
  /** Resolves when the services, the lock and the tabs are ready. `undefined` until they are needed. */
  private home?: Promise<void>;

  /** Does everything that is possible before the storage is open. */
  prepare(): void {
    configureWebView({ relayUrl: deployment.webViewRelayUrl });
    configureShare(() => ({
      share: Texts.t('global.share'),
      close: Texts.t('global.close'),
      copy: Texts.t('global.copy'),
      notCopied: Texts.t('global.noAccessToClipboard'),
    }));
    showLoadingWith(() => dialogs.progress(Texts.t('global.loading')));
    Navigation.prepare();
  }

  run(): void {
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
        await this.initializeStorage();
        await this.configure();
        await this.initializeServices({ StyleService, NavigationService });
        await this.registerScreens();
      }
      this.initialized = true;
      await this.boot();
    } catch (failure) {
      this.handleError(failure);
    }
  }

  /** Throws on a device whose own protection has been removed. */
  async checkup(): Promise<void> {
    if (await IsDeviceRooted()) throw new Error(ErrorMessages.runningOnRootedDevice);
    if (await IsDeviceJailBroken()) throw new Error(ErrorMessages.runningOnJailBrokenDevice);
    // On iOS the vault remains when the app is deleted. Without its database, the content of an earlier installation is
    // useless.
    if (Platform.OS === 'ios' && !Storage.isDataStoreFileExist() && (await Vault.isStorageEncryptionKeyExist())) {
      await Vault.clearStorage();
    }
  }

  initializeStorage(): Promise<void> {
    return this.storage.initialize();
  }

  /** Applies the language, the number separators and the display settings. */
  async configure(): Promise<void> {
    const settings = CoreRepository.getSettings();
    const device = await GetDeviceLocaleSettings();
    if (settings.initialized && settings.language) {
      this.logger.debug(`Settings [Locale]/[Currency]: ${settings.language.toUpperCase()}/${settings.currency}`);
      await this.speak(settings.language, device);
    } else {
      // Until people choose a language, the settings say English, or nothing if they come from an early release. The
      // app then uses the language of the device.
      this.logger.debug('Locale is not initialized, setting base on device settings');
      const language = await this.speak(device.locale, device);
      if (language !== settings.language) CoreRepository.saveSettings({ language });
    }

    if (!settings.developerMode) SetFlagSecure(true);
    I18nManager.allowRTL(false);
  }

  /** Returns the code of the language. Until its texts arrive on a slow line, people can use the app in English. */
  private async speak(code: string, device: DeviceLocaleSettings): Promise<string> {
    const texts = Texts.setLocale(code, CoreRepository.getSettings().useSystemSeparators ? device : undefined);
    await whileLoading(helpful(texts)).catch(() => void texts.then(() => Navigator.reRender()));
    return Texts.resolveLocale(code);
  }

  /** Starts the services side by side. Skips those that have been started before. */
  async initializeServices(services: object): Promise<void> {
    const fresh = Object.values<Service>({ ...services }).filter((service) => !this.services.includes(service));
    try {
      const settings = CoreRepository.getSettings();
      await Promise.all(
        fresh.map(async (service) => {
          await service.initialize?.(settings);
          this.services.push(service);
        }),
      );
    } catch (failure) {
      this.logger.error('initializeServices', failure);
      throw failure;
    }
  }

  reinstateServices(): void {
    try {
      for (const service of this.services) service.reinstate?.();
    } catch (failure) {
      this.logger.error('reinstateServices', failure);
      throw failure;
    }
  }

  async registerScreens(): Promise<void> {
    const { registerFirstScreens, registerNextScreens, registerMoreScreens } = await loadScreens();
    registerFirstScreens();
    Navigation.registerMore(async () => {
      await this.prepareHome();
      await registerNextScreens();
    }, registerMoreScreens);
  }

  /** Prepares everything that people see after the first run: the services, the lock and the tabs. */
  private prepareHome(): Promise<void> {
    this.home ??= Promise.all([loadServices(), loadScreens()])
      .then(([{ Services }, { registerHomeScreens }]) =>
        Promise.all([this.initializeServices(Services), registerHomeScreens()]),
      )
      .then(() => {})
      .catch((failure) => {
        this.home = undefined;
        throw failure;
      });
    return this.home;
  }

  async boot(): Promise<void> {
    const { initialized } = CoreRepository.getSettings();
    if (initialized) {
      await this.prepareHome();
      const { Services } = await loadServices();
      await Services.AuthenticationService.checkLockScreen();
      await Navigator.startDefault();
    } else await Navigator.startOnboarding();
    followSystemAppearance();
    setTimeout(() => this.catchUp(), initialized ? afterTabs() : AFTER_ONBOARDING);
  }

  /** Does the work that the first screen doesn't need. */
  private async catchUp(): Promise<void> {
    await quietMoment();
    // A failure is only logged here. Opening a screen that is missing tries again, and shows the failure.
    const loading = Navigation.loadMore().catch((failure) =>
      this.logger.warn('The other screens did not arrive', failure),
    );
    try {
      // This is only for the log. Dates follow the time zone of the device by themselves.
      this.logger.debug(`Timezone set to ${await GetDeviceTimeZone()}`);
    } catch {
      this.logger.warn('Unable to get device timezone, fallback to default timezone');
    }
    // Waits, because the check below needs the processor, and those screens need it first.
    await loading;
    await quietMoment();
    void loadLateParts();
    try {
      this.storage.dataStore?.check();
    } catch (failure) {
      this.handleError(failure);
    }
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
        // Asks the question before this one again, because nothing else is on the screen.
        { text: 'No', onPress: () => this.offerWipe() },
        { text: 'Yes', style: 'destructive', onPress: wipe },
      ],
      { type: 'default', cancelable: false },
    );
  }
}

/** Replaces the browser's error for a part of the app that didn't arrive, because people wouldn't understand it. */
const arriving = <Part>(part: Promise<Part>): Promise<Part> =>
  part.catch((cause: unknown) => {
    throw cause instanceof TypeError ? new Error(ErrorMessages.partMissing, { cause }) : cause;
  });

const loadScreens = () => arriving(import('#/screens/registry'));
const loadServices = () => arriving(import('#/services/registry'));

/**
 * Shows an alert that only its buttons can close, because there is no screen behind it. Its texts aren't translated,
 * because a catalogue may have caused the error.
 */
const alert = (text: string, buttons: AlertButton[]) => Alert.alert('Error', text, buttons, { cancelable: false });

export const Application = new KelvoApplication();
