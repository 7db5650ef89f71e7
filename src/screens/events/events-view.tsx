/**
 * The second tab. What it shows arrives when it is first opened: no start waits for it.
 */
import { Component, type ComponentType } from 'react';
import { View } from 'react-native';
import { Toast } from '#/app/dialogs';
import { AppStyles } from '#/app/theme';
import { AppScreens, ErrorMessages } from '#/base/constants';
import { Navigation } from '#/platform/navigation';
import type { EventsTabProps } from './events-tab';

interface State {
  isVisible: boolean;
  Tab?: ComponentType<EventsTabProps>;
}

export class EventsView extends Component<Pick<EventsTabProps, 'timestamp'>, State> {
  static screenName = AppScreens.TabBar.Events;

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
    if (!this.state.Tab) void this.load();
  }

  componentDidDisappear(): void {
    this.setState({ isVisible: false });
  }

  private async load(): Promise<void> {
    try {
      const { EventsTab } = await import('./events-tab');
      this.setState({ Tab: EventsTab });
    } catch {
      Toast(ErrorMessages.partMissing);
    }
  }

  override render() {
    const { Tab, isVisible } = this.state;
    return Tab ? <Tab isVisible={isVisible} timestamp={this.props.timestamp} /> : <View style={AppStyles.container} />;
  }
}
