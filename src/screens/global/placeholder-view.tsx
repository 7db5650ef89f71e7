/**
 * An empty screen for the tab in the middle. That tab is only a button, but the tab bar needs a screen for each tab.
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
