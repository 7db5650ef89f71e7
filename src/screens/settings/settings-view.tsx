/**
 * The Settings tab. It only has links to the other settings screens, because its code is loaded at every start.
 */
import { Component, Fragment } from 'react';
import { ScrollView, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppConfig, AppScreens } from '#/base/constants';

import { Localize } from '#/base/localize';
import { TabHeader } from '#/screens/components/tab-header';
import { openKiplet } from '#/services/kiplets/open-kiplet';
import { KipletOrigin } from '#/services/payload/origins';
import { HorizontalLine } from '#/ui/kit/horizontal-line/horizontal-line';
import { SettingsRow } from '#/ui/kit/settings-row/settings-row';
import { styles } from './styles';

/**
 * The identifier is both the target of a row below and the value that `onRowPress` compares with,
 * so the two can't drift apart.
 */
const { support } = AppConfig.kipletIdentifiers;
const { Account, Settings } = AppScreens;

/** The rows in groups, with a line between the groups. */
const groups = [
  [
    { icon: 'IconAccount', label: 'global.accounts', target: Account.List },
    { icon: 'IconBook', label: 'global.addressBook', target: Settings.AddressBook.List },
  ],
  [
    { icon: 'IconSlider', label: 'global.general', target: Settings.General },
    { icon: 'IconActivity', label: 'global.advanced', target: Settings.Advanced },
  ],
  [
    { icon: 'IconShield', label: 'global.security', target: Settings.Security },
    { icon: 'IconToggleRight', label: 'settings.thirdPartyApps', target: Settings.ThirdPartyApps.List },
  ],
  [
    { icon: 'IconHelpCircle', label: 'setupTermOfService.questionsAndSupport', target: support },
    { icon: 'IconInfo', label: 'settings.termsAndConditions', target: Settings.TermOfUse },
  ],
] as const;

/**
 * The union of all targets in `groups`. It is derived from the rows, so a new row extends it
 * without a change here.
 */
type Target = (typeof groups)[number][number]['target'];

/**
 * The component keeps no state. Labels are stored as keys in `groups` and translated during each
 * render, because `groups` is built only once, when the module loads.
 */
export class SettingsView extends Component {
  static screenName = AppScreens.TabBar.Settings;

  /**
   * Support is a kiplet and not a screen, so it can't be pushed like the other targets. A row with
   * another kiplet as its target would need its own case here, or it would end up in
   * `Navigator.push`.
   */
  private onRowPress = (target: Target): void => {
    if (target === support) void openKiplet({ identifier: support, origin: KipletOrigin.VORN });
    else void Navigator.push(target);
  };

  /**
   * Each group is keyed by the label of its first row, so a group needs at least one row, and that
   * label must differ from the first labels of the other groups. The line is drawn above each
   * group but the first: four groups get three lines.
   */
  override render() {
    return (
      <View style={styles.container} testID="settings-tab-view">
        <TabHeader title={Localize.t('global.settings')} />
        <ScrollView contentContainerStyle={[AppStyles.listContent, styles.menu]}>
          {groups.map((rows, index) => (
            <Fragment key={rows[0].label}>
              {index > 0 ? <HorizontalLine height={1} style={styles.rule} /> : null}
              {rows.map(({ icon, label, target }) => (
                <SettingsRow
                  icon={icon}
                  key={label}
                  label={Localize.t(label)}
                  onPress={() => this.onRowPress(target)}
                />
              ))}
            </Fragment>
          ))}
        </ScrollView>
      </View>
    );
  }
}
