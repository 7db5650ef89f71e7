import { Component } from 'react';
import { View } from 'react-native';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { Header } from '#/ui/kit/header/header';
import { styles } from './styles';

export class SettingsView extends Component {
  static screenName = AppScreens.TabBar.Settings;

  override render() {
    return (
      <View style={styles.container} testID="settings-tab-view">
        <Header leftComponent={{ text: Localize.t('global.settings') }} placement="left" />
      </View>
    );
  }
}
