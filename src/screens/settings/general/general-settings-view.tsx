/**
 * Settings for the theme, the language, and what the app shows. Changes apply at once.
 */
import { Appearance } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { tellMissingPart } from '#/app/dialogs/missing-part';
import { Navigator } from '#/app/navigation/navigator';
import { StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { GetDeviceLocaleSettings } from '#/base/device';
import { Localize } from '#/base/localize';
import { addLettersOfAllLanguages } from '#/platform/fonts/letters';
import { findObstacle, whileLoading } from '#/platform/late-parts';
import { SettingsScreen, type SettingsSection } from '#/screens/settings/settings-screen';
import { styles } from '#/screens/settings/styles';
import type { Core } from '#/storage/models/core';
import { CoreRepository } from '#/storage/repositories';
import { languageItems } from './language-items';
import { ThemeChoice } from './theme-choice';

/**
 * Builds one section of rows from the stored settings and writes each change back to the
 * repository. Simple switches need nothing more, and the other settings also have to reach a
 * running part of the app: the theme goes through `StyleService`, and the language and separators
 * through `Localize`, followed by a new render. Several handlers wait for something slow. They
 * save first and read the repository again afterwards, so that the latest choice wins.
 */
type Flag = 'hideAdvisoryTransactions' | 'hideServiceFeeTransactions' | 'hapticFeedback' | 'showReservePanel';

/**
 * Gives `undefined` for a code that isn't in the list of locales, and the language row then has no
 * value.
 */
const nameOf = (language: string) => Localize.getLocales().find(({ code }) => code === language)?.nameLocal;

export class GeneralSettingsView extends SettingsScreen {
  static screenName = AppScreens.Settings.General;

  protected readonly testID = 'general-settings-view';
  protected title = () => Localize.t('settings.generalSettings');

  /** If the theme follows the system, the stored theme is the one for dark mode. */
  private changeTheme = async (theme: string): Promise<void> => {
    const { themeAutoSwitch } = CoreRepository.getSettings();
    // While the theme follows the system, `light` isn't stored, because it would replace the theme
    // chosen for dark mode.
    if (!themeAutoSwitch || theme !== 'light') CoreRepository.saveSettings({ theme });
    // The chosen dark theme is already stored at this point, but the system is in light mode.
    // People are told that it will show later, and the current look stays.
    if (themeAutoSwitch && theme !== 'light' && Appearance.getColorScheme() === 'light') {
      Prompt(Localize.t('global.info'), Localize.t('settings.notChangingYetBecauseLightMode'), [
        { text: Localize.t('global.ok') },
      ]);
      return;
    }
    // The styles are made from the stored settings, so the theme has to be saved before this. The
    // screens are switched in the next frame, when the new styles are ready.
    await StyleService.initialize(CoreRepository.getSettings());
    requestAnimationFrame(() => Navigator.switchTheme());
  };

  /**
   * If the stored theme and the system disagree, the look is changed before the switch is saved.
   * With a stored `light` and a dark system, `disagrees` is true and `changeTheme('dark')` runs
   * under the old setting, so it stores and applies the dark theme at once. A system without a
   * preference never disagrees, and turning the switch off only saves it.
   */
  private themeAutoSwitch = async (isOn: boolean): Promise<void> => {
    const system = Appearance.getColorScheme();
    const isLight = CoreRepository.getSettings().theme.toLowerCase() === 'light';
    const disagrees = isLight ? system === 'dark' : system === 'light';
    if (isOn && disagrees) await this.changeTheme(isLight ? 'dark' : 'light');
    CoreRepository.saveSettings({ themeAutoSwitch: isOn });
  };

  private showLanguagePicker = (): void => {
    // Each language is listed by its name in its own script, so letters beyond those of the
    // current language are needed before the list opens.
    addLettersOfAllLanguages();
    const items = languageItems();
    const { language } = CoreRepository.getSettings();
    Navigator.push(AppScreens.Global.Picker, {
      title: Localize.t('global.language'),
      description: Localize.t('settings.selectLanguage'),
      items,
      // The stored code may come from the device, and differ from the one in the list for the same language.
      selected: items.find(({ title }) => title === nameOf(language))?.value,
      onSelect: this.onLanguageSelected,
    });
  };

  private onLanguageSelected = async ({ value }: { value: string }): Promise<void> => {
    // Saved before the texts arrive, so that the check below can tell whether this is still the
    // wanted language.
    CoreRepository.saveSettings({ language: value });
    // People are told below if the texts are late. When they arrive, they are still used.
    const change = Localize.setLocale(value).then(() => Navigator.reRender());
    // A failure is ignored here, because the comparison below finds out whether the texts are in
    // use, whatever the reason.
    await whileLoading(change).catch(() => {});
    // If people choose another language during the wait, the stored value differs and this call
    // stays silent. Otherwise they are told only if the locale still isn't the chosen one.
    const isWanted = CoreRepository.getSettings().language === value;
    if (isWanted && Localize.getCurrentLocale() !== value) tellMissingPart(await findObstacle());
  };

  private showCurrencyPicker = (): void => {
    Navigator.push(AppScreens.Modal.CurrencyPicker, {
      selected: CoreRepository.getSettings().currency,
      onSelect: (currency) => CoreRepository.saveSettings({ currency }),
    });
  };

  /**
   * The new value is saved before the device is asked, and the stored value decides afterwards. If
   * people turn the switch on and off again quickly, both calls end with `undefined`, and the
   * separators of the device aren't used.
   */
  private onSystemSeparatorChange = async (useSystemSeparators: boolean): Promise<void> => {
    CoreRepository.saveSettings({ useSystemSeparators });
    const device = await GetDeviceLocaleSettings();
    // People may have changed the setting again while the device was answering.
    Localize.setSettings(CoreRepository.getSettings().useSystemSeparators ? device : undefined);
    Navigator.reRender();
  };

  protected sections(core: Core): SettingsSection[] {
    // Makes a switch whose name is both the field that is read and the key that is saved. The type
    // `Flag` limits it to settings that need no further step after saving.
    const flag = (name: Flag, label: string) => ({
      label,
      checked: core[name],
      onChange: (isOn: boolean) => CoreRepository.saveSettings({ [name]: isOn }),
    });
    // `isDarkOnly` takes the same value as the switch above the themes, so `light` disappears from
    // the choice while the theme follows the system.
    return [
      {
        title: Localize.t('global.theme'),
        rows: [
          {
            label: Localize.t('settings.themeAutoSwitch'),
            checked: core.themeAutoSwitch,
            onChange: this.themeAutoSwitch,
            style: styles.unlined,
          },
          <ThemeChoice chosen={core.theme} isDarkOnly={core.themeAutoSwitch} key="theme" onChoose={this.changeTheme} />,
          { label: Localize.t('global.language'), value: nameOf(core.language), onPress: this.showLanguagePicker },
          { label: Localize.t('global.currency'), value: core.currency, onPress: this.showCurrencyPicker },
          flag('hideAdvisoryTransactions', Localize.t('settings.hideAdvisoryTransactions')),
          flag('hideServiceFeeTransactions', Localize.t('settings.hideServiceFeeTransactions')),
          flag('hapticFeedback', Localize.t('settings.hapticFeedback')),
          {
            label: Localize.t('settings.useSystemSeparators'),
            checked: core.useSystemSeparators,
            onChange: this.onSystemSeparatorChange,
          },
          flag('showReservePanel', Localize.t('settings.showReserveValue')),
        ],
      },
    ];
  }
}
