/**
 * A tab that loads its content when people first open it, so that the app starts faster.
 */
import type { ComponentType } from 'react';
import { View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import type { PartMissing } from '#/platform/late-parts';
import { Navigation } from '#/platform/navigation';
import { Closable } from '#/ui/kit/closable';
import { LoadFailure } from './load-failure';
import { RestartOffer } from './restart-offer';

export interface TabContentProps {
  isVisible: boolean;
  /** Changes when the theme or the language changes. */
  timestamp?: number;
}

interface State {
  isVisible: boolean;
  failure?: PartMissing;
  Content?: ComponentType<TabContentProps>;
}

/**
 * Subclasses only say what to load. Content that has loaded stays in the state and mounted while
 * the tab is hidden; it learns of that through `isVisible`.
 */
export abstract class LateTab extends Closable<Pick<TabContentProps, 'timestamp'>, State> {
  override state: State = { isVisible: false };

  /** Loads a late part of the app. */
  protected abstract load(): Promise<ComponentType<TabContentProps>>;

  override componentDidMount(): void {
    // The binding makes the navigation library call `componentDidAppear` and
    // `componentDidDisappear`. It ends when the tab closes.
    this.untilClosed(Navigation.events().bindComponent(this));
  }

  componentDidAppear(): void {
    this.setState({ isVisible: true });
    // After a failure there is still no content, so the next visit tries again by itself.
    if (!this.state.Content) void this.fetchContent();
  }

  componentDidDisappear(): void {
    this.setState({ isVisible: false });
  }

  private fetchContent = async (): Promise<void> => {
    // Removes the old failure, so that its message disappears during a new attempt.
    this.setState({ failure: undefined });
    try {
      this.setState({ Content: await this.load() });
    } catch (failure) {
      // `load` must reject with a `PartMissing`, because `render` chooses by its obstacle:
      // `unreachable` offers another attempt, anything else a restart.
      this.setState({ failure: failure as PartMissing });
    }
  };

  override render() {
    const { Content, failure, isVisible } = this.state;
    if (Content) return <Content isVisible={isVisible} timestamp={this.props.timestamp} />;
    return (
      <View style={[AppStyles.container, AppStyles.paddingHorizontalSml]}>
        {failure?.obstacle === 'unreachable' && (
          <LoadFailure label={Localize.t('errors.unableToLoadScreen')} onRetry={this.fetchContent} />
        )}
        {failure && failure.obstacle !== 'unreachable' && <RestartOffer obstacle={failure.obstacle} />}
      </View>
    );
  }
}
