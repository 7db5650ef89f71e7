/**
 * Stands where the tab bar wants a screen and nobody ever sees one.
 */
import { Component } from 'react';
import { View } from 'react-native';
import { AppScreens } from '#/base/constants';

export class PlaceholderView extends Component {
  static screenName = AppScreens.Global.Placeholder;

  override render() {
    return <View />;
  }
}
