/**
 * A tab whose content arrives when it is first opened: no start waits for it.
 */
import { Component, type ComponentType } from 'react';
import { View } from 'react-native';
import { Toast } from '#/app/dialogs';
import { AppStyles } from '#/app/theme';
import { ErrorMessages } from '#/base/constants';
import { Navigation } from '#/platform/navigation';

export interface TabContentProps {
  isVisible: boolean;
  /** Changes with the theme and the language. */
  timestamp?: number;
}

interface State {
  isVisible: boolean;
  Content?: ComponentType<TabContentProps>;
}

export abstract class LateTab extends Component<Pick<TabContentProps, 'timestamp'>, State> {
  override state: State = { isVisible: false };
  private binding?: { remove(): void };

  protected abstract load(): Promise<ComponentType<TabContentProps>>;

  override componentDidMount(): void {
    this.binding = Navigation.events().bindComponent(this);
  }

  override componentWillUnmount(): void {
    this.binding?.remove();
  }

  componentDidAppear(): void {
    this.setState({ isVisible: true });
    if (!this.state.Content) void this.fetchContent();
  }

  componentDidDisappear(): void {
    this.setState({ isVisible: false });
  }

  private async fetchContent(): Promise<void> {
    try {
      this.setState({ Content: await this.load() });
    } catch {
      Toast(ErrorMessages.partMissing);
    }
  }

  override render() {
    const { Content, isVisible } = this.state;
    if (!Content) return <View style={AppStyles.container} />;
    return <Content isVisible={isVisible} timestamp={this.props.timestamp} />;
  }
}
