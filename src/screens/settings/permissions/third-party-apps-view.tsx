/**
 * The apps of others that may send something to this wallet.
 */
import { FlatList, RefreshControl, Text, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { needed } from '#/base/within';
import { afterInteractions } from '#/platform/interactions';
import { Navigation, type Options } from '#/platform/navigation';
import { Frame } from '#/screens/components/frame';
import { styles } from '#/screens/settings/styles';
import type { ThirdPartyApp } from '#/services/backend-replies';
import { BackendService } from '#/services/backend-service';
import { Avatar, EmptyState, HorizontalLine, Icon, ListRow } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import type { EditThirdPartyAppProps } from './edit-third-party-app-view';

/**
 * The two fields are independent: a list can be on screen while a new one is loading, and loading
 * can end without any list.
 */
interface State {
  isLoading: boolean;
  /** `undefined` until the first answer. */
  thirdPartyApps?: ThirdPartyApp[];
}

const logger = LoggerService.createLogger('ThirdPartyApps');

export class ThirdPartyAppsView extends Closable<object, State> {
  static screenName = AppScreens.Settings.ThirdPartyApps.List;
  static options: Options = { bottomTabs: { visible: false } };

  override state: State = { isLoading: true };

  /**
   * Without this binding `componentDidAppear` wouldn't be called, and the list would never be
   * fetched.
   */
  override componentDidMount(): void {
    this.untilClosed(Navigation.events().bindComponent(this));
  }

  /**
   * Fetches when the screen appears rather than when it mounts, so the list can be renewed when
   * people come back from an app's page. `isLoading` isn't set again here, so a list that is
   * already shown stays without a spinner.
   */
  componentDidAppear(): void {
    this.untilClosed(afterInteractions(this.fetchThirdPartyApps));
  }

  /**
   * Serves the first appearance, pulling down and `tryAgain`. It doesn't reject if the request
   * fails, so callers needn't handle that.
   */
  private fetchThirdPartyApps = async (): Promise<void> => {
    try {
      // A late answer is still shown.
      const shown = BackendService.getThirdPartyApps().then((thirdPartyApps) => this.setState({ thirdPartyApps }));
      // Only limits how long the spinner waits. The `setState` above belongs to the request and
      // still runs if the answer comes later.
      await needed(shown);
    } catch (failure) {
      // The former list stays, because it is better than none.
      logger.warn('getThirdPartyApps', failure);
    }
    // Reached after a success and after a failure alike. Without an earlier list, this is what
    // makes the error with its button appear.
    this.setState({ isLoading: false });
  };

  /**
   * Removes an app from the list. People may have returned to the list before the backend had revoked the permission.
   */
  private forget = ({ app }: ThirdPartyApp): void =>
    this.setState(({ thirdPartyApps }) => ({
      thirdPartyApps: thirdPartyApps?.filter((other) => other.app.id !== app.id),
    }));

  /**
   * Sets `isLoading` first, which takes the error message away and shows the spinner during the
   * new attempt.
   */
  private tryAgain = (): void => {
    this.setState({ isLoading: true });
    void this.fetchThirdPartyApps();
  };

  override render() {
    const { isLoading, thirdPartyApps } = this.state;
    // An undefined list and an empty one differ here: `hasShapes` is true only for a list known to
    // be empty, while `styles.middle` applies to both, since either way there are no rows.
    return (
      <Frame
        hasShapes={thirdPartyApps?.length === 0}
        testID="third-party-apps-view"
        title={Localize.t('settings.thirdPartyApps')}
      >
        <FlatList
          contentContainerStyle={[AppStyles.listContent, styles.list, !thirdPartyApps?.length && styles.middle]}
          data={thirdPartyApps}
          ItemSeparatorComponent={Separator}
          keyExtractor={({ app }) => String(app.id)}
          ListEmptyComponent={isLoading ? null : this.renderEmpty()}
          refreshControl={<RefreshControl onRefresh={this.fetchThirdPartyApps} refreshing={isLoading} />}
          renderItem={({ item }) => <AppRow onRevoke={this.forget} thirdPartyApp={item} />}
          style={AppStyles.stretchSelf}
        />
      </Frame>
    );
  }

  /**
   * Tells a failed first attempt from an empty answer. It is only used while nothing is loading,
   * so an undefined list means here that no answer has come.
   */
  private renderEmpty() {
    if (!this.state.thirdPartyApps) {
      const button = { icon: 'IconRefresh', label: Localize.t('global.tryAgain'), onPress: this.tryAgain } as const;
      return <EmptyState button={button} text={Localize.t('errors.unableToLoadScreen')} />;
    }
    return (
      <View style={styles.hint}>
        <Icon name="IconInfo" size={130} style={AppStyles.imgColorSilver} />
        <Text style={[AppStyles.pbold, AppStyles.textCenterAligned]}>
          {Localize.t('settings.noAuthorizedThirdPartyApp')}
        </Text>
        <EmptyState style={styles.hintText} text={Localize.t('settings.onceYouAuthorizedAppYouWillSeeItHere')} />
      </View>
    );
  }
}

const Separator = () => <HorizontalLine height={1} />;

/**
 * Hands its own props to the page it opens. In this way `onRevoke`, which is the list's `forget`,
 * reaches the page and can change the list underneath it.
 */
function AppRow(props: EditThirdPartyAppProps) {
  const { id, name, icon } = props.thirdPartyApp.app;
  return (
    <ListRow
      onPress={() => Navigator.push(AppScreens.Settings.ThirdPartyApps.Edit, props)}
      picture={<Avatar name={name ?? String(id)} size={35} source={{ uri: icon }} />}
      testID={`app-${id}`}
      title={name ?? String(id)}
    >
      <Icon name="IconChevronRight" size={25} style={AppStyles.imgColorPrimary} />
    </ListRow>
  );
}
