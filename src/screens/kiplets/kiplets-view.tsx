/**
 * The fourth tab. What it shows arrives when it is first opened: no start waits for it.
 */
import { Component, type ComponentType } from 'react';
import { View } from 'react-native';
import { Toast } from '#/app/dialogs';
import { AppScreens, ErrorMessages } from '#/base/constants';
import { Navigation } from '#/platform/navigation';
import type { DirectoryProps } from './directory/directory';
import { styles } from './styles';

interface State {
  isVisible: boolean;
  Directory?: ComponentType<DirectoryProps>;
}

export class KipletsView extends Component<Pick<DirectoryProps, 'timestamp'>, State> {
  static screenName = AppScreens.TabBar.Kiplets;

  override state: State = { isVisible: false };
  private binding?: { remove(): void };

  override componentDidMount(): void {
    this.binding = Navigation.events().bindComponent(this);
  }

  override componentWillUnmount(): void {
    this.binding?.remove();
  }

  componentDidAppear(): void {
    this.setState({ isVisible: true });
    if (!this.state.Directory) void this.load();
  }

  componentDidDisappear(): void {
    this.setState({ isVisible: false });
  }

  private async load(): Promise<void> {
    try {
      const { Directory } = await import('./directory/directory');
      this.setState({ Directory });
    } catch {
      Toast(ErrorMessages.partMissing);
    }
  }

  override render() {
    const { Directory, isVisible } = this.state;
    return (
      <View style={styles.container} testID="kiplets-tab-view">
        {Directory ? <Directory isVisible={isVisible} timestamp={this.props.timestamp} /> : null}
      </View>
    );
  }
}
