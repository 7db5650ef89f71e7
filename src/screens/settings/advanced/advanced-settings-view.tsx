/**
 * Settings that few people need: networks, push registration, the app's version, and tools for finding errors.
 */
import { Text } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { GetAppReadableVersion, GetAppVersionCode } from '#/base/app-utils';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { SettingsScreen, type SettingsSection } from '#/screens/settings/settings-screen';
import type { Core } from '#/storage/models/core';
import { ProfileRepository } from '#/storage/repositories';
import { MultiPressDetector, SettingsRow } from '#/ui/kit';
import { onDeveloperModeChangeRequest } from './developer-mode';
import { reRegisterPushToken } from './push-registration';

/**
 * Describes a settings page as data: `sections` turns the stored settings into titled groups of
 * rows, and the inherited screen does the rest. Rows either push another screen, open an overlay
 * or hand over to a function of a neighbouring file, so hardly any logic lives here. The developer
 * mode decides two things: whether its switch is on, and whether pressing the version leads to the
 * developer settings.
 */
const { Settings, Overlay } = AppScreens;

export class AdvancedSettingsView extends SettingsScreen {
  static screenName = Settings.Advanced;

  protected readonly testID = 'advanced-settings-view';
  protected title = () => Localize.t('global.advanced');

  /**
   * The overlay gets the version code, not the readable version that the row shows.
   */
  private showChangeLog = (): void => {
    Navigator.showOverlay(Overlay.ChangeLog, { version: GetAppVersionCode() });
  };

  /**
   * `developerMode` comes from the argument instead of being read from the repository here, so the
   * switch and the version row agree within one call.
   */
  protected sections({ developerMode }: Core): SettingsSection[] {
    // Built once and used in both branches below, so the text stays selectable and keeps its
    // `testID` whether or not it is wrapped in the press detector.
    const version = (
      <Text selectable style={[AppStyles.p, AppStyles.colorGrey]} testID="version">
        {GetAppReadableVersion()}
      </Text>
    );
    // A row is either a plain description or a finished element. The version needs an element
    // because of its nested press detector, and as a member of an array it needs a `key`. A
    // missing profile or device UUID gives an empty code, not an error.
    return [
      {
        title: Localize.t('global.networks'),
        rows: [{ label: Localize.t('settings.networkSettings'), onPress: () => Navigator.push(Settings.Network.List) }],
      },
      {
        title: Localize.t('settings.pushNotifications'),
        rows: [{ label: Localize.t('settings.reRegisterForPushNotifications'), onPress: reRegisterPushToken }],
      },
      {
        title: Localize.t('settings.releaseInformation'),
        rows: [
          <SettingsRow key="version" label={Localize.t('global.version')}>
            {developerMode ? (
              <MultiPressDetector onMultiPress={() => Navigator.push(Settings.DeveloperSettings)} pressThreshold={3}>
                {version}
              </MultiPressDetector>
            ) : (
              version
            )}
          </SettingsRow>,
          { label: Localize.t('settings.viewChangeLog'), onPress: this.showChangeLog },
          { label: Localize.t('settings.credits'), onPress: () => Navigator.push(Settings.Credits) },
        ],
      },
      {
        title: Localize.t('global.debug'),
        rows: [
          {
            label: Localize.t('global.deviceUUID'),
            code: ProfileRepository.getProfile()?.deviceUUID?.toUpperCase() ?? '',
          },
          {
            label: Localize.t('settings.developerMode'),
            checked: developerMode,
            onChange: onDeveloperModeChangeRequest,
          },
          { label: Localize.t('settings.sessionLog'), onPress: () => Navigator.push(Settings.SessionLog) },
        ],
      },
    ];
  }
}
