/**
 * The end of the first run: the user agrees to the terms, the backend learns of the device, and the app opens.
 */
import { Component } from 'react';
import { Image, SafeAreaView, View } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { WebLinks } from '#/base/endpoints';
import { describeFailure } from '#/base/failure';
import { Localize } from '#/base/localize';
import { onBackKey } from '#/platform/back-key';
import { disk } from '#/platform/disk';
import type { Options } from '#/platform/navigation';
import { AuthenticationService } from '#/services/authentication-service';
import { BackendService } from '#/services/backend-service';
import { CoreRepository, ProfileRepository } from '#/storage/repositories';
import { Button, Footer, WebViewBrowser } from '#/ui/kit';
import { styles } from './styles';

interface State {
  /** Version of the terms that the page shows; 0 until it has said so. */
  TOSVersion: number;
  isTOSLoaded: boolean;
  isLoading: boolean;
}

export class FinishView extends Component<{ componentId: string }, State> {
  static screenName = AppScreens.Setup.Finish;
  static options: Options = { popGesture: false };

  override state = { TOSVersion: 0, isTOSLoaded: false, isLoading: false };
  private backKey?: { remove(): void };

  override componentDidMount(): void {
    // Whoever went back now could confirm a second time, and register twice.
    this.backKey = onBackKey(this.props.componentId, () => this.state.isLoading);
  }

  override componentWillUnmount(): void {
    this.backKey?.remove();
  }

  getURI = (): string => `${WebLinks.TermOfUseURL}/${Localize.getCurrentLocale()}`;

  getHeaders = (): Record<string, string> => ({ 'X-Kelvo-Style': StyleService.getCurrentTheme() });

  fetchTOSVersion = ({ nativeEvent }: { nativeEvent: { data: string } }): void => {
    const version = versionIn(nativeEvent.data);
    if (version !== undefined) this.setState({ TOSVersion: version });
  };

  onTOSLoaded = (): void => {
    this.setState({ isTOSLoaded: true });
  };

  onConfirmPress = async (): Promise<void> => {
    this.setState({ isLoading: true });
    try {
      const { user, device } = await BackendService.initUser();
      const accessToken = await BackendService.activateDevice(user, device);
      await ProfileRepository.saveProfile({
        uuid: user.uuid,
        deviceUUID: device.uuid,
        accessToken,
        signedTOSDate: new Date(),
        signedTOSVersion: this.state.TOSVersion,
      });
      CoreRepository.saveSettings({ initialized: true });
      await disk.settled();
      await AuthenticationService.onSuccessAuthentication();
      await Navigator.startDefault();
    } catch (failure) {
      this.setState({ isLoading: false });
      Prompt('Error', describeFailure(failure));
    }
  };

  override render() {
    const { TOSVersion, isTOSLoaded, isLoading } = this.state;
    return (
      <SafeAreaView style={AppStyles.container} testID="finish-setup-view">
        <Image source={StyleService.getImage('KelvoLogo')} style={styles.logo} />
        <View style={styles.page}>
          <WebViewBrowser
            errorMessage={Localize.t('errors.unableToLoadTermOfService')}
            onLoadEnd={this.onTOSLoaded}
            onMessage={this.fetchTOSVersion}
            source={{ uri: this.getURI(), headers: this.getHeaders() }}
            startInLoadingState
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

/** The page says `{"version": 3}`. Whatever else it says is none of ours. */
function versionIn(message: string): number | undefined {
  try {
    const { version } = Object(JSON.parse(message));
    return Number.isSafeInteger(version) ? version : undefined;
  } catch {
    return undefined;
  }
}
