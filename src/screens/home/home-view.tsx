import { Component } from 'react';
import { View } from 'react-native';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { Header } from '#/ui/kit/header/header';
import { styles } from './styles';

export class HomeView extends Component {
  static screenName = AppScreens.TabBar.Home;

  override render() {
    return (
      <View style={styles.container} testID="home-tab-view">
        <Header leftComponent={{ text: Localize.t('global.home') }} placement="left" />
      </View>
    );
  }
}
