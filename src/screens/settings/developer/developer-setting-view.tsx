/**
 * Settings for the developers of the app.
 */
import { Toast } from '#/app/dialogs';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { Preferences } from '#/base/preferences';
import { note, SettingsScreen, type SettingsSection } from '#/screens/settings/settings-screen';
import { styles } from '#/screens/settings/styles';
import { ResolverService } from '#/services/resolver-service';

/**
 * Shows one stored preference as a switch and offers a button that clears the resolver's cache.
 * The preference is read after mounting and copied into the state, from which `sections` builds
 * the switch. A change goes the other way: it is stored first and shown afterwards. Failures of
 * both actions are logged.
 */
const { EXPERIMENTAL_SIMPLICITY_UI } = Preferences.keys;
const logger = LoggerService.createLogger('DeveloperSetting');

export class DeveloperSettingView extends SettingsScreen<{ experimentalSimplicityUI: boolean }> {
  static screenName = AppScreens.Settings.DeveloperSettings;

  protected readonly testID = 'developer-settings-view';
  protected title = () => Localize.t('settings.developerSettings');
  /**
   * The switch shows as off until the stored value has been read.
   */
  override state = { experimentalSimplicityUI: false };

  /**
   * The base class has its own work to do on mounting, so its method must still be called. The
   * reading isn't awaited, and the page appears without it.
   */
  override componentDidMount(): void {
    super.componentDidMount();
    void this.readPreference();
  }

  /**
   * Preferences are kept as text, so the value is compared with `'true'`. Any other value shows as
   * off.
   */
  private async readPreference(): Promise<void> {
    const value = await Preferences.get(EXPERIMENTAL_SIMPLICITY_UI);
    this.setState({ experimentalSimplicityUI: value === 'true' });
  }

  /**
   * `String(isOn)` writes the `'true'` or `'false'` that `readPreference` expects. The state
   * follows only after the value is stored, so if storing fails, the switch keeps its old
   * position.
   */
  private onExperimentalUIChangeRequest = async (isOn: boolean): Promise<void> => {
    try {
      await Preferences.set(EXPERIMENTAL_SIMPLICITY_UI, String(isOn));
      this.setState({ experimentalSimplicityUI: isOn });
    } catch (failure) {
      logger.error('The preference was not kept', failure);
    }
  };

  /**
   * The toast waits for the cache to be cleared, so it doesn't appear if that fails.
   */
  private clearResolverCache = async (): Promise<void> => {
    try {
      await ResolverService.clearCache();
      Toast(Localize.t('settings.cacheClearedSuccessfully'));
    } catch (failure) {
      logger.error('clearCache', failure);
    }
  };

  /**
   * The switch takes its value from the state, so the `setState` calls above are what moves it.
   */
  protected sections(): SettingsSection[] {
    return [
      {
        title: Localize.t('settings.experimental'),
        rows: [
          {
            label: Localize.t('settings.experimentalSimplicityUi'),
            checked: this.state.experimentalSimplicityUI,
            onChange: this.onExperimentalUIChangeRequest,
          },
        ],
      },
      {
        title: Localize.t('settings.cache'),
        rows: [
          { label: Localize.t('settings.clearResolverCache'), onPress: this.clearResolverCache, style: styles.unlined },
          note('error', Localize.t('settings.restartRequired')),
        ],
      },
    ];
  }
}
