import { Component } from 'react';
import { View } from 'react-native';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { Header } from '#/ui/kit/header/header';
import { styles } from './styles';

export class EventsView extends Component {
  static screenName = AppScreens.TabBar.Events;

  override render() {
    return (
      <View style={styles.container} testID="events-tab-view">
        <Header leftComponent={{ text: Localize.t('global.events') }} placement="left" />
      </View>
    );
  }
}
