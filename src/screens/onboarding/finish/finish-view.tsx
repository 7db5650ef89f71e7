/**
 * The last step of the first run: people accept the terms, the device is registered with the backend, and the app
 * opens.
 */
import { Image, SafeAreaView, View } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { describeFailure } from '#/base/failure';
import { Localize } from '#/base/localize';
import { onBackKey } from '#/platform/back-key';
import { disk } from '#/platform/disk';
import type { Options } from '#/platform/navigation';
import { TermsPage } from '#/screens/components/terms-page';
import { AuthenticationService } from '#/services/authentication-service';
import { Registration } from '#/services/registration';
import { CoreRepository, ProfileRepository } from '#/storage/repositories';
import { Button, Footer, UnseenHeading } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { styles } from './styles';

interface State {
  /** The version of the terms on the page. 0 until the page has sent it. */
  TOSVersion: number;
  /**
   * The page reports this and the version through separate callbacks. The button needs both, so
   * their order doesn't matter.
   */
  isTOSLoaded: boolean;
  isLoading: boolean;
}

export class FinishView extends Closable<{ componentId: string }, State> {
  static screenName = AppScreens.Setup.Finish;
  /**
   * The swipe back is off for as long as the screen is open, while the back key is only blocked
   * during the registration.
   */
  static options: Options = { popGesture: false };

  override state = { TOSVersion: 0, isTOSLoaded: false, isLoading: false };

  override componentDidMount(): void {
    // Disables the back key during the registration. Otherwise people could confirm and register a second time.
    this.untilClosed(onBackKey(this.props.componentId, () => this.state.isLoading));
  }

  /**
   * The order matters. Registration delivers the identity that the profile consists of, and
   * `initialized` is set only after the profile was saved, so a failure before that leaves the
   * first run unfinished. The app opens last, when the data is written and the authentication is
   * done.
   */
  onConfirmPress = async (): Promise<void> => {
    this.setState({ isLoading: true });
    try {
      const identity = await Registration.register();
      // The signed fields come after the spread, so they win over fields of the same name in the
      // identity. The version can be taken from the state here, because the button is disabled
      // while it is 0.
      await ProfileRepository.saveProfile({
        ...identity,
        signedTOSDate: new Date(),
        signedTOSVersion: this.state.TOSVersion,
      });
      CoreRepository.saveSettings({ initialized: true });
      // `saveSettings` isn't awaited above, so this is where the pending writes are waited for
      // before the app goes on.
      await disk.settled();
      await AuthenticationService.onSuccessAuthentication();
      await Navigator.startDefault();
    } catch (failure) {
      // Only a failure ends the loading state. After a success it stays, so the button can't be
      // pressed again until the app replaces this screen. A new attempt after a failure starts
      // again with `register`.
      this.setState({ isLoading: false });
      Prompt('Error', describeFailure(failure));
    }
  };

  override render() {
    const { TOSVersion, isTOSLoaded, isLoading } = this.state;
    return (
      <SafeAreaView style={AppStyles.container} testID="finish-setup-view">
        <UnseenHeading>{Localize.t('global.termsAndConditions')}</UnseenHeading>
        <Image source={StyleService.getImage('KelvoLogo')} style={styles.logo} />
        <View style={styles.page}>
          <TermsPage
            onLoad={(isTOSLoaded) => this.setState({ isTOSLoaded })}
            onVersion={(version) => this.setState({ TOSVersion: version })}
          />
        </View>
        <Footer safeArea>
          <Button
            isDisabled={!isTOSLoaded || TOSVersion === 0}
            isLoading={isLoading}
            label={Localize.t('global.confirm')}
            numberOfLines={1}
            onPress={this.onConfirmPress}
            testID="confirm-button"
          />
        </Footer>
      </SafeAreaView>
    );
  }
}
