import { Component } from 'react';
import { View } from 'react-native';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { Header } from '#/ui/kit/header/header';
import { styles } from './styles';

export class KipletsView extends Component {
  static screenName = AppScreens.TabBar.Kiplets;

  override render() {
    return (
      <View style={styles.container} testID="kiplets-tab-view">
        <Header leftComponent={{ text: Localize.t('global.kiplets') }} placement="left" />
      </View>
    );
  }
}
