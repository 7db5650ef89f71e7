/**
 * Settings for the passcode, the biometric sensor, and further protection.
 */
import { Platform } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { CanBeFlagSecure, IsFlagSecure, SetFlagSecure } from '#/base/app-utils';
import { AppScreens } from '#/base/constants';
import { BiometryType } from '#/base/enums';
import { Localize } from '#/base/localize';
import { BiometricErrors, BiometricModule } from '#/platform/modules/biometric';
import type { SettingsItem } from '#/screens/components/settings-rows';
import { askForPasscode } from '#/screens/overlays/account-key';
import { note, SettingsScreen, type SettingsSection } from '#/screens/settings/settings-screen';
import { styles } from '#/screens/settings/styles';
import { AuthenticationService } from '#/services/authentication-service';
import type { Core } from '#/storage/models/core';
import { CoreRepository } from '#/storage/repositories';
import { lockDelays } from './lock-delays';

/**
 * Holds only what has to be asked of the system. The other values on this screen come from the
 * stored settings that `sections` receives.
 */
interface State {
  biometricAvailable: boolean;
  /** `true` if the system doesn't allow screenshots of the app. */
  isFlagSecure: boolean;
}

export class SecuritySettingsView extends SettingsScreen<State> {
  static screenName = AppScreens.Settings.Security;

  protected readonly testID = 'security-settings-view';
  protected title = () => Localize.t('settings.securitySetting');
  override state: State = { biometricAvailable: false, isFlagSecure: false };

  /**
   * Both questions are answered later, so the screen first appears with the initial state: the
   * biometric switch disabled and its note visible.
   */
  override componentDidMount(): void {
    super.componentDidMount();
    void this.readFlagSecure();
    // A rejection means that there is no usable sensor. It is swallowed on purpose, because
    // `biometricAvailable` is already `false`.
    BiometricModule.isSensorAvailable().then(
      () => this.setState({ biometricAvailable: true }),
      () => {},
    );
  }

  /**
   * Asks the system instead of trusting the last press on the switch, so the switch shows what is
   * really in force.
   */
  private async readFlagSecure(): Promise<void> {
    this.setState({ isFlagSecure: await IsFlagSecure() });
  }

  /** Only lasts until the next start. */
  private onFlagSecureToggle = (isOn: boolean): void => {
    SetFlagSecure(isOn);
    void this.readFlagSecure();
  };

  /**
   * The picker calls `onSelect` after it has closed, so the setting is saved when this screen is
   * visible again. The values are minutes: choosing 4 hours saves 240.
   */
  private showLogoutTimePicker = (): void => {
    Navigator.push(AppScreens.Global.Picker, {
      title: Localize.t('global.autoLock'),
      description: Localize.t('settings.autoLockAfter'),
      items: lockDelays(),
      selected: CoreRepository.getSettings().minutesAutoLock,
      onSelect: ({ value }: { value: number }) => CoreRepository.saveSettings({ minutesAutoLock: value }),
    });
  };

  private onBiometricEnableChange = async (isOn: boolean): Promise<void> => {
    // Turning the sensor on and turning it off both need the passcode. Without it nothing is
    // saved, and the stored method stays as it was.
    if (!(await askForPasscode(Localize.t('settings.biometricAuthentication')))) return;
    if (isOn) await this.enableBiometricAuthentication();
    else CoreRepository.saveSettings({ biometricMethod: BiometryType.None });
  };

  /**
   * Saves the method only after the sensor is found available, the key has been renewed and people
   * have authenticated, in this order. If any step fails, the stored method remains unchanged.
   */
  private async enableBiometricAuthentication(): Promise<void> {
    try {
      // Asked again although the screen already did so when it mounted, because the sensor may
      // have become unavailable since then.
      await BiometricModule.isSensorAvailable();
      await BiometricModule.refreshAuthenticationKey();
    } catch {
      Prompt(Localize.t('global.error'), Localize.t('global.biometricIsNotAvailable'));
      return;
    }
    // Kept before the wait, so that the checks below look at the same `presence` that held when
    // people started, even if the service has another one by then.
    const { presence } = AuthenticationService;
    try {
      const biometricMethod = await BiometricModule.authenticate(Localize.t('global.authenticate'));
      // If `presence` has ended during the authentication, its result no longer counts and isn't
      // saved.
      if (presence.aborted) return;
      CoreRepository.saveSettings({ biometricMethod });
    } catch (failure) {
      const isGivenUp = failure instanceof Error && failure.name === BiometricErrors.ERROR_USER_CANCEL;
      // People who cancel know what they did, so they get no error. Neither is one shown once
      // `presence` has ended.
      if (isGivenUp || presence.aborted) return;
      Prompt(Localize.t('global.invalidAuth'), Localize.t('global.invalidBiometryAuth'));
    }
  }

  /**
   * Builds the rows anew from the given settings and the state. A note that doesn't apply leaves
   * `false` in its place among the rows. A stored delay that isn't among `lockDelays` leaves the
   * value of its row undefined, while 60 gives the title with 1 hour.
   */
  protected sections(core: Core): SettingsSection[] {
    const { biometricAvailable } = this.state;
    return [
      {
        title: Localize.t('global.authentication'),
        rows: [
          {
            label: Localize.t('settings.changePasscode'),
            onPress: () => Navigator.push(AppScreens.Settings.ChangePasscode),
          },
          {
            label: Localize.t('global.autoLock'),
            value: lockDelays().find(({ value }) => value === core.minutesAutoLock)?.title,
            onPress: this.showLogoutTimePicker,
          },
          {
            label: Localize.t('settings.biometricAuthentication'),
            checked: core.biometricMethod !== BiometryType.None,
            isDisabled: !biometricAvailable,
            onChange: this.onBiometricEnableChange,
            style: !biometricAvailable && styles.unlined,
          },
          !biometricAvailable && note('neutral', Localize.t('settings.biometricUnavailableDescription')),
        ],
      },
      {
        title: Localize.t('settings.additionalSecurity'),
        rows: [
          {
            label: Localize.t('settings.eraseData'),
            checked: core.purgeOnBruteForce,
            onChange: (purgeOnBruteForce) => CoreRepository.saveSettings({ purgeOnBruteForce }),
            meaning: Localize.t('settings.eraseDataDescription'),
            style: styles.unlined,
          },
          note('error', Localize.t('settings.eraseDataDescription')),
        ],
      },
      {
        title: Localize.t('global.other'),
        rows: [
          {
            label: Localize.t('settings.hideBalance'),
            checked: core.discreetMode,
            onChange: (discreetMode) => CoreRepository.saveSettings({ discreetMode }),
          },
          ...(Platform.OS === 'android' ? this.screenshotRows(core) : []),
        ],
      },
    ];
  }

  /**
   * Only used on Android. The switch is disabled in developer mode and also where blocking isn't
   * possible.
   */
  private screenshotRows({ developerMode }: Core): SettingsItem[] {
    // Where screenshots can't be blocked at all, the developer mode isn't the reason.
    const isSuspended = developerMode && CanBeFlagSecure();
    // The note blames the developer mode, so it appears only if blocking would work otherwise.
    // With developer mode on and `CanBeFlagSecure()` false, the switch is disabled but there is no
    // note.
    return [
      {
        label: Localize.t('settings.blockTakingScreenshots'),
        checked: this.state.isFlagSecure,
        isDisabled: developerMode || !CanBeFlagSecure(),
        onChange: this.onFlagSecureToggle,
        style: isSuspended && styles.unlined,
      },
      isSuspended && note('error', Localize.t('settings.blockingTakingScreenShotsIsDisabled')),
    ];
  }
}
