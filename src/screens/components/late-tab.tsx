/**
 * A tab that loads its content when people first open it, so that the app starts faster.
 */
import { Component, type ComponentType } from 'react';
import { View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { Navigation } from '#/platform/navigation';
import { LoadFailure } from './load-failure';

export interface TabContentProps {
  isVisible: boolean;
  /** Changes when the theme or the language changes. */
  timestamp?: number;
}

interface State {
  isVisible: boolean;
  hasFailed: boolean;
  Content?: ComponentType<TabContentProps>;
}

export abstract class LateTab extends Component<Pick<TabContentProps, 'timestamp'>, State> {
  override state: State = { isVisible: false, hasFailed: false };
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

  private fetchContent = async (): Promise<void> => {
    this.setState({ hasFailed: false });
    try {
      this.setState({ Content: await this.load() });
    } catch {
      this.setState({ hasFailed: true });
    }
  };

  override render() {
    const { Content, hasFailed, isVisible } = this.state;
    if (Content) return <Content isVisible={isVisible} timestamp={this.props.timestamp} />;
    return (
      <View style={[AppStyles.container, AppStyles.paddingHorizontalSml]}>
        {hasFailed ? <LoadFailure label={Localize.t('errors.unableToLoadScreen')} onRetry={this.fetchContent} /> : null}
      </View>
    );
  }
}
